/*
 * Turns weighted options into new elements on the board. Both Generate overloads lead to
 * GenerateBy, which takes a prototype from the default rules, the kept choice or a fresh draw,
 * checked in that order. GenerateOption then has the board's layout make an element from the
 * prototype and spawns it. The controller whose id equals the default key is special: generators
 * without an id look it up, and it doesn't keep a choice.
 */
#include "level/match3/cascade/GeneratorController.h"

#include "framework/core/SharedKind.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"

void GeneratorControllerProfile::Describe(Fields& fields) {
  BoardElementProfile::Describe(fields);
  fields("DoesRecalculateRandomEachGeneration", DoesRecalculateRandomEachGeneration);
  fields("WeightedOptions", WeightedOptions);
}

std::shared_ptr<BoardElement> GeneratorController::Copy() const {
  std::shared_ptr<BoardElement> copy = BoardElement::Copy();
  auto& controller = static_cast<GeneratorController&>(*copy);
  controller.DoesRecalculateRandomEachGeneration = DoesRecalculateRandomEachGeneration;
  controller.Weights = Weights.Copy();
  // Carries over the kept choice, so the copy goes on generating the same option.
  controller.RandomlyChoosenOption = RandomlyChoosenOption;
  return copy;
}

void GeneratorController::ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) {
  BoardElement::ImportProfile(profile, creator);
  if (const auto* stored = As<GeneratorControllerProfile>(&profile)) {
    DoesRecalculateRandomEachGeneration = stored->DoesRecalculateRandomEachGeneration;
    Weights.Import(stored->WeightedOptions, creator);
  }
}

std::shared_ptr<BoardElementProfile> GeneratorController::ExportProfile() const {
  std::shared_ptr<BoardElementProfile> profile = BoardElement::ExportProfile();
  auto& stored = static_cast<GeneratorControllerProfile&>(*profile);
  stored.DoesRecalculateRandomEachGeneration = DoesRecalculateRandomEachGeneration;
  stored.WeightedOptions = Weights.Export();
  return profile;
}

MatchThreeElementPtr GeneratorController::Generate(const GenerationInformation& info,
                                                   const GenerationDeltas* deltas) {
  return GenerateBy(info, deltas);
}

MatchThreeElementPtr GeneratorController::Generate(const GenerationInformation& info,
                                                   const ::Weights& percentages) {
  return GenerateBy(info, percentages);
}

// Choice is either a pointer to deltas or a map of percentages, and its type selects the overload
// of Weights.Choose.
template <class Choice>
MatchThreeElementPtr GeneratorController::GenerateBy(const GenerationInformation& info,
                                                     const Choice& choice) {
  if (info.ShouldOverrideAllGeneratorsWithTheDefault) {
    // The cast requires info.Data to be a MatchThreeBoardCommunicator. The given deltas or
    // percentages are ignored here, and the result isn't kept.
    const auto& rules = static_cast<const MatchThreeBoardCommunicator&>(*info.Data).DefaultGenerationRules;
    return GenerateOption(info, rules ? rules->Choose() : nullptr);
  }
  const bool isSticky = !DoesRecalculateRandomEachGeneration && !IsDefault();
  // Once a choice is kept, later deltas or percentages have no effect.
  if (isSticky && RandomlyChoosenOption) return GenerateOption(info, RandomlyChoosenOption);
  const MatchThreeElementPtr option = Weights.Choose(choice);
  // Keeps the prototype, not the generated element, so each call still makes a new one. After a
  // null choice, the next call draws again.
  if (isSticky) RandomlyChoosenOption = option;
  return GenerateOption(info, option);
}

MatchThreeElementPtr GeneratorController::GenerateOption(const GenerationInformation& info,
                                                         const MatchThreeElementPtr& option) {
  const CellElementPtr made = option ? info.Data->Layout().Make(*option) : nullptr;
  return made ? AsShared<MatchThreeElement>(made->DoSpawn(*info.Data)) : nullptr;
}

void GeneratorController::MakeDefault() {
  ShortUniqueId = "default";
  // Must follow the change of the short id, so that UniqueId reflects it.
  BuildUniqueId();
}

const std::string& GeneratorController::GetDefaultKey() {
  // Builds the key once, by running MakeDefault on a temporary controller. Nothing in this lambda
  // may call GetDefaultKey or IsDefault, since that would re-enter the initialization of the
  // static variable.
  static const std::string key = [] {
    GeneratorController controller;
    controller.MakeDefault();
    return controller.UniqueId;
  }();
  return key;
}
