/*
 * Builds the summary of a play and picks it out again for the caller. Act reads the score, the
 * moves and the quit state from their communicators, so these must be final by then, and sends a
 * GameSummaryUpdate. GameResultsResponder goes through the packages it is given and stores the
 * summary in Results.
 */
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"

#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"

void GameSummaryUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("DidQuit", DidQuit);
  fields("HasWon", HasWon);
  fields("HasLeftGameBeforePlaying", HasLeftGameBeforePlaying);
  fields("HasNoMoveLeft", HasNoMoveLeft);
  fields("Stars", Stars);
  fields("FinalScore", FinalScore);
}

GameOverSummaryMechanic::GameOverSummaryMechanic() {
  AddRequiredCommunicator<ScoreCommunicator>();
  AddRequiredCommunicator<MoveLimitCommunicator>();
  AddRequiredCommunicator<QuitGameInputCommunicator>();
}

bool GameOverSummaryMechanic::Act() {
  const auto& score = *GetCommunicator<ScoreCommunicator>();
  const auto& moves = *GetCommunicator<MoveLimitCommunicator>();
  auto summary = std::make_shared<GameSummaryUpdate>();
  summary->HasWon = score.HaveGoalsBeenCompleted();
  summary->DidQuit = GetCommunicator<QuitGameInputCommunicator>()->RequestedToQuitGame;
  summary->HasNoMoveLeft = GetCommunicator<QuitGameInputCommunicator>()->HasNoMoveLeft;
  // Compares counts only: with 20 moves at the start, 20 left gives true and 19 left gives false.
  summary->HasLeftGameBeforePlaying = moves.GetMoves() == moves.GetInitialNumberOfMoves();
  // A negative star count is reported as 0.
  summary->Stars = std::max(0, score.GetCurrentStars());
  summary->FinalScore = score.GetCurrentScore();
  SendPackage(std::move(summary));
  return true;
}

void GameResultsResponder::RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) {
  RespondToUpdatePackage(container);
  if (const auto* group = As<UpdatePackage>(container.get())) {
    // The summary may be nested in other packages, so tasks are searched at any depth. If there
    // are several summaries, the last one visited is kept.
    for (const auto& task : group->Tasks) RespondToPackageContainer(task);
  }
}

void GameResultsResponder::RespondToUpdatePackage(const std::shared_ptr<BaseUpdatePackage>& container) {
  if (As<GameSummaryUpdate>(container.get())) {
    Results->Summary = std::static_pointer_cast<GameSummaryUpdate>(container);
  }
}
