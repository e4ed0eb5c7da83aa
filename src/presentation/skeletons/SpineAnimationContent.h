#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "framework/resources/KQProfileLoader.h"
#include "presentation/skeletons/SpineInformation.h"

class SkeletonData;

/// Base of animation data for a kind of objects, loaded from a profile. If the profile is missing or invalid,
/// `Info` is empty.
class SpineAnimationContent : public Component {
 public:
  void Describe(Fields& fields) override;

  std::shared_ptr<GroupedSpineInformation> MakeGroupInfo();
  SpineInformationMap MakeIndvidualInfo();
  void SaveInfo(const GroupedSpineInformation& tree);
  virtual std::vector<std::string> GetAvailableRigNames() const = 0;

  static std::string GetAudioKey(const SpineRigIdentifier& identifier, const std::string& animationKey);
  static std::string GetVfxKey(const SpineRigIdentifier& identifier, const std::string& animationKey);
  /// Plays the sound of a starting animation, if it has one. Some sounds aren't played for repetitions.
  static void PlayAnimationAudio(const SpineAnimationData& data, const std::string& animationKey,
                                 bool isRepeated, const std::string& sourceTag = "");
  /// All sounds and effects used by animations, with a description of their use.
  OrderedMap<std::string, std::string> GetAudioDescriptionsById();
  OrderedMap<std::string, std::string> GetVfxDescriptionsById();
  std::vector<std::string> GetAudioOptions() { return GetAudioDescriptionsById().Keys(); }
  std::vector<std::string> GetVfxOptions() { return GetVfxDescriptionsById().Keys(); }

  /// Folder of the profile, ending with "/".
  std::string SpineDataDirectory;
  std::string SpineDataName;
  /// Animation data of each object, by its name in the profile.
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

/// Rigs and animations of all characters. Rigs are loaded on first use.
class SpineAnimationCharacterContent : public SpineAnimationContent {
 public:
  static constexpr const char* ClassName = "SpineAnimationCharacterContent";
  /// Returns the instance from the loaded packs, or null.
  static SpineAnimationCharacterContent* Instance() { return _instance.Get(); }
  void Describe(Fields& fields) override;

  /// Returns null if there is no such rig. useStatic prefers the variant for still characters.
  std::shared_ptr<SkeletonData> GetRigById(const std::string& id, bool useStatic);
  SpineInformationPtr GetInfoForCharacterName(const std::string& name) const { return Info.Get(name); }
  void Clear() { _loadedAssets.Clear(); }
  std::vector<std::string> GetAvailableRigNames() const override { return Paths.Keys(); }

  /// Resource names of the rigs, by id.
  SerializedStringDictionary Paths;

 protected:
  void OnCreate() override;
  void OnDestroy() override { Clear(); }

 private:
  static inline Handle<SpineAnimationCharacterContent> _instance;
  OrderedMap<std::string, std::shared_ptr<SkeletonData>> _loadedAssets;
};
