/*
 * Guides a game scene through its life: it reveals the parts once the game is ready, runs the
 * start actions, keeps the ambiance going and saves the player on pause and quit. OnCreate
 * subscribes to the engine's pause and quit signals, while OnFrame waits for the context to be
 * initialized. Two flags connect these events: _didSaveOnPause spares a second save on quit, and
 * _didMissResumeOnStartup keeps an early resume for later.
 */
#include "ui/scenes/KQSceneController.h"

#include "context/ApplicationContext.h"
#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "level/engine/session/LevelSessionRoutine.h"
#include "presentation/audio/AudioManager.h"

namespace {

const Logger logger("KQSceneController");

bool IsContextInitialized() {
  const ApplicationContext* context = ApplicationContext::Instance();
  return context && context->IsInitialized();
}

bool IsConsentRevoked() {
  const ApplicationContext* context = ApplicationContext::Instance();
  return context && context->IsConsentRevoked;
}

}  // namespace

void KQSceneController::Describe(Fields& fields) {
  fields("CullableItemsWhenCovered", CullableItemsWhenCovered);
  fields("PartsOfTheGame", PartsOfTheGame);
}

void KQSceneController::OnCreate() {
  SceneBeganLoading();
  // Postponed changes are applied before the base class creates its content. The service is
  // optional here.
  if (auto* content = Services::Get<LiveOpsVariableService>()) content->ApplyPostponedChanges();
  BaseSceneContentLoader::OnCreate();
  _onPause = GetEngine().PauseChanged.Listen([this](bool isPaused) { OnApplicationPause(isPaused); });
  _onQuit = GetEngine().Quitting.Listen([this] { OnApplicationQuit(); });
  ReportTime("Created");
  ShowPartsOnceReady();
}

bool KQSceneController::ShowPartsOnceReady() {
  if (!ApplicationContext::IsGameReady()) return false;
  // Takes the list away, so the parts are activated once; further calls find it empty and still
  // return true.
  for (const auto& part : std::exchange(PartsOfTheGame, {})) {
    if (part) part->SetActive(true);
  }
  return true;
}

void KQSceneController::OnFirstFrame() {
  ReportTime("First Frame");
  BaseSceneContentLoader::OnFirstFrame();
  if (KQConstants::Debugging::Debug_ForceLowerResolution) DeviceInfo::NeutralizeResolution();
}

void KQSceneController::OnFrame() {
  ApplicationContext* context = ApplicationContext::Instance();
  if (IsContextInitialized() && !context->HaveStartActionsRun) {
    // The flag belongs to the context and not to the scene, so another scene with the same context
    // doesn't repeat the start actions.
    context->HaveStartActionsRun = true;
    IDataRefreshing& refreshing = Services::Need<IDataRefreshing>();
    refreshing.ApplicationStart();
    // Delivers a resume that arrived before the context was ready, after ApplicationStart so that
    // the order is kept.
    if (std::exchange(_didMissResumeOnStartup, false)) refreshing.OnResume();
  }
  if (StopSceneAmbiance) {
    AudioManager::ClearAmbiance();
  } else {
    Ambiance.Play();
  }
  BaseSceneContentLoader::OnFrame();
}

bool KQSceneController::CanSavePlayer() const {
  // The order matters: the saving service is requested only once the context is initialized.
  return IsContextInitialized() && Services::Need<IPlayerSaving>().IsInitialized();
}

void KQSceneController::OnApplicationPause(bool isPaused) {
  // Once consent is revoked, neither saving nor any listener below is reached.
  if (IsConsentRevoked()) return;
  logger.Info("OnPause: {}", isPaused ? "True" : "False");
  // A resume sets this back to false, so progress made after it is saved on quit. If the game
  // quits while paused, the save made here is enough.
  _didSaveOnPause = isPaused && CanSavePlayer();
  if (_didSaveOnPause) {
    Services::Need<IDataRefreshing>().CheckForTimeCheats();
    Services::Need<IPlayerSaving>().SaveNow();
    logger.Debug("Did Save for Pause");
  }
  ApplicationLifecycle::ApplicationPauseListeners(isPaused);
  if (IsContextInitialized()) {
    Services::Need<IDataRefreshing>().ApplicationPause(isPaused);
  } else if (!isPaused) {
    // Remembered for OnFrame. A pause this early needs no such note, as the start actions haven't
    // run yet.
    _didMissResumeOnStartup = true;
  }
}

void KQSceneController::OnApplicationQuit() {
  if (IsConsentRevoked()) return;
  logger.Info("OnQuit");
  // Level threads are told to stop before the player is saved and the services hear of the quit.
  LevelSessionRoutine::AbortAllThreads();
  if (CanSavePlayer() && !_didSaveOnPause) {
    Services::Need<IDataRefreshing>().CheckForTimeCheats();
    Services::Need<IPlayerSaving>().SaveNow();
    logger.Debug("Did Save for Quit");
  }
  if (IsContextInitialized()) Services::Need<IDataRefreshing>().ApplicationWillQuit();
  ApplicationLifecycle::ApplicationQuitListeners();
  OnApplicationWillQuit();
}

void KQSceneController::ShowCullableItems(bool isShown) {
  for (const auto& item : CullableItemsWhenCovered) {
    if (item) item->SetActive(isShown);
  }
}

bool KQSceneController::ShouldReportLag() const {
  return DeviceInfo::ShowDebug();
}

void KQSceneController::ReportTime(const std::string& step) {
  // Drops the measurement outside debug mode, so callers can report steps without checking.
  if (DeviceInfo::ShowDebug()) BaseSceneContentLoader::ReportTime(step);
}
