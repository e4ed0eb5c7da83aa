#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/LevelWorker.h"
#include "level/match3/cascade/CascadingElementGenerator.h"
#include "level/rules/difficulty/BlankDynamicElement.h"
#include "level/rules/difficulty/DebuggingUpdate.h"

class OrderModule;

/// Chooses the colours of new pieces at their final positions. A colour becomes more likely if a nearby cell
/// needs it to complete a match, depending on the distance and the difficulty curve.
class DynamicDifficultyWorker : public LevelWorker {
 public:
  KIND(DynamicDifficultyWorker, LevelWorker)
  using BlankPtr = std::shared_ptr<BlankDynamicElement>;
  /// Colours that would complete a match, by the position of the missing piece.
  using Needs = OrderedMap<CellPosition, std::vector<std::string>>;

  DynamicDifficultyWorker();
  /// Placeholders whose generator returns nothing are missing from the result.
  OrderedMap<BlankPtr, MatchThreeElementPtr> Run(const std::vector<BlankPtr>& blanks,
                                                 const GenerationInformation& info, LevelSequence& sequence);

  /// Fraction of the moves that has been played, from 0 to 1.
  float GetCurrentProgressionValue() const;
  float GetCurrentCurveValue() const;
  static float GetTierList(int distance);
  /// Cells in the same row or column, grouped by distance, nearest first.
  static std::vector<std::vector<CellPosition>> GetAllValidSearchPositionsForCell(
      const Cell& cell, const ICellRelationships& board);

 protected:
  /// Values to add to the probabilities of generation keys with this colour, before each is multiplied by its
  /// key's share.
  virtual Weights CalculateMatchManipulations(int distance, float curveValue, const std::string& color,
                                              const CascadingElementGenerator& generator) const;
  /// Further values to add, for modes that adjust for more than matches. None by default.
  virtual Weights CalculateAdditionalManipulations(float curveValue,
                                                   const std::vector<std::string>& ownColors,
                                                   const CascadingElementGenerator& generator) const {
    return {};
  }

 private:
  /// Data for choosing a single piece.
  struct Choice {
    CascadingElementGenerator& Generator;
    const GenerationInformation& Info;
    CellPosition Place;
    Weights PreviousFractions;
    const Needs& Identified;
  };

  /// Returns null if no adjustment applies. Removes the chosen position from `available`.
  MatchThreeElementPtr Roll(const BlankDynamicElement& blank, const GenerationInformation& info,
                            float curveValue, Needs& available, const Needs& identified);
  /// Returns each key's additions, scaled by the key's share of the current probabilities. Empty if these sum
  /// to zero.
  static Weights CalculatManipulationPercentages(const Weights& previousFractions,
                                                 const Weights& matchManipulations,
                                                 const Weights& additionalManipulations);
  MatchThreeElementPtr DoDynamicDifficulty(const Choice& choice, const Weights& adjusted,
                                           std::optional<CellPosition> influencer);
  void AddDebuggingResult(const Choice& choice, const Weights& manipulatedFractions,
                          std::optional<CellPosition> influencer, const std::string& resultingColor);
  void SendDebuggingInformation(LevelSequence& sequence);

  /// Empty until the first adjustment.
  std::optional<std::vector<ManipulationResult>> _trackedResults;
};

class KQDynamicDifficultyWorker : public DynamicDifficultyWorker {
 public:
  KIND(KQDynamicDifficultyWorker, DynamicDifficultyWorker)
  KQDynamicDifficultyWorker();
  /// Returns adjustments that raise the probability of colours wanted by the customers at the counter. Not
  /// used by any level yet.
  Weights CalculateForOrderModule(float curveValue, const std::vector<std::string>& ownColors,
                                  const CascadingElementGenerator& generator,
                                  const OrderModule& orders) const;

  /// Adjustment for each wanted colour at a curve value of 1, divided among its generation keys.
  float OrderingTier = 0.004f;
};
