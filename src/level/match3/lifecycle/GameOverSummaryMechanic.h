#pragma once

#include <memory>

#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/SessionResponder.h"
#include "level/engine/session/UpdatePackage.h"

class GameWonUpdate : public UpdatePackage {
 public:
  KIND(GameWonUpdate, UpdatePackage)
};

class GameWonEventMechanic : public LevelMechanic {
 public:
  KIND(GameWonEventMechanic, LevelMechanic)
  bool Act() override {
    SendPackage(std::make_shared<GameWonUpdate>());
    return true;
  }
};

/// Result of the play.
class GameSummaryUpdate : public UpdatePackage {
 public:
  KIND(GameSummaryUpdate, UpdatePackage)
  void Describe(Fields& fields) override;

  bool DidQuit = false;
  bool HasWon = false;
  bool HasLeftGameBeforePlaying = false;
  /// The board ran out of legal moves.
  bool HasNoMoveLeft = false;
  int Stars = 0;
  int FinalScore = 0;
};

class GameOverSummaryMechanic : public LevelMechanic {
 public:
  KIND(GameOverSummaryMechanic, LevelMechanic)
  GameOverSummaryMechanic();
  bool Act() override;
};

/// The summary is null until the play has ended.
struct GameResults {
  std::shared_ptr<const GameSummaryUpdate> Summary;
};

/// Stores the summary for the caller that started the play.
class GameResultsResponder : public SessionResponder {
 public:
  KIND(GameResultsResponder, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  virtual void RespondToUpdatePackage(const std::shared_ptr<BaseUpdatePackage>& container);
  std::shared_ptr<const GameResults> GetResults() const { return Results; }

  std::shared_ptr<GameResults> Results = std::make_shared<GameResults>();
};
