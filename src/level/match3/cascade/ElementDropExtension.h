#pragma once

#include <memory>

#include "level/engine/board/CellElementExtension.h"
#include "level/match3/cascade/DropLimiterController.h"

class ElementGeneratorExtension;

/// Makes a generator respect the board's drop limiter, if there is one.
class ElementDropExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(ElementDropExtension, CellElementExtension)
  ElementDropExtension() { AppendId("drop-element"); }
  std::unique_ptr<CellElementExtension> Copy() const override;
  void LinkBoard(BoardLayout& board) override;

  /// Generates an element with the limiter's probabilities, or returns null if there are none.
  MatchThreeElementPtr AttemptToDropAnElement(ElementGeneratorExtension& generation,
                                              const GenerationInformation& info,
                                              const GenerationDeltas* deltas) const;
  /// Generates the next element with the limiter's probabilities, or else with the generator's own.
  MatchThreeElementPtr Generate(ElementGeneratorExtension& generation,
                                const GenerationInformation& info) const;
  ZeroBasedWeightCalculationResults DetermineOverridingCalculationsOnGenerator(
      const BoardCommunicator& board, const ElementGenerationRules& rules) const;
  void ReportGenerationOfElement(const MatchThreeElementPtr& element) const;

  std::shared_ptr<DropLimiterController> Controller;
};
