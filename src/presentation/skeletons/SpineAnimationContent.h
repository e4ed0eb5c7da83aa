#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "framework/resources/KQProfileLoader.h"
#include "presentation/skeletons/SpineInformation.h"

class SkeletonData;

/// Base of the contents that know how a kind of things is animated, from one profile. A broken or missing
/// profile leaves them without information; then nothing is animated.
class SpineAnimationContent : public Component {
 public:
  void Describe(Fields& fields) override;

  std::shared_ptr<GroupedSpineInformation> MakeGroupInfo();
  SpineInformationMap MakeIndvidualInfo();
  void SaveInfo(const GroupedSpineInformation& tree);
  virtual std::vector<std::string> GetAvailableRigNames() const = 0;

  static std::string GetAudioKey(const SpineRigIdentifier& identifier, const std::string& animationKey);
  static std::string GetVfxKey(const SpineRigIdentifier& identifier, const std::string& animationKey);
  /// The sound of an animation that begins, if it has one. Some are silent when they repeat.
  static void PlayAnimationAudio(const SpineAnimationData& data, const std::string& animationKey,
                                 bool isRepeated, const std::string& sourceTag = "");
  /// Every sound or effect that the animations ask for, with what asks for it.
  OrderedMap<std::string, std::string> GetAudioDescriptionsById();
  OrderedMap<std::string, std::string> GetVfxDescriptionsById();
  std::vector<std::string> GetAudioOptions() { return GetAudioDescriptionsById().Keys(); }
  std::vector<std::string> GetVfxOptions() { return GetVfxDescriptionsById().Keys(); }

  /// Where the profile is, with a "/" at the folder's end.
  std::string SpineDataDirectory;
  std::string SpineDataName;
  /// By what the profile calls a thing.
  SpineInformationMap Info;
  KQProfileLoader Loader;

 protected:
  void OnCreate() override;

 private:
  template <class Part>
  OrderedMap<std::string, std::string> DescribeKeys(std::optional<Part> SpineAnimationData::*part,
                                                    std::string (*makeKey)(const SpineRigIdentifier&,
                                                                           const std::string&));
};

/// The rigs and animations of all characters. Rigs load when they are first asked for.
class SpineAnimationCharacterContent : public SpineAnimationContent {
 public:
  static constexpr const char* ClassName = "SpineAnimationCharacterContent";
  /// The one of the loaded packs; null when none has it.
  static SpineAnimationCharacterContent* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// Null when there is no such rig. `useStatic` prefers the one made for standing still.
  std::shared_ptr<SkeletonData> GetRigById(const std::string& id, bool useStatic);
  SpineInformationPtr GetInfoForCharacterName(const std::string& name) const { return Info.Get(name); }
  void Clear() { _loadedAssets.Clear(); }
  std::vector<std::string> GetAvailableRigNames() const override { return Paths.Keys(); }

  /// Rigs by id.
  SerializedStringDictionary Paths;

 protected:
  void OnCreate() override;
  void OnDestroy() override { Clear(); }

 private:
  static inline Handle<SpineAnimationCharacterContent> _instance;
  OrderedMap<std::string, std::shared_ptr<SkeletonData>> _loadedAssets;
};
