/*
 * Carries the outcome of a finished level into the rest of the game. A win is written to the saga
 * progress first, and its `RecordProgressResult` then feeds the analytics, the map animations and
 * the rating prompt. A loss changes no level records, but it can reset a shop and cost a life.
 * Both update the history and send their events through `DoAnalyticsGameSummary`, using the
 * counters that the session's analytics responder collected. Recordings of the play are handled
 * separately by `SendRecordedGame`.
 */
#include "meta/progress/LevelProgressUpdater.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/engine/session/LevelSession.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/KQAnalyticsEventsResponder.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/social/SocialService.h"

namespace {

using Events = KQAnalyticsEventOptions;
using Parameters = KQAnalyticsParameterOptions;

PlayerManager& Player() {
  return Services::Need<PlayerManager>();
}

void UpdateLastPlayed(GameHistoryData& history, const LevelSelection& selection) {
  history.LastLevelPlayed = KQUniverseManager::GetAnalyticsNumberForSelection(&selection);
  const MiniLevelPtr level = selection.Mini();
  // Without a level or setup, the mode of an earlier level remains.
  if (level && level->Setup) history.LastModePlayed = level->Setup->Id;
}

void DoAnalyticsGameSummary(PlayerManager& player, const LevelSession* session,
                            const GameSummaryUpdate& summary, const LevelSelection& selection,
                            const RecordProgressResult& result) {
  GameHistoryData& history = player.PlayerData().History.Game;
  // Exactly one counter goes up. A win comes before a quit, so a game with both flags counts as a
  // win.
  ++(summary.HasWon    ? history.NumberOfLevelWins
     : summary.DidQuit ? history.NumberOfLevelQuits
                       : history.NumberOfLevelLosses);
  UpdateLastPlayed(history, selection);

  // Without a session or responder, the event reports 0 shuffles and lacks the standard parameters
  // and the count of losses.
  const auto* responder = session ? session->GetUpdateResponder<KQAnalyticsEventsResponder>() : nullptr;
  AnalyticsParameters data = {
      {Parameters::LevelScore, summary.FinalScore},
      {Parameters::LevelStars, summary.Stars},
      {Parameters::LevelPreviousStars, result.PreviousStars},
      {Parameters::LevelStarsJustEarned, result.StarsJustEarned},
      {Parameters::LevelShuffles, responder ? responder->Standard.NumberOfShufflesThisLevel.load() : 0}};
  if (responder) {
    responder->Standard.AddStandardParametersIfMissing(data, *responder->SessionCallbacks);
    const auto level = responder->Standard.GetLevelHistory();
    // `HasWonThisLevelBefore` dates from the start of the play, so it is still false at the first
    // win although the progress has been updated by now. Losses are counted only until that win:
    // after two losses, the winning event carries 2. Quitting counts as a loss here.
    if (level && !responder->Standard.HasWonThisLevelBefore()) {
      if (summary.HasWon) {
        data.Set(Parameters::LevelAttemptsToFirstWin, level->NumberOfLossesBeforeWinning);
      } else {
        ++level->NumberOfLossesBeforeWinning;
      }
    }
  }
  // A quit sends three events with the same data: fail, quit and ended.
  AnalyticsEventService::Send(summary.HasWon ? Events::LevelComplete : Events::LevelFail, data);
  if (summary.DidQuit) AnalyticsEventService::Send(Events::LevelQuit, data);
  AnalyticsEventService::Send(Events::LevelEnded, data);
}

}  // namespace

void LevelProgressUpdater::RecordWinLevel(const LevelSession* session, const GameSummaryUpdate& summary,
                                          const LevelSelection& selection) {
  const auto progress = Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // Without active saga progress nothing is recorded or sent.
  if (!progress) return;
  // The map must open in the world of the played level.
  Services::Need<UniverseAccessor>().GetManager().GetSelector().SelectWorld(selection.Index.World);
  const RecordProgressResult result =
      progress->RecordProgress(selection.Node.get(), selection.UniqueIdentifier, summary.Stars,
                               static_cast<float>(summary.FinalScore));
  // Taken from the result, because the profile may already contain the new best score.
  _lastScore = result.PreviousScore;
  DoAnalyticsGameSummary(Player(), session, summary, selection, result);
  // Needs the progress after recording, since it looks at completion and at the highest unlocked
  // node.
  Services::Need<ClientSessionData>().PrepareAnimationsForLevelCompletion(result, progress.get(),
                                                                          selection.Node.get());
  // Replaying a level whose successor is already unlocked doesn't count for the rating.
  if (result.WasFirstTimeNextLinearPathNodeUnlocked)
    Services::Need<AppRatingManager>().LevelWasWon(selection);
  Services::Need<ISocialService>().CheckAchievements();
}

void LevelProgressUpdater::RecordLoseLevel(const LevelSession& session, const GameSummaryUpdate& summary,
                                           const LevelSelection& selection) {
  PlayerManager& player = Player();
  // Done before the early return below, so a shop starts again even if the loss costs no life.
  if (dynamic_cast<const ShopNodeProfile*>(selection.Node.get())) ShopProgressProfile::LoseAllProgress();
  DoAnalyticsGameSummary(player, &session, summary, selection, {});
  // These cases cost no life, but the loss is already in the history and analytics.
  if (summary.HasLeftGameBeforePlaying || summary.HasNoMoveLeft ||
      player.TimedRewardInventoryModule.IsUnlimitedLivesActive())
    return;
  player.LivesModule.LoseLife();
  AnalyticsEventService::Send(Events::LevelLifeUsed);
  // Only the loss of the last life goes on to the event and the counter.
  if (player.LivesModule.HasLives(1)) return;
  AnalyticsEventService::Send(Events::LevelLivesRunOut);
  ++player.PlayerData().History.Game.NumberOfOutOfLives;
}

void LevelProgressUpdater::SendRecordedGame(const LevelSession& session, const NodeProfile* node,
                                            const std::exception_ptr& exception) {
  using Debugging = KQConstants::Debugging;
  const auto* recorder = session.GetUpdateResponder<InstantReplayRecorderResponder>();
  if (!recorder || Debugging::IsUsingPersistantOption(Debugging::DisableInstantReplays)) return;
  PlaythroughManager& plays = Services::Need<PlaythroughManager>();
  const auto started = plays.GetStartedPlaythrough();
  // The profile is a copy made before `ClearPlaythrough`, so clearing doesn't affect it. If no
  // playthrough was started, the location is derived from the session.
  ReplayLocationProfile profile =
      started ? *started : PlaythroughManager::MakeLocation(session, session.GetLevelProfile().get(), node);
  plays.ClearPlaythrough();
  try {
    // An `exception_ptr` can't be inspected directly; rethrowing it gives access to the message.
    // After a normal end it is null and `ErrorType` keeps its value.
    if (exception) std::rethrow_exception(exception);
  } catch (const std::exception& error) {
    profile.ErrorType = error.what();
  } catch (...) {
    profile.ErrorType = "an unknown error";
  }
  const std::string recording = recorder->ExportRecording();
  // Stored before the callback is invoked, so the local record doesn't depend on sending.
  plays.RecordPlaythrough(profile, recording);
  SafeInvoke(plays.SendRecording, profile, recording);
}
