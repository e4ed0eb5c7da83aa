#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/session/LevelWorker.h"
#include "level/match3/cascade/CascadingElementGenerator.h"
#include "level/rules/difficulty/BlankDynamicElement.h"
#include "level/rules/difficulty/DebuggingUpdate.h"

class OrderModule;

/// Chooses what new pieces are, once it is known where they come to rest: near a cell that lacks one piece
/// for a match, the colour that it lacks becomes likelier. By how much is the distance's and the curve's
/// matter.
class DynamicDifficultyWorker : public LevelWorker {
 public:
  KIND(DynamicDifficultyWorker, LevelWorker)
  using BlankPtr = std::shared_ptr<BlankDynamicElement>;
  /// The colours that would complete a match, by the place where one is missing.
  using Needs = OrderedMap<CellPosition, std::vector<std::string>>;

  DynamicDifficultyWorker();
  /// A placeholder whose generator gives nothing has no entry.
  OrderedMap<BlankPtr, MatchThreeElementPtr> Run(const std::vector<BlankPtr>& blanks,
                                                 const GenerationInformation& info, LevelSequence& sequence);

  /// The part of the moves that is played, from 0 to 1.
  float GetCurrentProgressionValue() const;
  float GetCurrentCurveValue() const;
  static float GetTierList(int distance);
  /// The cells in line with this one, nearest first; each group has those at the same distance.
  static std::vector<std::vector<CellPosition>> GetAllValidSearchPositionsForCell(
      const Cell& cell, const ICellRelationships& board);

 protected:
  /// What is added to the chance of each generation key that makes the colour.
  virtual Weights CalculateMatchManipulations(int distance, float curveValue, const std::string& color,
                                              const CascadingElementGenerator& generator) const;
  /// For modes that want more than matches.
  virtual Weights CalculateAdditionalManipulations(float curveValue,
                                                   const std::vector<std::string>& ownColors,
                                                   const CascadingElementGenerator& generator) const {
    return {};
  }

 private:
  /// One piece to be chosen.
  struct Choice {
    CascadingElementGenerator& Generator;
    const GenerationInformation& Info;
    CellPosition Place;
    Weights PreviousFractions;
    const Needs& Identified;
  };

  /// None when nothing near wants anything. Takes the place that it serves off the available ones.
  MatchThreeElementPtr Roll(const BlankDynamicElement& blank, const GenerationInformation& info,
                            float curveValue, Needs& available, const Needs& identified);
  /// Shares what is added among the keys by their present chances; empty when they have none.
  static Weights CalculatManipulationPercentages(const Weights& previousFractions,
                                                 const Weights& matchManipulations,
                                                 const Weights& additionalManipulations);
  MatchThreeElementPtr DoDynamicDifficulty(const Choice& choice, const Weights& adjusted,
                                           std::optional<CellPosition> influencer);
  void AddDebuggingResult(const Choice& choice, const Weights& manipulatedFractions,
                          std::optional<CellPosition> influencer, const std::string& resultingColor);
  void SendDebuggingInformation(LevelSequence& sequence);

  /// None before the first piece was steered.
  std::optional<std::vector<ManipulationResult>> _trackedResults;
};

class KQDynamicDifficultyWorker : public DynamicDifficultyWorker {
 public:
  KIND(KQDynamicDifficultyWorker, DynamicDifficultyWorker)
  KQDynamicDifficultyWorker();
  /// What would make the colours likelier that the customers at the counter wait for. No level is steered by
  /// it as yet.
  Weights CalculateForOrderModule(float curveValue, const std::vector<std::string>& ownColors,
                                  const CascadingElementGenerator& generator,
                                  const OrderModule& orders) const;

  /// Shared by the generation keys of a colour.
  float OrderingTier = 0.004f;
};
