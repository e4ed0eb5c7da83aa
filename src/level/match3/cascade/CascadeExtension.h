#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "level/engine/session/LevelComponentAccessor.h"
#include "level/match3/cascade/CascadeStep.h"
#include "level/match3/cascade/GenerationInformation.h"

class CascadingElementGenerator;
class LevelSequence;

/// Results of one tick of a cascade. Extensions subclass it for additional data.
class CascadeInnerResults {
 public:
  KIND_ROOT(CascadeInnerResults)
  virtual ~CascadeInnerResults() = default;
  virtual void Add(const CascadeInnerResults& other) {
    Steps.insert(Steps.end(), other.Steps.begin(), other.Steps.end());
  }

  CascadeTick Steps;
};

/// Results of a whole cascade, tick by tick.
class CascadeResults {
 public:
  KIND_ROOT(CascadeResults)
  virtual ~CascadeResults() = default;
  virtual void Add(const CascadeInnerResults& tick) { Steps.push_back(tick.Steps); }
  virtual void Add(const CascadeResults& other) {
    Steps.insert(Steps.end(), other.Steps.begin(), other.Steps.end());
  }

  std::vector<CascadeTick> Steps;
};

/// Interface of the cascade for its extensions.
class ICascadeAccessor {
 public:
  using Results = CascadeResults;
  using InnerResults = CascadeInnerResults;

  virtual ~ICascadeAccessor() = default;
  virtual int GetActiveMovementDirection() const = 0;
  virtual int GetMovementTick() const = 0;
  /// Moves the falling element from one cell to the other.
  virtual std::shared_ptr<MoveStep> DropElement(InnerResults& inner, Cell& dropper, Cell& receiver) = 0;
  virtual std::shared_ptr<GenerationStep> MakeGenerationStep(const CellElement& element,
                                                             const Cell& placement) const = 0;
  /// Fills the generator's cell. Returns null if the generator has nothing.
  virtual std::shared_ptr<GenerationStep> GenerateElement(InnerResults& inner,
                                                          CascadingElementGenerator& generator,
                                                          const GenerationInformation& info) = 0;
  virtual std::shared_ptr<Results> MakeEmptyResults() const = 0;
  virtual std::shared_ptr<InnerResults> MakeEmptyInnerResults() const = 0;
  virtual std::shared_ptr<GenerationInformation> BuildGenerationInformation() const = 0;
  virtual LevelSequence* GetAssociatedSequence() const = 0;
};

/// A replaceable part of a cascade. Owned by its mechanic.
class CascadeExtension : public LevelComponentAccessor {
 public:
  KIND(CascadeExtension, LevelComponentAccessor)
  using Results = CascadeResults;
  using InnerResults = CascadeInnerResults;

  ICascadeAccessor* CascadeAccessor = nullptr;
};

/// Replaces the movement of elements.
class MovementExtension : public CascadeExtension {
 public:
  KIND(MovementExtension, CascadeExtension)
  virtual std::shared_ptr<Results> DoSteps() = 0;
};

/// Determines the direction of gravity.
class GravityExtension : public CascadeExtension {
 public:
  KIND(GravityExtension, CascadeExtension)
  virtual void DoPreSteps() = 0;
  virtual int GetActiveMovementDirection() const = 0;
  virtual std::shared_ptr<GenerationInformation> BuildGenerationInformation() const = 0;

  std::function<void(std::vector<std::vector<int>>)> ReplaceDirectionsAction;
};

/// Replaces the generation of elements, and may modify the results before they are sent.
class ManipulationExtension : public CascadeExtension {
 public:
  KIND(ManipulationExtension, CascadeExtension)
  virtual void DoPostSteps(Results& results) = 0;
  virtual std::shared_ptr<Results> MakeEmptyResults() const = 0;
  virtual std::shared_ptr<InnerResults> MakeEmptyInnerResults() const = 0;
  virtual std::shared_ptr<GenerationStep> GenerateElement(InnerResults& inner,
                                                          CascadingElementGenerator& generator,
                                                          const GenerationInformation& info) = 0;
};
