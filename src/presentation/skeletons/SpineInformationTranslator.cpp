/*
 * Builds the names under which an animation is known in the rig and in the game, and finds the way
 * back from a rig name to the game's animation. Both kinds of name consist of a base name and the
 * states that change this animation; other states are filtered out, and the rest are sorted so
 * that the order of the input doesn't matter. Transitions join two such names. Without Information
 * the two lookups by animation return the name they were given, and there are no states or
 * transitions.
 */
#include "presentation/skeletons/SpineInformationTranslator.h"

#include <algorithm>

#include "framework/values/TextOrder.h"

namespace {

// "Idle" with Big and Wet becomes "Idle_Big,Wet". Without states the name stays as it is.
void Append(std::string& name, const std::vector<std::string>& states) {
  for (size_t i = 0; i < states.size(); ++i) {
    name += i == 0 ? SpineAnimationSet::StateSeparator : SpineAnimationSet::MutiStateSeparator;
    name += states[i];
  }
}

}  // namespace

// Returns null if the state doesn't change the animation. The result points into Information or to
// the state argument itself, so it must be used while both exist. Callers check Information first.
const std::string* SpineInformationTranslator::WrittenState(const SpineAnimationData* data,
                                                            const std::string& state,
                                                            bool isTransition) const {
  if (state.empty() || !data || !data->StatesData) return nullptr;
  const SpineAnimationSet& set = Information->AnimationSet;
  const SpineAnimationData::States& shown = *data->StatesData;
  const std::string* written = set.StateNames.Find(state);
  // The state needs a name in the rig and must also be enabled for this animation.
  if (!written || std::ranges::find(shown.EnabledStates, state) == shown.EnabledStates.end()) return nullptr;
  const Names& byEnum = set.StatesThatUseEnumNameForTransitions;
  // In transitions this rule comes before the overrides of the animation, so the state keeps its
  // name from the game.
  if (isTransition && std::ranges::find(byEnum, state) != byEnum.end()) return &state;
  const std::string* special = shown.StateOverrides.Find(state);
  return special ? special : written;
}

std::string SpineInformationTranslator::GetSpineAnimationNameFromEligibleData(const std::string& animationId,
                                                                              const Names& stateInput,
                                                                              bool isTransition) const {
  if (!Information) return animationId;
  const SpineAnimationSet& set = Information->AnimationSet;
  const std::string* known = set.AnimationNames.Find(animationId);
  // The display adapter takes an empty name as an animation that can't be played.
  if (!known) return "";
  const SpineAnimationData* data = set.GetData(animationId);
  Names states;
  for (const std::string& state : stateInput) {
    if (const std::string* written = WrittenState(data, state, isTransition)) states.push_back(*written);
  }
  // Sorts the rig's names, while the method below sorts the game's names. The same states can
  // therefore be in a different order in the two results.
  std::ranges::sort(states, TextOrder());
  std::string name = *known;
  Append(name, states);
  return name;
}

std::string SpineInformationTranslator::GetEnumAnimationFromEligibleData(const std::string& animationId,
                                                                         Names stateInput) const {
  if (!Information) return animationId;
  const SpineAnimationSet& set = Information->AnimationSet;
  if (!set.AnimationNames.Contains(animationId)) return "";
  const SpineAnimationData* data = set.GetData(animationId);
  // The result serves only as a yes or no here. The transition flag changes which name is
  // returned, not whether there is one, so both name builders keep the same states.
  std::erase_if(stateInput, [&](const std::string& state) { return !WrittenState(data, state, false); });
  std::ranges::sort(stateInput, TextOrder());
  std::string name = animationId;
  Append(name, stateInput);
  return name;
}

// Doesn't filter the states, and keeps the separator if there are none: "Idle" becomes "Idle_",
// unlike in the method above.
std::string SpineInformationTranslator::BuildEnumAnimationFromIdAndStates(const std::string& animationId,
                                                                          Names stateInput) {
  std::ranges::sort(stateInput, TextOrder());
  std::string name = animationId;
  if (stateInput.empty()) name += SpineAnimationSet::StateSeparator;
  Append(name, stateInput);
  return name;
}

std::vector<SpineTransition> SpineInformationTranslator::MakeTransitions(const AnimationEnum& states) const {
  std::vector<SpineTransition> transitions;
  if (!Information) return transitions;
  const auto parse = [&](const Names& names) {
    std::vector<int> values;
    for (const std::string& name : names) {
      const auto value = states.Parse(name);
      // Stops on a misspelled state instead of leaving a rule that can't match.
      if (!value) throw std::runtime_error("a transition names the unknown state \"" + name + "\"");
      values.push_back(*value);
    }
    return values;
  };
  for (const SpineAnimationSet::Transition& rule : Information->AnimationSet.Transitions) {
    auto id = std::make_shared<SpineAnimationId>();
    // If the rig calls Idle "idle" and Run "run", a rule without states gives the SpineId
    // "idle>run" and the EnumId "Idle_>Run_".
    id->SpineId = GetSpineAnimationNameFromEligibleData(rule.AnimationIntro, rule.StateIntros, true) +
                  SpineAnimationSet::TransitionSeparator +
                  GetSpineAnimationNameFromEligibleData(rule.AnimationOutro, rule.StateOutros, true);
    id->EnumId = BuildEnumAnimationFromIdAndStates(rule.AnimationIntro, rule.StateIntros) +
                 SpineAnimationSet::TransitionSeparator +
                 BuildEnumAnimationFromIdAndStates(rule.AnimationOutro, rule.StateOutros);
    // The rules keep the game's animation names and the numbers of the states; only the id
    // contains the names for the rig.
    transitions.push_back({{rule.AnimationIntro, parse(rule.StateIntros)},
                           {rule.AnimationOutro, parse(rule.StateOutros)},
                           std::move(id)});
  }
  return transitions;
}

SpineInformationTranslator::Names SpineInformationTranslator::GetAvailableStateEnumNames() const {
  return Information ? Information->AnimationSet.StateNames.Keys() : Names();
}

// Also false without Information, so an adapter with such a translator rejects new states.
bool SpineInformationTranslator::HasState(const std::string& state) const {
  return Information && Information->AnimationSet.StateNames.Contains(state);
}

// An EnumId that includes states often has no data of its own. The key then comes from the rig
// name: "idle_big" is cut to "idle", which leads back to Idle. Requests without an EnumId take the
// same path.
std::string SpineInformationTranslator::GetDataKey(const SpineAnimationId& id) const {
  const bool isKnown = Information && Information->AnimationSet.GetData(id.EnumId);
  return isKnown ? id.EnumId : GetAnimationIdForSpineAnimationName(id.SpineId);
}

std::string SpineInformationTranslator::GetAnimationIdForSpineAnimationName(const std::string& name) const {
  // Without a separator, find returns npos and the whole name is kept.
  const std::string animation = name.substr(0, name.find(SpineAnimationSet::StateSeparator));
  if (name.empty() || !Information) return "";
  for (const auto& [id, known] : Information->AnimationSet.AnimationNames) {
    // If several animations share a rig name, the first one in the order of the map is returned.
    if (known == animation) return id;
  }
  return "";
}
