/*
 * Turns the course of a level session into analytics events and changes to the player's history.
 * `PrepareForStart` resets the counters and sends the first events, `Act` reports pauses, and
 * sequence starts and update packages supply the rest. Parameters are completed from the session
 * on the calling thread; sending them and changing the player's data are left to tasks in
 * `TaskQueue`. The counters in `Standard` go into later events and are read again when the result
 * of the level is recorded.
 */
#include "meta/progress/KQAnalyticsEventsResponder.h"

#include "context/KQAnalyticsOptions.h"
#include "framework/core/Services.h"
#include "framework/threading/TaskQueue.h"
#include "level/engine/profiles/SessionSetup.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/boosters/BoosterUsedUpdate.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQLevelSession.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;

void KQAnalyticsEventsResponder::OnMainThread(std::function<void(PlayerManager&)> action) {
  // The player manager is looked up when the task runs, not when it is queued.
  TaskQueue::AddTask([action = std::move(action)] { action(Services::Need<PlayerManager>()); });
}

void KQAnalyticsEventsResponder::Send(const std::string& event, AnalyticsParameters parameters) {
  // This must happen before queueing, because it reads the moves and counters as they are at the
  // time of the event. The task then holds its own copies and doesn't refer to the responder.
  Standard.AddStandardParametersIfMissing(parameters, *SessionCallbacks);
  TaskQueue::AddTask([event, parameters]() mutable { AnalyticsEventService::Send(event, parameters); });
}

void KQAnalyticsEventsResponder::SendBoosterUsed(const std::string& id, AnalyticsParameters parameters) {
  // Counted first, so that the event includes this booster: the first one reports 1.
  ++Standard.NumberOfBoostersUsedThisLevel;
  parameters.Set(BaseAnalytics::Parameters::ItemName, id);
  Send(Events::LevelUseBooster, std::move(parameters));
}

void KQAnalyticsEventsResponder::PrepareForStart() {
  // Later calls would otherwise reset the counters during the level and report a second start.
  if (std::exchange(_wasCalled, true)) return;
  // The flag is static, so a pause that the previous session didn't report could still be set.
  _isPauseReported = false;
  // `Run` outlives the session and still holds the values of the previous level. They are reset
  // before the start event, which contains the number of attempts.
  Standard.Run->NumberOfOutOfMovesAttempts = 0;
  Standard.Run->CurrentLevelGoalProgress = 0;
  Standard.NumberOfBoostersUsedThisLevel = 0;
  Send(Events::LevelStart);
  // These boosters are reported after the start event, which therefore always has a booster count
  // of 0.
  const auto additions = std::dynamic_pointer_cast<const KQLevelAdditions>(SessionCallbacks->GetAdditions());
  if (additions) {
    for (const std::string& id : additions->IncludedPreBoosters) SendBoosterUsed(id);
  }
  OnMainThread([](PlayerManager& player) { ++player.PlayerData().History.Game.NumberOfLevelStarts; });
}

void KQAnalyticsEventsResponder::Act() {
  // Reading and clearing in one step keeps a pause that another thread reports at the same moment.
  // Several pauses between two calls give one event.
  if (_isPauseReported.exchange(false)) Send(Events::LevelPause);
}

void KQAnalyticsEventsResponder::RespondToSequenceStart(LevelSequence& sequence) {
  // The moves are saved at this earlier sequence, because the events sent at the cleanup sequence
  // need the count from before the conversion to score.
  if (sequence.Id() == KQLevelSession::SequencePostGame) Standard.SaveFinalMovesLeft(*SessionCallbacks);
  if (sequence.Id() != KQLevelSession::SequencePostGameCleanup) return;
  const auto* score = SessionCallbacks->GetCommunicator<ScoreCommunicator>();
  Send(Events::LevelScoreBeforeFireworks, {{Parameters::LevelScore, score->GetCurrentScore()},
                                           {Parameters::LevelStars, score->GetCurrentStars()}});
  static const OrderedMap<std::string, std::string> events = {
      {LevelModeOptions::Fulfill, Events::LevelMovesFulfill},
      {LevelModeOptions::Collect, Events::LevelMovesCollect},
      {LevelModeOptions::Unpacking, Events::LevelMovesUnpacking},
      {LevelModeOptions::Gather, Events::LevelMovesGather},
      {LevelModeOptions::Harvest, Events::LevelMovesHarvest},
      {LevelModeOptions::Boss, Events::LevelMovesBoss}};
  const auto setup = SessionCallbacks->GetSessionSetup();
  // A mode without an entry, such as `None`, sends no second event.
  const std::string* event = events.Find(KQStandardLevelAnalytics::GetLevelMode(setup ? setup->Id : ""));
  if (event) Send(*event);
}

// Handles the container itself and then its tasks, recursively, so updates nested at any depth are
// found in order.
void KQAnalyticsEventsResponder::RespondToPackageContainer(
    const std::shared_ptr<BaseUpdatePackage>& container) {
  Respond(*container);
  if (const auto* group = As<UpdatePackage>(container.get())) {
    for (const auto& task : group->Tasks) RespondToPackageContainer(task);
  }
}

void KQAnalyticsEventsResponder::Respond(const BaseUpdatePackage& package) {
  if (As<LimitReachedUpdate>(&package)) {
    // Raised before sending, so the first event of a level carries attempt number 1.
    ++Standard.Run->NumberOfOutOfMovesAttempts;
    Standard.Run->CurrentLevelGoalProgress =
        KQStandardLevelAnalytics::GetLevelGoalProgress(*SessionCallbacks);
    const auto* score = SessionCallbacks->GetCommunicator<ScoreCommunicator>();
    Send(Events::LevelOutOfMoves, {{Parameters::LevelScore, score->GetCurrentScore()}});
    OnMainThread(
        [](PlayerManager& player) { ++player.PlayerData().History.Game.NumbersOfTimesRanOutOfMoves; });
  } else if (const auto* move = As<MoveUpdate>(&package)) {
    const int atStart = SessionCallbacks->GetCommunicator<MoveLimitCommunicator>()->GetInitialNumberOfMoves();
    // With 20 moves at the start, an update that still shows 20 is ignored and one that shows 19
    // marks the player as in a level. The flag limits this to one save per responder.
    if (_recordedMadeAMove || move->Moves >= atStart) return;
    _recordedMadeAMove = true;
    OnMainThread([](PlayerManager& player) { player.SavePlayerInSession(true); });
  } else if (As<GameSummaryUpdate>(&package)) {
    // Takes back the mark set after the first move, now that the game has a result.
    OnMainThread([](PlayerManager& player) { player.SavePlayerInSession(false); });
  } else if (const auto* booster = As<BoosterUsedUpdate>(&package)) {
    SendBoosterUsed(booster->BoosterId);
  } else if (const auto* shuffle = As<BoardShuffleUpdatePackage>(&package)) {
    if (shuffle->IsShuffling) ++Standard.NumberOfShufflesThisLevel;
  }
}
