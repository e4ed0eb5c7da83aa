#pragma once

#include <memory>

#include "level/engine/board/CellElementExtension.h"
#include "level/match3/cascade/DropLimiterController.h"

class ElementGeneratorExtension;

/// Makes a generator keep the limits of the board's drop limiter, when there is one.
class ElementDropExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(ElementDropExtension, CellElementExtension)
  ElementDropExtension() { AppendId("drop-element"); }
  std::unique_ptr<CellElementExtension> Copy() const override;
  void LinkBoard(BoardLayout& board) override;

  /// Generates by the shares that a limit asks for; none when no limit matters now.
  MatchThreeElementPtr AttemptToDropAnElement(ElementGeneratorExtension& generation,
                                              const GenerationInformation& info,
                                              const GenerationDeltas* deltas) const;
  /// The generator's next element: by a limit's shares when one matters now, else by its own.
  MatchThreeElementPtr Generate(ElementGeneratorExtension& generation,
                                const GenerationInformation& info) const;
  ZeroBasedWeightCalculationResults DetermineOverridingCalculationsOnGenerator(
      const BoardCommunicator& board, const ElementGenerationRules& rules) const;
  void ReportGenerationOfElement(const MatchThreeElementPtr& element) const;

  std::shared_ptr<DropLimiterController> Controller;
};
