/*
 * Reads animation profiles and merges a tree of them into one complete entry per named object.
 * Flatten walks down from the root and adds the data of a node to a copy of what its ancestors
 * provide. On the way down, map entries and optional parts of a deeper node replace inherited
 * ones, lists grow, and identifiers are joined with dots. Sounds and effects keep the identifier
 * of the node that declared them, which depends on the order of the steps in the Add methods.
 */
#include "presentation/skeletons/SpineInformation.h"

namespace {

// Skips empty parts, so no stray dots appear: "Bird" and "Red" give "Bird.Red", while an empty
// name and "Red" give "Red".
void AddPart(std::string& joined, const std::string& part) {
  if (part.empty()) return;
  if (!joined.empty()) joined += SpineRigIdentifier::GroupingSeparater;
  joined += part;
}

std::string Join(const std::vector<std::string>& names) {
  std::string joined;
  for (const std::string& name : names) {
    if (!joined.empty()) joined += SpineAnimationSet::MutiStateSeparator;
    joined += name;
  }
  return joined;
}

// Each node works on its own copy, so siblings don't affect each other. Children are added to the
// result before their parent.
void Recurse(SpineInformationMap& result, const GroupedSpineInformation& node,
             const SpineInformation& inherited) {
  auto combined = std::make_shared<SpineInformation>(inherited);
  combined->Add(node.Information);
  for (const auto& [name, child] : node.Children) {
    if (child) Recurse(result, *child, *combined);
  }
  // Uses the node's own link, not the combined one. An unnamed child inherits its parent's link in
  // the combined data and would otherwise be reported as a duplicate of it.
  const std::string& link = node.Information.ObjectLink;
  if (!link.empty() && !result.Add(link, combined)) {
    throw std::runtime_error("two animation profiles for \"" + link + "\"");
  }
}

}  // namespace

void SpineRigIdentifier::Describe(Fields& fields) {
  fields("AssetIdentifier", AssetIdentifier);
  fields("SkinIdentifier", SkinIdentifier);
}

void SpineRigIdentifier::Add(const SpineRigIdentifier& other) {
  AddPart(AssetIdentifier, other.AssetIdentifier);
  AddPart(SkinIdentifier, other.SkinIdentifier);
}

void SpineAnimationData::Addition::Describe(Fields& fields) {
  fields("IsEnabled", IsEnabled);
  fields("LinkedIdentifier", LinkedIdentifier);
}

void SpineAnimationData::States::Describe(Fields& fields) {
  Addition::Describe(fields);
  fields("EnabledStates", EnabledStates);
  fields("StateOverrides", StateOverrides);
}

void SpineAnimationData::Audio::Describe(Fields& fields) {
  Addition::Describe(fields);
  fields("TriggersOnceOnLoops", TriggersOnceOnLoops);
}

void SpineAnimationData::VFX::Describe(Fields& fields) {
  Addition::Describe(fields);
  fields("AttachedToSpine", AttachedToSpine);
}

void SpineAnimationData::Describe(Fields& fields) {
  fields("StatesData", StatesData, FieldRule::OmitNone);
  fields("AudioData", AudioData, FieldRule::OmitNone);
  fields("PoseData", PoseData, FieldRule::OmitNone);
  fields("VfxData", VfxData, FieldRule::OmitNone);
  fields("Identifier", Identifier);
}

// A part is replaced as a whole, not field by field: an audio part that only sets IsEnabled also
// resets an inherited TriggersOnceOnLoops to false. Parts that the other data lacks are kept.
void SpineAnimationData::Add(const SpineAnimationData& other) {
  if (other.StatesData) StatesData = other.StatesData;
  if (other.AudioData) AudioData = other.AudioData;
  if (other.PoseData) PoseData = other.PoseData;
  if (other.VfxData) VfxData = other.VfxData;
}

void SpineAnimationData::AddIdentifier(const SpineRigIdentifier& identifier) {
  if (StatesData) StatesData->LinkedIdentifier = identifier;
  if (AudioData) AudioData->LinkedIdentifier = identifier;
  if (PoseData) PoseData->LinkedIdentifier = identifier;
  if (VfxData) VfxData->LinkedIdentifier = identifier;
}

void SpineAnimationSet::Transition::Describe(Fields& fields) {
  fields("AnimationIntro", AnimationIntro);
  fields("StateIntros", StateIntros);
  fields("AnimationOutro", AnimationOutro);
  fields("StateOutros", StateOutros);
}

// The state separator is written even without states: "Idle" with Big and Wet, followed by "Run"
// without states, gives "Idle_Big,Wet>Run_".
std::string SpineAnimationSet::Transition::GetDisplayString() const {
  return AnimationIntro + StateSeparator + Join(StateIntros) + TransitionSeparator + AnimationOutro +
         StateSeparator + Join(StateOutros);
}

std::string SpineAnimationSet::Transition::Combine(const std::string& animation, const std::string& state) {
  return state.empty() ? animation : animation + StateSeparator + state;
}

void SpineAnimationSet::Describe(Fields& fields) {
  fields("StateNames", StateNames);
  fields("StatesThatUseEnumNameForTransitions", StatesThatUseEnumNameForTransitions);
  fields("Transitions", Transitions);
  fields("AnimationNames", AnimationNames);
  fields("AnimationData", AnimationData);
}

// Names in the maps override inherited ones, while the two lists are appended without removing
// duplicates.
void SpineAnimationSet::Add(const SpineAnimationSet& other, const SpineRigIdentifier& identifier) {
  const auto append = [](auto& to, const auto& from) { to.insert(to.end(), from.begin(), from.end()); };
  for (const auto& [state, name] : other.StateNames) StateNames.Set(state, name);
  append(StatesThatUseEnumNameForTransitions, other.StatesThatUseEnumNameForTransitions);
  append(Transitions, other.Transitions);
  for (const auto& [animation, name] : other.AnimationNames) AnimationNames.Set(animation, name);
  for (const auto& [key, added] : other.AnimationData) {
    SpineAnimationData data = added;
    // Must come before the merge. At this point the copy has only the parts that the added entry
    // declares, so parts inherited from earlier entries keep their own identifier.
    data.AddIdentifier(identifier);
    if (SpineAnimationData* known = AnimationData.Find(key)) {
      known->Add(data);
    } else {
      AnimationData.Set(key, std::move(data));
    }
  }
}

void SpineInformation::Describe(Fields& fields) {
  fields("ObjectLink", ObjectLink);
  fields("AnimationSet", AnimationSet);
  fields("Identifier", Identifier);
}

void SpineInformation::Add(const SpineInformation& other) {
  if (!other.ObjectLink.empty()) ObjectLink = other.ObjectLink;
  // Passes the added entry's own identifier, not the joined one: a part declared by "Red" below
  // "Bird" is linked to "Red", although the entry itself becomes "Bird.Red".
  AnimationSet.Add(other.AnimationSet, other.Identifier);
  Identifier.Add(other.Identifier);
}

void GroupedSpineInformation::Describe(Fields& fields) {
  fields("Children", Children);
  fields("Information", Information);
}

SpineInformationMap GroupedSpineInformation::Flatten() const {
  SpineInformationMap result;
  // Starts with empty data. The root gets an entry too if it has a link.
  Recurse(result, *this, {});
  return result;
}
