#pragma once

#include <memory>
#include <string>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/BoardProfile.h"
#include "level/match3/cascade/ElementGenerationRules.h"

class GeneratorControllerProfile : public BoardElementProfile {
 public:
  KIND(GeneratorControllerProfile, BoardElementProfile)
  void Describe(Fields& fields) override;

  bool DoesRecalculateRandomEachGeneration = true;
  ElementGenerationRules::Profiles WeightedOptions;
};

/// Weighted options, shared by the generators that refer to this controller.
class GeneratorController : public BoardElement {
 public:
  BOARD_ELEMENT(GeneratorController, BoardElement)
  GeneratorController() { AppendId("generator-controller"); }
  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override {
    return std::make_shared<GeneratorControllerProfile>();
  }
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  virtual MatchThreeElementPtr Generate(const GenerationInformation& info, const GenerationDeltas* deltas);
  /// Like above, but chooses the element with the given probabilities instead of the weights.
  virtual MatchThreeElementPtr Generate(const GenerationInformation& info, const ::Weights& percentages);
  /// Creates and spawns a copy of the option. Returns null without an option.
  static MatchThreeElementPtr GenerateOption(const GenerationInformation& info,
                                             const MatchThreeElementPtr& option);

  ZeroBasedWeightCalculationResults CalculateExpectedResults(const GenerationDeltas* deltas = nullptr) const {
    return Weights.BuildWeights(deltas).CalculatePercentages();
  }
  std::string GetGenerationKeyForElementOption(const ElementOption& option) const {
    return Weights.GetKeyForOption(option);
  }

  /// Makes this the controller of all generators that don't name one.
  void MakeDefault();
  bool IsDefault() const { return UniqueId == GetDefaultKey(); }
  static const std::string& GetDefaultKey();

  /// If false, the first random choice is kept. The default controller always draws again.
  bool DoesRecalculateRandomEachGeneration = true;
  ElementGenerationRules Weights;
  MatchThreeElementPtr RandomlyChoosenOption;

 private:
  template <class Choice>
  MatchThreeElementPtr GenerateBy(const GenerationInformation& info, const Choice& choice);
};
