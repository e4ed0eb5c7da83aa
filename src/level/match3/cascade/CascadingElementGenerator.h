#pragma once

#include <string>
#include <vector>

#include "level/match3/cascade/ElementGeneratorExtension.h"

/// Refills its cell during cascades. Priorities: its queue, then the drop limiter, then the weights of its
/// controller.
class CascadingElementGenerator : public MatchThreeElement {
 public:
  CELL_ELEMENT(CascadingElementGenerator, MatchThreeElement)
  CascadingElementGenerator();
  void LoadAllData() override;

  virtual bool CanGenerateElement(const GenerationInformation& info) const { return true; }
  /// The caller adds the element to a cell.
  virtual MatchThreeElementPtr GenerateElement(const GenerationInformation& info, const Weights& percentages);
  virtual MatchThreeElementPtr GenerateElement(const GenerationInformation& info,
                                               const GenerationDeltas* deltas = nullptr);

  std::vector<std::string> GetAllGenerationKeysContainingVariantKey(const std::string& variant) const;
  std::string GetGenerationKeyForElementOption(const ElementOption& option) const;
  ZeroBasedWeightCalculationResults CalculateDesiredPercentages(
      const Weights& adjustmentsByKey, const GenerationDeltas* deltas = nullptr) const;

 protected:
  virtual MatchThreeElementPtr InternalGenerateElement(const GenerationInformation& info,
                                                       const Weights* percentages,
                                                       const GenerationDeltas* deltas);
};

/// A placeholder in level files. Replaced by a random element when the board is filled.
class RandomPhysicalElementGenerator : public MatchThreeElement {
 public:
  CELL_ELEMENT(RandomPhysicalElementGenerator, MatchThreeElement)
  RandomPhysicalElementGenerator() { AppendId("startup-generator"); }
  void LoadAllData() override;
  CellElementPtr DoSpawn(BoardCommunicator& board) override;

  /// The new element replaces this one in its cell.
  MatchThreeElementPtr Generate(const GenerationInformation& info);
};
