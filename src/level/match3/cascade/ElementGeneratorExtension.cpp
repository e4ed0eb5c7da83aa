/*
 * Generates elements on behalf of the element that carries this extension. LinkBoard resolves the
 * stored id to a shared GeneratorController, which holds the options and makes the new element.
 * Generate passes it either this generator's deltas, merged with the caller's, or finished
 * percentages. AddGeneratedElement then updates the cell according to the two flags. Other methods
 * look up the controller's options and their keys.
 */
#include "level/match3/cascade/ElementGeneratorExtension.h"

#include "framework/core/SharedKind.h"
#include "level/engine/board/BoardLayout.h"

void ElementGeneratorExtensionProfile::Describe(Fields& fields) {
  CellElementExtensionProfile::Describe(fields);
  fields("UniqueControllerId", UniqueControllerId);
  fields("Adjustments", Adjustments);
}

std::unique_ptr<CellElementExtension> ElementGeneratorExtension::Copy() const {
  auto copy = CellElementExtension::Copy();
  auto& extension = static_cast<ElementGeneratorExtension&>(*copy);
  // Copies the pointer, so both generators draw from the same options. The deltas below are
  // separate for each generator.
  extension.Controller = Controller;
  extension.UniqueControllerId = UniqueControllerId;
  extension.ShouldRemoveSelfOnGeneration = ShouldRemoveSelfOnGeneration;
  extension.ShouldAddGeneratedElementToCell = ShouldAddGeneratedElementToCell;
  extension.Deltas = Deltas;
  return copy;
}

void ElementGeneratorExtension::LinkBoard(BoardLayout& board) {
  CellElementExtension::LinkBoard(board);
  const auto* found = board.GetBoardElements().Find(
      UniqueControllerId ? *UniqueControllerId : GeneratorController::GetDefaultKey());
  // An id that isn't on the board leaves Controller as it was.
  if (found) Controller = AsShared<GeneratorController>(*found);
}

void ElementGeneratorExtension::ImportProfile(const CellElementExtensionProfile& profile, IElementCreator&) {
  if (const auto* stored = As<ElementGeneratorExtensionProfile>(&profile)) {
    // Just stores the id. LinkBoard has to run afterwards to find the controller.
    UniqueControllerId = stored->UniqueControllerId;
    Deltas.Adjustments = stored->Adjustments;
  }
}

std::shared_ptr<CellElementExtensionProfile> ElementGeneratorExtension::ExportProfile() const {
  auto profile = std::make_shared<ElementGeneratorExtensionProfile>();
  profile->ClassId = ExtensionId;
  profile->UniqueControllerId = UniqueControllerId;
  profile->Adjustments = Deltas.Adjustments;
  return profile;
}

void ElementGeneratorExtension::ResetControllerTo(std::shared_ptr<GeneratorController> controller) {
  Controller = std::move(controller);
  if (!Controller) return;
  // For the default controller the id stays empty, and LinkBoard falls back to the default key. A
  // null controller returns before this, so the old id remains.
  UniqueControllerId.reset();
  if (!Controller->IsDefault()) UniqueControllerId = Controller->UniqueId;
}

MatchThreeElementPtr ElementGeneratorExtension::Generate(const GenerationInformation& info,
                                                         const GenerationDeltas* deltas) {
  if (!Controller) return nullptr;
  if (!deltas) return AddGeneratedElement(Controller->Generate(info, &Deltas));
  // The merged deltas live on the stack, so the pointer passed on is valid only during this call.
  const GenerationDeltas merged = BuildDeltas(Deltas, *deltas);
  return AddGeneratedElement(Controller->Generate(info, &merged));
}

MatchThreeElementPtr ElementGeneratorExtension::Generate(const GenerationInformation& info,
                                                         const Weights& percentages) {
  // Doesn't add Deltas: percentages that were derived from BuildWeights already contain them.
  return Controller ? AddGeneratedElement(Controller->Generate(info, percentages)) : nullptr;
}

MatchThreeElementPtr ElementGeneratorExtension::AddGeneratedElement(MatchThreeElementPtr generated) {
  // Read before the removal below, which may detach the element. Outside a cell, both flags are
  // ignored and the caller just gets the result.
  Cell* cell = Element->ParentCell;
  if (!cell) return generated;
  // Keeps our element alive: the cell may hold the last reference.
  const CellElementPtr self = Element->shared_from_this();
  // Removes before adding, so the generator has left the cell when its replacement arrives.
  if (ShouldRemoveSelfOnGeneration) cell->RemoveElement(Element);
  if (ShouldAddGeneratedElementToCell) cell->AddElement(generated);
  return generated;
}

std::optional<ElementGenerationRules> ElementGeneratorExtension::BuildWeights(
    const GenerationDeltas* deltas) const {
  if (!Controller) return std::nullopt;
  // Uses the same deltas as Generate, so a limiter judges the weights that an ordinary draw would
  // use.
  if (!deltas) return Controller->Weights.BuildWeights(&Deltas);
  const GenerationDeltas merged = BuildDeltas(Deltas, *deltas);
  return Controller->Weights.BuildWeights(&merged);
}

ZeroBasedWeightCalculationResults ElementGeneratorExtension::CalculateExpectedResults(
    const GenerationDeltas* deltas) const {
  return Controller ? Controller->CalculateExpectedResults(deltas) : ZeroBasedWeightCalculationResults();
}

ZeroBasedWeightCalculationResults ElementGeneratorExtension::CalculateDesiredPercentages(
    const Weights& adjustmentsByKey, const GenerationDeltas* deltas) const {
  if (!Controller) return {};
  return CalculateExpectedResults(deltas).CalculateDesiredPercentages(adjustmentsByKey);
}

std::vector<std::string> ElementGeneratorExtension::GetAllGenerationKeysContainingVariantKey(
    const std::string& variant) const {
  std::vector<std::string> keys;
  if (!Controller) return keys;
  for (const auto& [key, set] : Controller->Weights) {
    // Parts of keys match, too: the variant "ab" finds both "ab" and "cab". Options without a
    // prototype are skipped.
    if (set.Example && ElementOption(*set.Example).GetKey().find(variant) != std::string::npos)
      keys.push_back(key);
  }
  return keys;
}

std::optional<ElementOption> ElementGeneratorExtension::GetElementOptionForKey(const std::string& key) const {
  const GenerationSet* set = Controller ? Controller->Weights.GetWithId(key) : nullptr;
  return set && set->Example ? std::optional(ElementOption(*set->Example)) : std::nullopt;
}

std::string ElementGeneratorExtension::GetGenerationKeyForElementOption(const ElementOption& option) const {
  return Controller ? Controller->GetGenerationKeyForElementOption(option) : "";
}

GenerationDeltas ElementGeneratorExtension::BuildDeltas(const GenerationDeltas& one,
                                                        const GenerationDeltas& two) {
  GenerationDeltas sum = one;
  // Adds up keys that are in both and keeps the others: {a: 1} and {a: 2, b: -1} give {a: 3, b:
  // -1}. This relies on new entries starting at 0.
  for (const auto& [key, delta] : two.Adjustments) sum.Adjustments[key] += delta;
  return sum;
}
