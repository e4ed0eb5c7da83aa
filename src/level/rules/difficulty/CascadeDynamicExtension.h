/*
 * Declares a cascade extension whose result types carry the placeholders from the ticks to the end
 * of the cascade. The results of a tick are added to those of the cascade, and DoPostSteps reads
 * the combined record.
 */
#pragma once

#include "level/match3/cascade/CascadeExtension.h"
#include "level/rules/difficulty/BlankDynamicElement.h"

/// Refills the board with placeholders during a cascade, and replaces them by real pieces at their final
/// positions.
class CascadeDynamicExtension : public ManipulationExtension {
 public:
  KIND(CascadeDynamicExtension, ManipulationExtension)
  /// Each placeholder with the step that generated it.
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
  // Both factories must return the dynamic types: without them GenerateElement creates no
  // placeholder and DoPostSteps has nothing to replace.
  std::shared_ptr<Results> MakeEmptyResults() const override { return std::make_shared<DynamicResults>(); }
  std::shared_ptr<InnerResults> MakeEmptyInnerResults() const override {
    return std::make_shared<DynamicInnerResults>();
  }
  std::shared_ptr<GenerationStep> GenerateElement(InnerResults& inner, CascadingElementGenerator& generator,
                                                  const GenerationInformation& info) override;
};
