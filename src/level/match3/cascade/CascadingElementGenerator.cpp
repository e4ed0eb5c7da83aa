/*
 * Creates the elements that refill the board in cascades and those that replace placeholders at
 * startup. Both generators leave the choice to extensions added in `LoadAllData`, which therefore
 * has to run before anything is generated. The cascade generator tries its sources in turn and
 * returns an element without placing it, whereas the placeholder has its extension put the new
 * element into the cell.
 */
#include "level/match3/cascade/CascadingElementGenerator.h"

#include "level/match3/board/GeneratorLayer.h"
#include "level/match3/cascade/ElementDropExtension.h"
#include "level/match3/cascade/ElementQueueExtension.h"

CascadingElementGenerator::CascadingElementGenerator() {
  AppendId("cascade-generator");
  SetLayer<GeneratorLayer>();
  ListensToBoardEvents = false;
}

void CascadingElementGenerator::LoadAllData() {
  // `InternalGenerateElement` uses all three extensions without checking that they exist.
  AddExtension<ElementGeneratorExtension>();
  AddExtension<ElementQueueExtension>();
  AddExtension<ElementDropExtension>();
}

MatchThreeElementPtr CascadingElementGenerator::GenerateElement(const GenerationInformation& info,
                                                                const Weights& percentages) {
  return InternalGenerateElement(info, &percentages, nullptr);
}

MatchThreeElementPtr CascadingElementGenerator::GenerateElement(const GenerationInformation& info,
                                                                const GenerationDeltas* deltas) {
  return InternalGenerateElement(info, nullptr, deltas);
}

MatchThreeElementPtr CascadingElementGenerator::InternalGenerateElement(const GenerationInformation& info,
                                                                        const Weights* percentages,
                                                                        const GenerationDeltas* deltas) {
  // A queued element leaves here, before the report below, so this method does not report it to
  // the drop limits.
  if (MatchThreeElementPtr queued = GetExtension<ElementQueueExtension>()->Dequeue()) return queued;
  auto& generation = *GetExtension<ElementGeneratorExtension>();
  const auto& limits = *GetExtension<ElementDropExtension>();
  // Null means that the limits do not dictate an element, and the normal choice follows.
  MatchThreeElementPtr element = limits.AttemptToDropAnElement(generation, info, deltas);
  // The public overloads pass either percentages or deltas. If percentages are given, they decide
  // alone.
  if (!element)
    element = percentages ? generation.Generate(info, *percentages) : generation.Generate(info, deltas);
  // Reached by limited and normal choices alike, so that both count towards the limits.
  limits.ReportGenerationOfElement(element);
  return element;
}

std::vector<std::string> CascadingElementGenerator::GetAllGenerationKeysContainingVariantKey(
    const std::string& variant) const {
  return GetExtension<ElementGeneratorExtension>()->GetAllGenerationKeysContainingVariantKey(variant);
}

std::string CascadingElementGenerator::GetGenerationKeyForElementOption(const ElementOption& option) const {
  return GetExtension<ElementGeneratorExtension>()->GetGenerationKeyForElementOption(option);
}

ZeroBasedWeightCalculationResults CascadingElementGenerator::CalculateDesiredPercentages(
    const Weights& adjustmentsByKey, const GenerationDeltas* deltas) const {
  return GetExtension<ElementGeneratorExtension>()->CalculateDesiredPercentages(adjustmentsByKey, deltas);
}

void RandomPhysicalElementGenerator::LoadAllData() {
  auto* generation = AddExtension<ElementGeneratorExtension>();
  // Together, these two flags make the generated element take this one's place.
  generation->ShouldRemoveSelfOnGeneration = true;
  generation->ShouldAddGeneratedElementToCell = true;
  AddExtension<ElementDropExtension>();
}

CellElementPtr RandomPhysicalElementGenerator::DoSpawn(BoardCommunicator& board) {
  // The base result is ignored: the caller gets the generated element instead of this placeholder.
  MatchThreeElement::DoSpawn(board);
  GenerationInformation info;
  info.Data = &board;
  return Generate(info);
}

MatchThreeElementPtr RandomPhysicalElementGenerator::Generate(const GenerationInformation& info) {
  // Keeps this element alive: generating removes it from its cell.
  const CellElementPtr self = shared_from_this();
  // There is no queue extension on this class, so the drop extension is asked directly, with the
  // generator extension as its source.
  return GetExtension<ElementDropExtension>()->Generate(*GetExtension<ElementGeneratorExtension>(), info);
}
