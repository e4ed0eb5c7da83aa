/*
 * Fills a recording from the packages and sequences of a running session, and sends analytics
 * events from it. Packages raise counters between turns; the end of a turn stores score, goal
 * progress and cascades under the current move number. The start of the post game sets a flag that
 * freezes the moves left and the powerup counts. The start of the complete sequence reports the
 * result and ends all sequences.
 */
#include "level/rules/ai/KQAutoPlayUpdateResponder.h"

#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/cascade/CascadeStep.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/ElementFormation.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/powerups/PowerLaunchPackage.h"
#include "level/rules/powerups/RelaunchPowerupMechanic.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQLevelSession.h"

void KQAutoPlayUpdateResponder::Act() {
  ILevelSessionCallbacks& session = SessionCallbacks->GetCallbacks();
  // Read once before any exit, so the list can be outdated for the second name; hence an exit call
  // that depends on the sequence still being active.
  const std::vector<std::string> active = session.GetAllActiveSequenceIDs();
  for (const char* waiting : {KQLevelSession::SequenceGameDelay, KQLevelSession::SequenceBlockInput}) {
    if (std::ranges::find(active, waiting) != active.end()) session.ExitSequenceOnlyIfActiveNow(waiting);
  }
}

void KQAutoPlayUpdateResponder::RespondToPackageContainer(
    const std::shared_ptr<BaseUpdatePackage>& container) {
  for (const auto& package : GetAllIndividualPackages(container)) {
    RespondToUpdatePackage(*package);
    // Powerups made or launched in the post game are left out of the counts.
    if (!_isPostGame) RecordPowerups(*package);
  }
}

void KQAutoPlayUpdateResponder::RespondToUpdatePackage(const BaseUpdatePackage& package) {
  if (As<MoveUpdate>(&package)) {
    // Keeps the value from before the post game, whatever happens to the moves afterwards.
    // Shuffles, cascades and extra moves are counted in both phases.
    if (!_isPostGame) Recording->MovesLeft = GetCurrentMoves();
  } else if (As<BoardShuffleUpdatePackage>(&package)) {
    ++Recording->Reshuffles;
  } else if (As<CascadeUpdatePackage>(&package)) {
    ++_cascadeCounter;
  } else if (const auto* answer = As<ContinueGameUpdate>(&package)) {
    Recording->ExtraMovesUsed += answer->ContinueEvent->DidInsertCoinForContinue;
  }
}

void KQAutoPlayUpdateResponder::RecordPowerups(const BaseUpdatePackage& package) {
  if (const auto* formed = As<FormElementUpdatePackage>(&package)) {
    Track(Recording->PowerupsCreated, formed->ElementToForm);
  } else if (const auto* transformed = As<TransformElementUpdatePackage>(&package)) {
    Track(Recording->PowerupsCreated, transformed->NewElement);
  } else if (const auto* moves = As<TransformMovesIntoPowerupsUpdatePackage>(&package)) {
    for (const auto& move : moves->TransformedMoves) Track(Recording->PowerupsCreated, move->PowerupToAdd);
  } else if (const auto* launched = As<PowerLaunchPackage>(&package)) {
    Track(Recording->PowerupsLaunched, launched->Launchable);
    Track(Recording->PowerupsLaunched, launched->Secondary);
  }
}

void KQAutoPlayUpdateResponder::Track(ElementTracker& tracker,
                                      const std::shared_ptr<CellElementProfile>& element) {
  // Null elements and those without "powerup" in the class id are ignored, so callers can pass on
  // whatever a package holds.
  if (!element || element->ClassId.find("powerup") == std::string::npos) return;
  // The set is sorted and free of duplicates, so equal variants lead to the same key.
  const std::set<std::string> variants = element->BuildVariantIds();
  tracker.Track(ElementOption(element->ClassId, {variants.begin(), variants.end()}).GetKey());
}

void KQAutoPlayUpdateResponder::RespondToSequenceStart(LevelSequence& sequence) {
  if (sequence.DoesAnySequenceMatchId(KQLevelSession::SequencePostGame)) _isPostGame = true;
  if (!sequence.DoesAnySequenceMatchId(KQLevelSession::SequenceComplete)) return;
  // The result is reported before the sequences are told to exit.
  SendCompletion();
  sequence.SequenceExiter()->CommandAllSequencesToExit();
}

void KQAutoPlayUpdateResponder::RespondToSequenceEnd(LevelSequence& sequence) {
  // The end of the game start counts as a turn, so the lists begin with the state before the first
  // move.
  const bool isTurn = sequence.DoesAnySequenceMatchId(KQLevelSession::SequenceGameStart) ||
                      sequence.DoesAnySequenceMatchId(KQLevelSession::SequencePlayerTurn);
  if (!isTurn && !sequence.DoesAnySequenceMatchId(KQLevelSession::SequencePostGame)) return;
  const int moves = GetCurrentMoves();
  const auto& score = *SessionCallbacks->GetCommunicator<ScoreCommunicator>();
  Recording->ScoreProgress.push_back(
      {{moves}, static_cast<float>(score.GetCurrentScore()), score.GetCurrentStars()});
  // The post game adds a score but no goal entry. The final score thus includes its points, while
  // the final goal progress stays that of the last turn.
  if (isTurn) Recording->GoalProgress.push_back({{moves}, GetCurrentGoalProgress() * 100});
  // Looks the entries up by move number, so it has to follow both pushes.
  SendProgress(moves);
  if (_isPostGame) {
    Recording->CascadesDuringWinSequence = _cascadeCounter;
  } else {
    // Takes the count and sets it to 0, so a turn gets only its own cascades and the post game
    // isn't charged with those of earlier turns.
    Recording->CascadeProgress.push_back({{moves}, std::exchange(_cascadeCounter, 0)});
  }
}

void KQAutoPlayUpdateResponder::SendProgress(int moves) const {
  const GoalTracker* goal = Recording->GetGoalForMoves(moves);
  const ScoreTracker* score = Recording->GetScoreForMoves(moves);
  // Without both entries no event is sent, for example when the post game ends at a number of
  // moves that has no goal entry.
  if (!goal || !score) return;
  LogEvent(ProgressEvent, {{"moves", GetMoveNumber()},
                           {"goal", goal->GoalProgress},
                           {"score", score->Score},
                           {"stars", score->Stars}});
}

void KQAutoPlayUpdateResponder::SendCompletion() const {
  AnalyticsParameters parameters = {{"win", Recording->DidWin()},
                                    {"moves left", Recording->MovesLeft},
                                    {"shuffles", Recording->Reshuffles}};
  if (const GoalTracker* goal = Recording->GetFinalProgress()) parameters.Set("goal", goal->GoalProgress);
  if (const ScoreTracker* score = Recording->GetFinalScore()) {
    parameters.Set("score", score->Score);
    parameters.Set("stars", score->Stars);
  }
  LogEvent(CompletionEvent, std::move(parameters));
}

void KQAutoPlayUpdateResponder::LogEvent(const char* name, AnalyticsParameters parameters) const {
  const auto* additions = dynamic_cast<const KQLevelAdditions*>(SessionCallbacks->GetAdditions().get());
  const auto setup = SessionCallbacks->GetSessionSetup();
  parameters.Set("session", AutoPlaySessionId);
  parameters.Set("level", SessionCallbacks->GetUniqueLevelId());
  parameters.Set("mode", setup ? setup->Id : "");
  if (additions && additions->Ai) {
    parameters.Set("ai", additions->Ai->AiLevel);
    parameters.Set("strength", additions->Ai->Strength);
  }
  parameters.Set("dd", additions && additions->DynamicDifficulty.has_value());
  // The task owns copies of the name and the parameters, so it doesn't depend on this responder
  // still existing. The provider is looked up when the task runs; if it is missing, the event is
  // dropped.
  TaskQueue::AddTask([name = std::string(name), parameters = std::move(parameters)] {
    const AnalyticsEventService* analytics = Services::Get<AnalyticsEventService>();
    const auto receiver = analytics ? analytics->GetProvider(EventReceiver) : nullptr;
    if (receiver) receiver->Send(name, parameters, 0, {name, parameters});
  });
}

// With 20 initial moves, 5 added and 3 remaining, this is 20 - 3 + 5 = 22.
int KQAutoPlayUpdateResponder::GetMoveNumber() const {
  const auto& moves = *SessionCallbacks->GetCommunicator<MoveLimitCommunicator>();
  return moves.GetInitialNumberOfMoves() - moves.GetMoves() +
         SessionCallbacks->GetCommunicator<ContinueGameCommunicator>()->NumberOfContinuedMoves;
}

// With 3 moves remaining and 5 added, this is -2. Subtracting the added moves keeps the number
// from jumping back up after a continue, where it would match the entries of earlier turns.
int KQAutoPlayUpdateResponder::GetCurrentMoves() const {
  return SessionCallbacks->GetCommunicator<MoveLimitCommunicator>()->GetMoves() -
         SessionCallbacks->GetCommunicator<ContinueGameCommunicator>()->NumberOfContinuedMoves;
}

// Averages over the communicators that have a goal: 1 and 0.5 give 0.75, which is stored as 75
// percent. Without goals it is 0, so such a play can't count as won.
float KQAutoPlayUpdateResponder::GetCurrentGoalProgress() const {
  float progress = 0;
  int goals = 0;
  for (const auto& communicator : SessionCallbacks->GetCommunication().GetAllCommunicators()) {
    if (!communicator->HasGoal()) continue;
    progress += communicator->GetGoalProgress();
    ++goals;
  }
  return goals == 0 ? 0 : progress / static_cast<float>(goals);
}
