/*
 * Carries a level from the loading of its scene to the popup at its end. One routine waits for the
 * services, reads the level and the global data, and passes both to a step that creates the
 * session, builds the views and starts the session. A second routine shows the level once prefabs
 * and views are ready. Replays take the same path, but without a selection, responders for
 * analytics and missions, or a result popup. Errors in loading and in the session meet in one
 * handler, which leads back to the map.
 */
#include "app/level/LevelSceneController.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "context/StepTimes.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/analytics/AttributesService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLevelObjectiveResponder.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/extensions/InstantReplayRecorderResponder.h"
#include "level/engine/session/LevelSequence.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/KQAnalyticsEventsResponder.h"
#include "meta/progress/LevelProgressUpdater.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/LevelEndPopups.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/popups/general/LevelErrorPopup.h"
#include "ui/popups/general/ProblemOkPopup.h"
#include "ui/popups/road/LostALifePopup.h"

namespace {

const Logger logger("LevelSceneController");

// Needed on both ways out of a play: after a recorded end and after an error.
void GiveBackUnusedBoosters() {
  Services::Need<PlayerManager>().BoosterInventoryModule.GiveBackUnused();
}

/// Runs one step of recording a result. If it fails, the other steps still run.
void Attempt(const std::function<void()>& step) {
  // Only exceptions derived from std::exception are held back here; others still reach the caller.
  try {
    step();
  } catch (const std::exception& error) {
    logger.Error("The result could not be recorded completely: {}", error.what());
  }
}

/// Returns a responder for the player's missions.
std::shared_ptr<SessionResponder> MakeMissionResponder(bool wasWonBefore) {
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // Without progress on an active map there is nothing to track, and the caller adds no responder.
  if (!progress) return nullptr;
  return std::make_shared<MissionLevelObjectiveResponder>(
      Services::Need<MissionLifecycle>().BuildLevelObjectiveTrackers(wasWonBefore,
                                                                     progress->HasPlayedAllAvailableNodes()),
      [](const LevelSequence& sequence) { return sequence.Id() == KQLevelSession::SequencePostGame; },
      [](const BaseUpdatePackage& package) { return As<LimitReachedUpdate>(&package) != nullptr; });
}

}  // namespace

void LevelSceneController::Describe(Fields& fields) {
  KQSceneController::Describe(fields);
  fields("ViewBuilder", ViewBuilder);
}

void LevelSceneController::OnCreate() {
  // Ends the map's ambience.
  StopSceneAmbiance = true;
  KQSceneController::OnCreate();
}

void LevelSceneController::OnFirstFrame() {
  KQSceneController::OnFirstFrame();
  StartRoutine(Play());
  FriendsPopups::SetShouldOfferSendingLives(false);
}

void LevelSceneController::OnFrame() {
  KQSceneController::OnFrame();
  // The services must be in place before the sound settings are applied, so this is tried each
  // frame until they are, and then done once per scene.
  if (_startedAudio || !ApplicationContext::IsGameReady()) return;
  _startedAudio = true;
  BaseAudioManager::EnsureSoundFxAlignWithSetting();
  BaseAudioManager::EnsureMusicAlignsWithSetting();
}

void LevelSceneController::OnDestroy() {
  KQSceneController::OnDestroy();
  // A session may still be running when the scene goes. Its callbacks can outlive this object, so
  // they hold a handle to it.
  SessionBuilder.ForceQuitSession();
}

// Catches what `Start` throws, and with it the errors of `LoadLevel`, which runs inside it. Errors
// of the running session come through the callbacks given to `StartSession` instead.
Routine LevelSceneController::Play() {
  try {
    co_await Start();
  } catch (const std::exception&) {
    // The manager is still null if the failure came before `Start` fetched it; the error is then
    // sent with an empty level ID.
    const auto selection =
        _universeManager ? _universeManager->GetSelector().GetActiveLevelSelection() : nullptr;
    HandleRecordError(std::current_exception(), selection ? selection->UniqueIdentifier : "");
    // There is a play to send only if the failure came after the session was created. A level that
    // couldn't be read has none.
    if (const auto session = SessionBuilder.GetSession()) {
      LevelProgressUpdater::SendRecordedGame(*session, selection ? selection->Node.get() : nullptr,
                                             std::current_exception());
    }
    HandleException(std::current_exception());
  }
}

Routine LevelSceneController::Start() {
  co_await Seconds(0);
  while (!ShowPartsOnceReady()) co_await Seconds(0.01);
  ReportTime("Game Ready");
  // Kept in a member because `LoadLevel` and the error handling in `Play` use it, too.
  _universeManager = &Services::Need<UniverseAccessor>().GetManager();
  const UniverseManager& catalogue = *_universeManager;
  // Has to run before the next line, which turns its answer into the choice between a recording
  // and the selected level.
  ReplayBuilder.Setup(_universeManager->GetSelector());
  SessionBuilder.IsInstantReplay = ReplayBuilder.ShouldRunAReplay();
  while (!HasLoadedDynamicPrefabs()) co_await Seconds(0.01);

  ReportTime("Start Level");
  using GlobalPtr = std::shared_ptr<RequiredLevelDataProfile>;
  // `LoadLevel` stores the global data in this accessor, so a later level that still finds it
  // there needn't read it again.
  const ContentAccessor* contents = ContentAccessor::Instance();
  std::shared_ptr<const RequiredLevelDataProfile> global = contents ? contents->Data : nullptr;
  // Read in parallel with the level.
  std::optional<Result<GlobalPtr>> presets;
  if (!global) presets.emplace([&](auto done) { catalogue.MakeGlobalProfileAsync(done); });
  LevelPtr level;
  SelectionPtr selection;
  if (SessionBuilder.IsInstantReplay) {
    const auto recording = ReplayBuilder.GetReplayProfile();
    // Lands in the error handling of `Play`, just like an unreadable level.
    if (!recording) throw std::runtime_error("Corrupted Level");
    // The recording brings its own level ID and setup. `selection` stays null in a replay, and the
    // later steps must cope with that.
    const auto read = co_await Result<std::shared_ptr<LevelProfile>>(
        [&](auto done) { catalogue.MakeLevelProfileAsync(recording->UniqueId, recording->Setup, done); });
    // Gives null if the profile has another type; the check before `LoadLevel` turns this into an
    // error.
    level = std::dynamic_pointer_cast<KQSessionProfile>(read);
  } else {
    selection = _universeManager->GetSelector().GetActiveLevelSelection();
    // Set before the file is checked: after an error the map opens at this level, too.
    if (selection && selection->Node) {
      Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession =
          NodeLocation(selection->Node.get());
    }
    // A reference into the session data: what is assigned to it below remains there for the next
    // start of the scene.
    LevelPtr& kept = Services::Need<ClientSessionData>().CurrentReplayLevelSessionProfile;
    // With a kept level and an empty `Preload`, or no selection at all, the kept level is played
    // again without reading. A selection with a filled `Preload` forces a new read, as does having
    // no kept level.
    if (!kept || (selection && !selection->Preload.empty())) {
      const auto read = co_await Result<std::shared_ptr<LevelProfile>>(
          [&](auto done) { catalogue.GetActiveLevelProfile(done); });
      // If the cast fails, null is kept, so the next start reads the file again.
      kept = std::dynamic_pointer_cast<KQSessionProfile>(read);
    }
    level = kept;
  }
  ReportTime("Level File Ready");
  // Skipped if the accessor already had the data; `global` then keeps the value from above.
  if (presets) global = co_await *presets;
  const auto data = std::dynamic_pointer_cast<const KQRequiredLevelDataProfile>(global);
  ReportTime("Additions Ready");
  // One check for several failures: data or level missing, or either of a type that this game
  // can't play.
  if (!data || !level) throw std::runtime_error("Corrupted Level");
  while (!HasLoadedDynamicPrefabs()) co_await Seconds(0.01);
  ReportTime("Prefabs Ready");
  LoadLevel(level, data, selection);
}

// The order matters: the session is created first, since the views need its updater, factory and
// callbacks, and it starts only after the views were given these.
void LevelSceneController::LoadLevel(const LevelPtr& level,
                                     std::shared_ptr<const KQRequiredLevelDataProfile> data,
                                     const SelectionPtr& selection) {
  ReportTime("Load Level");
  // Read again because `Start` passes on only the level. From here on, a null recording stands for
  // a normal play.
  const auto recording = SessionBuilder.IsInstantReplay ? ReplayBuilder.GetReplayProfile() : nullptr;
  std::shared_ptr<const LevelAdditions> additions;
  if (recording) {
    additions = recording->Additions;
  } else {
    // There may be a kept level without an active selection; it gets the default additions.
    additions =
        selection ? selection->Additions : _universeManager->GetSelector().MakeDefaultLevelAdditions();
    AudioManager::PlayLevelMusic(level->Setup->Id);
  }
  if (ContentAccessor* contents = ContentAccessor::Instance()) contents->Data = data;

  std::vector<std::shared_ptr<SessionResponder>> responders;
  if (!recording) {
    // Made before the mission responder, which must be told whether the level was already won
    // before this play. Replays get neither, so watching one doesn't count as playing.
    const auto analytics = std::make_shared<KQAnalyticsEventsResponder>(selection.get());
    responders.push_back(analytics);
    if (auto missions = MakeMissionResponder(analytics->Standard.HasWonThisLevelBefore()))
      responders.push_back(std::move(missions));
  }
  // A replay repeats the recorded seed. Otherwise `Seeds`, if set, gives a number from 0 up to 1
  // << 30, which is 1073741824. Without it, -1 is passed, which lies outside that range.
  SessionBuilder.CreateLevel(selection ? selection->Node : nullptr, level,
                             std::dynamic_pointer_cast<const KQLevelAdditions>(additions),
                             recording ? recording->Seed
                             : Seeds   ? Seeds->NextInt(0, 1 << 30)
                                       : -1,
                             responders);
  // Follows `CreateLevel`, because the location is made from the session. A replay isn't
  // registered as a playthrough.
  if (!recording) {
    Services::Need<PlaythroughManager>().StartPlaythrough(PlaythroughManager::MakeLocation(
        *SessionBuilder.GetSession(), level.get(), selection ? selection->Node.get() : nullptr));
  }
  ReportTime("Session Created");
  KQViewController& views = *ViewBuilder.Controller;
  views.SetUpdater(SessionBuilder.GetUpdater());
  // Copies the node and the tutorial ID, since it runs long after this call has returned. It calls
  // only static methods and thus needs no `this`.
  views.DisplayResult = [isReplay = recording != nullptr, node = selection ? selection->Node : nullptr,
                         tutorialIdea = level->TutorialProfile->AtLevelEndTutorialID](
                            const GameSummaryUpdate& summary, ILevelSessionAccessor&) {
    // The events that a tutorial may be waiting for won't occur any more.
    TutorialViewManager::ForceQuitTutorial();
    // Replays end without a result popup.
    if (isReplay || !ShowResult(summary, node, tutorialIdea)) LeaveLevel();
  };
  const std::string theme = _universeManager->GetThemeOf(selection ? selection->Node.get() : nullptr);
  // `ShowWhenReady` waits for the flag that the callback sets; without it the level would never be
  // shown in the normal way.
  ViewBuilder.BuildViews(SessionBuilder.IsInstantReplay, *level, theme, data,
                         SessionBuilder.GetSession()->GetFactory(), [this] {
                           ReportTime("Views Built");
                           _levelViewsHaveFinishedLoading = true;
                         });
  // Either the recording or the player makes the moves: input is built only for a normal play.
  if (recording) {
    auto player = std::make_shared<InstantReplayPlayerResponder>();
    player->Recording = recording;
    SessionBuilder.AttachResponder(std::move(player));
  } else {
    ViewBuilder.BuildInput(*SessionBuilder.GetCallbacks(), SessionBuilder.GetInputReceivers());
  }
  // The callbacks may run after the scene was destroyed. The results still count then.
  SessionBuilder.StartSession(
      level, data,
      [self = Handle(this), selection](const auto& session, const LevelPtr&, const auto&,
                                       std::exception_ptr exception) {
        StepTimes::Report("Level | Recording Error If Exists");
        // An error doesn't end the recording: it is reported first, and `RecordEnd` then still
        // runs with it. The captured `selection` keeps the selected level alive until then.
        if (exception) HandleRecordError(exception, session->GetUniqueLevelId());
        RecordEnd(*session, selection.get(), exception);
        // Left unset after an error, which ends in the error popup instead of a result.
        if (self && !exception) self->ViewBuilder.Controller->HaveResultsBeenRecorded = true;
      },
      [self = Handle(this)](const auto&, const auto&, std::exception_ptr exception) {
        // Once the scene is gone, there is no place for a popup and nothing to leave.
        if (self) self->HandleException(exception);
      });
  ReportTime("Session Started");
  views.SetIsWaitingForOfficialStart(false);
  // A routine of its own, since prefabs and views may need many more frames after this method has
  // returned.
  StartRoutine(ShowWhenReady());
}

// Static, so that a result can be recorded without the scene. Win and loss need a summary and a
// selection, but the boosters, the recorded game and the saving are dealt with in any case.
void LevelSceneController::RecordEnd(const LevelSession& session, const LevelSelection* selection,
                                     const std::exception_ptr& exception) {
  StepTimes::Report("Level | Handling Game Results");
  const auto* results = session.GetUpdateResponder<GameResultsResponder>();
  // Null if the session lacks the responder or has no summary; then neither a win nor a loss is
  // recorded.
  const auto summary = results ? results->GetResults()->Summary : nullptr;
  // Replays have no selection, so they change neither missions nor progress.
  if (summary && selection) {
    if (auto* missions = session.GetUpdateResponder<MissionLevelObjectiveResponder>())
      Attempt([&] { missions->ProcessGameIsComplete(summary->HasWon); });
    // The attributes are updated in the same attempt, after the progress. If recording the
    // progress throws, they are left as they were.
    Attempt([&] {
      if (summary->HasWon) {
        LevelProgressUpdater::RecordWinLevel(&session, *summary, *selection);
      } else {
        LevelProgressUpdater::RecordLoseLevel(session, *summary, *selection);
      }
      AttributesService::Update(true);
    });
  }
  GiveBackUnusedBoosters();
  StepTimes::Report("Level | Sending Instant Replay");
  Attempt([&] {
    LevelProgressUpdater::SendRecordedGame(session, selection ? selection->Node.get() : nullptr, exception);
  });
  StepTimes::Report("Level | Completed Handling of Session");
  // Comes last, so that the changes of the steps above are made before the save is requested.
  // `Attempt` makes sure that a failed step doesn't prevent it.
  Services::Need<AccountManager>().SaveSoon();
}

Routine LevelSceneController::ShowWhenReady() {
  co_await Seconds(0);
  while (!HasLoadedDynamicPrefabs() || !_levelViewsHaveFinishedLoading) co_await Seconds(0.01);
  ReportTime("Ready To Show");
  LevelIsReadyToShow();
}

void LevelSceneController::LevelIsReadyToShow() {
  // The exchange returns the old value while setting the new one: the first call gets false and
  // goes on, a second gets true and returns. Both `ShowWhenReady` and `HandleException` come here,
  // in either order.
  if (std::exchange(_levelHasBeenShown, true)) return;
  SceneEndedLoading();
  SessionBuilder.LevelIsReadyToShow();
}

// Level ID "12" is sent as "Level_12". If the error came before a selection was known, the ID is
// empty and just "Level_" is sent.
void LevelSceneController::HandleRecordError(const std::exception_ptr& exception,
                                             const std::string& levelId) {
  // Sent without a call stack, since exceptions don't contain one.
  AnalyticsEventService::Send(
      KQAnalyticsEventOptions::LevelError,
      {{BaseAnalytics::Parameters::ErrorCode, LevelSessionBuilder::MessageOf(exception)},
       {BaseAnalytics::Parameters::Data, "Level_" + levelId}});
}

void LevelSceneController::HandleException(const std::exception_ptr& exception) {
  const std::string message = LevelSessionBuilder::MessageOf(exception);
  // A technical error costs neither a life at the next start nor the boosters.
  Services::Need<PlaythroughManager>().SavePlayerInSession(false);
  GiveBackUnusedBoosters();
  // Must be read before the next call, which sets the flag. A level that fails while loading gives
  // false and the general error text; one that breaks after it was shown gives true and the other
  // text.
  const bool wasPlayed = _levelHasBeenShown;
  // Ends the loading if it is still going on, as the popup has to appear in a visible scene. A
  // later call by `ShowWhenReady` then does nothing.
  LevelIsReadyToShow();
  logger.Error("The level ended with an error: {}", message);
  BaseSceneTransitionController::SceneHasLoaded(KQConstants::LevelSceneName);
  Popup* popup = nullptr;
  // The raw message is displayed only in debug mode. Other players get a translated text, and the
  // message goes to the log.
  if (DeviceInfo::ShowDebug()) {
    // No call stack, since exceptions don't contain one.
    popup = LevelPopups::OpenLevelErrorPopup(message, "");
  } else {
    popup = ProblemPopups::OpenProblemOkPopup("LEVEL_ERROR_TITLE",
                                              wasPlayed ? "LEVEL_BROKE_MESSAGE" : "LEVEL_ERROR_MESSAGE",
                                              "OKAY_BUTTON", nullptr);
  }
  // Without a popup nothing would ever call `LeaveLevel`, and the player would be stuck here.
  if (!popup) return LeaveLevel();
  // Leaves the level however the popup is closed, since there is no other way out of the scene.
  popup->OnCloseCompletion.ListenForever([self = Handle(this)] {
    // If the scene has already been left, closing the popup must not start another transition.
    if (self) LeaveLevel();
  });
}

Popup* LevelSceneController::ShowResult(const GameSummaryUpdate& summary,
                                        const std::shared_ptr<NodeProfile>& node,
                                        const std::string& tutorialIdea) {
  if (!summary.HasWon) {
    // Leaving before the first move and having no move left are passed to the popup as one flag;
    // only the latter gets the extra notice below.
    Popup* popup = LevelEndPopups::OpenLostPopup(summary.HasLeftGameBeforePlaying || summary.HasNoMoveLeft);
    // The cast also gives null if no popup was opened or if it has another type, and the notice is
    // then left out.
    auto* lost = summary.HasNoMoveLeft ? dynamic_cast<LostALifePopup*>(popup) : nullptr;
    if (lost) lost->ShowNoMoveLeft();
    return popup;
  }
  // Only won shop levels get here, since a loss has returned above. A null node makes the cast
  // null, too, and leads to the usual popup.
  if (const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(node)) {
    return LevelEndPopups::OpenWonShopLevelPopup(shop, summary.FinalScore);
  }
  return LevelEndPopups::OpenWonPopup(LevelProgressUpdater::GetLastScore(), summary.FinalScore, summary.Stars,
                                      tutorialIdea);
}

// The direct way out for replays, for results without a popup and for errors.
void LevelSceneController::LeaveLevel() {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}
