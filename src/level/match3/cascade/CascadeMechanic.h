#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "level/engine/session/LevelMechanic.h"
#include "level/match3/cascade/CascadeExtension.h"

class MatchThreeBoardCommunicator;

/// Lets elements fall and generators refill the board, then reports all steps in one package. Extensions can
/// replace parts of this. Without a movement extension, all drops come before all slides; the cells are
/// processed in random order.
class CascadeMechanic : public LevelMechanic, public ICascadeAccessor {
 public:
  KIND(CascadeMechanic, LevelMechanic)
  using Extension = CascadeExtension;
  using Results = CascadeResults;
  using InnerResults = CascadeInnerResults;

  CascadeMechanic();
  void AddToSession(ILevelSessionAccessor& session) override;
  void LoadLevelProfile(const LevelProfile& profile) override;
  bool Act() override { return Act(true); }
  /// Returns whether anything moved or was generated.
  bool Act(bool withViewUpdate);

  /// Replaces any extension of the same kind.
  template <class T>
  std::shared_ptr<T> AddExtension() {
    auto extension = std::make_shared<T>();
    extension->CascadeAccessor = this;
    AddRequirementsOf(*extension);
    Install(extension);
    return extension;
  }
  void ChangeDirections(std::vector<std::vector<int>> directions) { Directions = std::move(directions); }

  int GetActiveMovementDirection() const override;
  int GetMovementTick() const override;
  std::shared_ptr<MoveStep> DropElement(InnerResults& inner, Cell& dropper, Cell& receiver) override;
  std::shared_ptr<GenerationStep> MakeGenerationStep(const CellElement& element,
                                                     const Cell& placement) const override;
  std::shared_ptr<GenerationStep> GenerateElement(InnerResults& inner, CascadingElementGenerator& generator,
                                                  const GenerationInformation& info) override;
  std::shared_ptr<Results> MakeEmptyResults() const override;
  std::shared_ptr<InnerResults> MakeEmptyInnerResults() const override;
  std::shared_ptr<GenerationInformation> BuildGenerationInformation() const override;
  LevelSequence* GetAssociatedSequence() const override { return AssociatedSequence; }

  /// If set, generators use the board's default rules instead of their controllers' weights once the goals
  /// are complete.
  bool DoesUseDefaultGeneratorUponWinning = true;
  /// The directions in which elements drop, and then those in which they slide.
  std::vector<std::vector<int>> Directions;
  std::shared_ptr<MovementExtension> OptionalMovementExtension;
  std::shared_ptr<GravityExtension> OptionalGravityExtension;
  std::shared_ptr<ManipulationExtension> OptionalManipulationExtension;

 protected:
  virtual std::shared_ptr<Results> DoSteps();

 private:
  void Install(std::shared_ptr<MovementExtension> extension) {
    OptionalMovementExtension = std::move(extension);
  }
  void Install(std::shared_ptr<GravityExtension> extension);
  void Install(std::shared_ptr<ManipulationExtension> extension) {
    OptionalManipulationExtension = std::move(extension);
  }
  void DoStepsForDirections(const std::vector<int>& directions, Results& results);
  void AttemptDrops(const std::vector<int>& directions, InnerResults& inner);
  void AttemptGenerations(InnerResults& inner);
  MatchThreeBoardCommunicator& Board() const;

  int _dropDirection = 0;
};
