#pragma once

#include "level/match3/cascade/CascadeExtension.h"
#include "level/rules/difficulty/BlankDynamicElement.h"

/// Refills with placeholders, and has them replaced by real pieces when they have come to rest. Nobody else
/// ever sees a placeholder.
class CascadeDynamicExtension : public ManipulationExtension {
 public:
  KIND(CascadeDynamicExtension, ManipulationExtension)
  /// With the step that brought each.
  using BlankSteps = OrderedMap<std::shared_ptr<BlankDynamicElement>, std::shared_ptr<GenerationStep>>;

  class DynamicInnerResults : public InnerResults {
   public:
    KIND(DynamicInnerResults, InnerResults)
    void Add(const InnerResults& other) override;

    BlankSteps Blanks;
  };
  class DynamicResults : public Results {
   public:
    KIND(DynamicResults, Results)
    void Add(const InnerResults& tick) override;
    void Add(const Results& other) override;
    void MergeBlanks(const BlankSteps& blanks);

    BlankSteps Blanks;
  };

  CascadeDynamicExtension();
  void DoPostSteps(Results& results) override;
  std::shared_ptr<Results> MakeEmptyResults() const override { return std::make_shared<DynamicResults>(); }
  std::shared_ptr<InnerResults> MakeEmptyInnerResults() const override {
    return std::make_shared<DynamicInnerResults>();
  }
  std::shared_ptr<GenerationStep> GenerateElement(InnerResults& inner, CascadingElementGenerator& generator,
                                                  const GenerationInformation& info) override;
};
