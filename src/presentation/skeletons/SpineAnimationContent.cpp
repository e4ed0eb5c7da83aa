/*
 * Loads animation data from a profile into `Info`, builds the keys that link animations to sounds
 * and effects, and hands out character rigs. `OnCreate` reads the profile through `MakeGroupInfo`
 * and flattens its tree into one entry per object. The key descriptions read the profile again
 * instead of using `Info`. The character variant adds a cache of rigs and publishes itself as the
 * instance.
 */
#include "presentation/skeletons/SpineAnimationContent.h"

#include "context/StepTimes.h"
#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"
#include "engine/skeleton/SkeletonData.h"
#include "framework/core/Log.h"
#include "framework/profiles/ProfileParser.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/skeletons/SpineInformationTranslator.h"

namespace {

const Logger logger("SpineAnimationContent");
constexpr const char* StaticPrefix = "static-";

std::string MakeKey(const char* prefix, const SpineRigIdentifier& identifier,
                    const std::string& animationKey) {
  std::string key = prefix + identifier.AssetIdentifier;
  // For the prefix "anim_", asset "knight", skin "gold" and animation "idle", the key is
  // "anim_knight:gold_idle". Without a skin it is "anim_knight_idle".
  if (!identifier.SkinIdentifier.empty()) key += ":" + identifier.SkinIdentifier;
  return key + "_" + animationKey;
}

}  // namespace

void SpineAnimationContent::Describe(Fields& fields) {
  fields("SpineDataDirectory", SpineDataDirectory);
  fields("SpineDataName", SpineDataName);
}

void SpineAnimationContent::OnCreate() {
  StepTimes::Report("SpineAnimationContent | Will Awake");
  Info = MakeIndvidualInfo();
  StepTimes::Report("SpineAnimationContent | Did Awake");
}

std::shared_ptr<GroupedSpineInformation> SpineAnimationContent::MakeGroupInfo() {
  const auto text = Loader.Load(SpineDataName, SpineDataDirectory);
  // A profile that can't be loaded is parsed as empty text, so callers handle it in the same way
  // as one with bad content.
  return ProfileParser::ImportProfile<GroupedSpineInformation>(text.value_or(""));
}

SpineInformationMap SpineAnimationContent::MakeIndvidualInfo() {
  const auto tree = MakeGroupInfo();
  if (!tree) return {};
  // Flattening can throw on bad data. The error is logged with the profile's path, and the object
  // goes on with no animations.
  try {
    return tree->Flatten();
  } catch (const std::exception& error) {
    logger.Error("{0}{1}: {2}", SpineDataDirectory, SpineDataName, error.what());
    return {};
  }
}

void SpineAnimationContent::SaveInfo(const GroupedSpineInformation& tree) {
  Loader.Save(SpineDataName, SpineDataDirectory, ProfileParser::ExportProfile(tree, false));
}

std::string SpineAnimationContent::GetAudioKey(const SpineRigIdentifier& identifier,
                                               const std::string& animationKey) {
  return MakeKey("anim_", identifier, animationKey);
}

std::string SpineAnimationContent::GetVfxKey(const SpineRigIdentifier& identifier,
                                             const std::string& animationKey) {
  return MakeKey("vfx_", identifier, animationKey);
}

void SpineAnimationContent::PlayAnimationAudio(const SpineAnimationData& data,
                                               const std::string& animationKey, bool isRepeated,
                                               const std::string& sourceTag) {
  const auto& audio = data.AudioData;
  // `isRepeated` matters only for sounds marked to trigger once; the others play again on each
  // repetition.
  if (!audio || !audio->IsEnabled || (audio->TriggersOnceOnLoops && isRepeated)) return;
  BaseAudioManager::PlayAudio(GetAudioKey(audio->GetRelevantIdentifier(), animationKey), sourceTag);
}

// Shared by sounds and effects: `part` selects the member of the animation data to examine, and
// `makeKey` must build the keys for that same member.
template <class Part>
OrderedMap<std::string, std::string> SpineAnimationContent::DescribeKeys(
    std::optional<Part> SpineAnimationData::*part,
    std::string (*makeKey)(const SpineRigIdentifier&, const std::string&)) {
  OrderedMap<std::string, std::string> descriptions;
  for (const auto& [link, information] : MakeIndvidualInfo()) {
    const SpineInformationTranslator translator(information);
    const auto states = translator.GetAvailableStateEnumNames();
    for (const auto& [key, data] : information->AnimationSet.AnimationData) {
      const std::optional<Part>& shown = data.*part;
      if (!shown || !shown->IsEnabled) continue;
      // Transitions are recognized by the separator in their key, and the translator needs to know
      // this to find the rig's name.
      const bool isTransition = key.find(SpineAnimationSet::TransitionSeparator) != std::string::npos;
      descriptions.Add(
          makeKey(shown->GetRelevantIdentifier(), key),
          "Spine Animation: " + translator.GetSpineAnimationNameFromEligibleData(key, states, isTransition) +
              ", Rig: " + information->Identifier.AssetIdentifier +
              ", Skin: " + information->Identifier.SkinIdentifier);
    }
  }
  return descriptions;
}

OrderedMap<std::string, std::string> SpineAnimationContent::GetAudioDescriptionsById() {
  return DescribeKeys(&SpineAnimationData::AudioData, &GetAudioKey);
}

OrderedMap<std::string, std::string> SpineAnimationContent::GetVfxDescriptionsById() {
  return DescribeKeys(&SpineAnimationData::VfxData, &GetVfxKey);
}

void SpineAnimationCharacterContent::Describe(Fields& fields) {
  SpineAnimationContent::Describe(fields);
  fields("Paths", Paths);
}

void SpineAnimationCharacterContent::OnCreate() {
  // The base loads `Info` first, so the instance is published with its data in place.
  SpineAnimationContent::OnCreate();
  _instance = this;
}

std::shared_ptr<SkeletonData> SpineAnimationCharacterContent::GetRigById(const std::string& id,
                                                                         bool useStatic) {
  if (useStatic) {
    // Asks for "static-" plus the id, with the flag off so that the search doesn't add the prefix
    // again. If that rig is missing, the normal one is used.
    if (auto rig = GetRigById(StaticPrefix + id, false)) return rig;
  }
  const std::string* path = Paths.Find(id);
  if (!path) return nullptr;
  // A null result of `Load` is cached too, so that rig isn't tried again until `Clear`. Ids
  // without a path return earlier and are never cached.
  if (const auto* known = _loadedAssets.Find(id)) return *known;
  auto rig = GetEngine().GetResources().Load<SkeletonData>(*path);
  _loadedAssets.Set(id, rig);
  return rig;
}
