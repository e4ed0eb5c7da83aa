/*
 * Separates a generator on the board from the options it draws from. Options and base weights live
 * in a GeneratorController that several generators can share, while each generator has its own
 * deltas and its own flags for what happens in its cell. The profile stores the controller's id,
 * and LinkBoard turns it into a pointer, so generating needs a linked or explicitly set
 * controller.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellElementExtension.h"
#include "level/match3/cascade/GeneratorController.h"

// Adds the controller's id and the deltas to the base profile. The flags for the cell aren't
// saved.
class ElementGeneratorExtensionProfile : public CellElementExtensionProfile {
 public:
  KIND(ElementGeneratorExtensionProfile, CellElementExtensionProfile)
  std::shared_ptr<CellElementExtensionProfile> Make() const override {
    return std::make_shared<ElementGeneratorExtensionProfile>();
  }
  void Describe(Fields& fields) override;

  std::optional<std::string> UniqueControllerId;
  OrderedMap<std::string, float> Adjustments;
};

/// Lets its element generate others. Uses the options of a shared controller and its own adjustments.
class ElementGeneratorExtension : public CellElementExtension {
 public:
  ELEMENT_EXTENSION(ElementGeneratorExtension, CellElementExtension)
  ElementGeneratorExtension() { AppendId("element-generator"); }
  std::unique_ptr<CellElementExtension> Copy() const override;
  void LinkBoard(BoardLayout& board) override;
  void ImportProfile(const CellElementExtensionProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<CellElementExtensionProfile> ExportProfile() const override;

  // Also updates UniqueControllerId, so that a later LinkBoard or export refers to the same
  // controller. Null just drops the controller.
  void ResetControllerTo(std::shared_ptr<GeneratorController> controller);
  bool IsDefaultController() const {
    return !UniqueControllerId || *UniqueControllerId == GeneratorController::GetDefaultKey();
  }

  // Without a controller these return null or empty values.
  MatchThreeElementPtr Generate(const GenerationInformation& info, const GenerationDeltas* deltas);
  // The percentages must use the generation keys of the controller's options.
  MatchThreeElementPtr Generate(const GenerationInformation& info, const Weights& percentages);
  std::optional<ElementGenerationRules> BuildWeights(const GenerationDeltas* deltas) const;
  ZeroBasedWeightCalculationResults CalculateExpectedResults(const GenerationDeltas* deltas) const;
  ZeroBasedWeightCalculationResults CalculateDesiredPercentages(const Weights& adjustmentsByKey,
                                                                const GenerationDeltas* deltas) const;
  std::vector<std::string> GetAllGenerationKeysContainingVariantKey(const std::string& variant) const;
  std::optional<ElementOption> GetElementOptionForKey(const std::string& key) const;
  std::string GetGenerationKeyForElementOption(const ElementOption& option) const;

  static GenerationDeltas BuildDeltas(const GenerationDeltas& one, const GenerationDeltas& two);

  // Shared, so a change to its Weights affects the other generators that use it.
  std::shared_ptr<GeneratorController> Controller;
  /// Empty: the default controller.
  std::optional<std::string> UniqueControllerId;
  /// If both are set, the generated element replaces the generator in its cell.
  bool ShouldRemoveSelfOnGeneration = false;
  bool ShouldAddGeneratedElementToCell = false;
  // Added to the controller's weights for this generator alone, without changing the controller.
  GenerationDeltas Deltas;

 private:
  // Both Generate overloads pass their result through this, which applies the two flags above.
  MatchThreeElementPtr AddGeneratedElement(MatchThreeElementPtr generated);
};
