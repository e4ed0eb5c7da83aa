/*
 * Decides which probabilities a generator uses for its next element, so that a
 * DropLimiterController on the board can steer it. LinkBoard finds the limiter, and Generate then
 * asks it for overriding percentages, based on the generator's current weights. If it gives none,
 * the generator draws with its own weights. Either way, the result is reported back to the
 * limiter, which counts generated elements.
 */
#include "level/match3/cascade/ElementDropExtension.h"

#include "level/engine/board/BoardLayout.h"
#include "level/match3/cascade/ElementGeneratorExtension.h"

std::unique_ptr<CellElementExtension> ElementDropExtension::Copy() const {
  auto copy = CellElementExtension::Copy();
  static_cast<ElementDropExtension&>(*copy).Controller = Controller;
  return copy;
}

void ElementDropExtension::LinkBoard(BoardLayout& board) {
  CellElementExtension::LinkBoard(board);
  for (const auto& [id, element] : board.GetBoardElements()) {
    // The loop doesn't stop at the first match, so the last limiter on the board wins. If there is
    // none, Controller keeps its old value.
    if (As<DropLimiterController>(element.get()))
      Controller = std::static_pointer_cast<DropLimiterController>(element);
  }
}

MatchThreeElementPtr ElementDropExtension::AttemptToDropAnElement(ElementGeneratorExtension& generation,
                                                                  const GenerationInformation& info,
                                                                  const GenerationDeltas* deltas) const {
  if (!Controller) return nullptr;
  // These weights must include the generator's own deltas, since generating with percentages
  // doesn't add them.
  const auto rules = generation.BuildWeights(deltas);
  if (!rules) return nullptr;
  const auto percentages = DetermineOverridingCalculationsOnGenerator(*info.Data, *rules);
  return percentages.empty() ? nullptr : generation.Generate(info, percentages);
}

MatchThreeElementPtr ElementDropExtension::Generate(ElementGeneratorExtension& generation,
                                                    const GenerationInformation& info) const {
  MatchThreeElementPtr element = AttemptToDropAnElement(generation, info, nullptr);
  if (!element) element = generation.Generate(info, static_cast<const GenerationDeltas*>(nullptr));
  // AttemptToDropAnElement doesn't report, so code that calls it directly has to do this itself to
  // keep the counts right.
  ReportGenerationOfElement(element);
  return element;
}

ZeroBasedWeightCalculationResults ElementDropExtension::DetermineOverridingCalculationsOnGenerator(
    const BoardCommunicator& board, const ElementGenerationRules& rules) const {
  return Controller ? Controller->DetermineOverridingCalculationsOnGenerator(board, rules)
                    : ZeroBasedWeightCalculationResults();
}

void ElementDropExtension::ReportGenerationOfElement(const MatchThreeElementPtr& element) const {
  if (Controller && element) Controller->ReportGenerationOfElement(*element);
}
