#include "ui/scenes/KQSceneController.h"

#include "context/ApplicationContext.h"
#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "engine/core/Engine.h"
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

/// Null before the services are there.
IDataRefreshing* Refreshing() {
  return IsContextInitialized() ? Services::Get<IDataRefreshing>() : nullptr;
}

bool IsConsentRevoked() {
  const ApplicationContext* context = ApplicationContext::Instance();
  return context && context->IsConsentRevoked;
}

}  // namespace

void KQSceneController::Describe(Fields& fields) {
  fields("CullableItemsWhenCovered", CullableItemsWhenCovered);
}

void KQSceneController::OnCreate() {
  SceneBeganLoading();
  BaseSceneContentLoader::OnCreate();
  _onPause = GetEngine().PauseChanged.Listen([this](bool isPaused) { OnApplicationPause(isPaused); });
  _onQuit = GetEngine().Quitting.Listen([this] { OnApplicationQuit(); });
  ReportTime("Created");
}

void KQSceneController::OnFirstFrame() {
  ReportTime("First Frame");
  BaseSceneContentLoader::OnFirstFrame();
  if (KQConstants::Debugging::Debug_ForceLowerResolution) DeviceInfo::NeutralizeResolution();
}

void KQSceneController::OnFrame() {
  ApplicationContext* context = ApplicationContext::Instance();
  if (IsContextInitialized() && !context->HaveStartActionsRun) {
    context->HaveStartActionsRun = true;
    if (Services::Get<IDataRefreshing>()) {
      Services::Need<IDataRefreshing>().ApplicationStart();
      if (_didMissResumeOnStartup) Services::Need<IDataRefreshing>().OnResume();
    }
    _didMissResumeOnStartup = false;
  }
  if (StopSceneAmbiance) {
    AudioManager::ClearAmbiance();
  } else {
    Ambiance.Play();
  }
  BaseSceneContentLoader::OnFrame();
}

bool KQSceneController::CanSavePlayer() const {
  return IsContextInitialized() && Services::Get<IPlayerSaving>() &&
         Services::Need<IPlayerSaving>().IsInitialized();
}

void KQSceneController::OnApplicationPause(bool isPaused) {
  if (IsConsentRevoked()) return;
  logger.Info("OnPause: {}", isPaused ? "True" : "False");
  IDataRefreshing* refreshing = Refreshing();
  _didSaveOnPause = isPaused && CanSavePlayer();
  if (_didSaveOnPause) {
    if (refreshing) refreshing->CheckForTimeCheats();
    Services::Need<IPlayerSaving>().SaveNow();
    logger.Debug("Did Save for Pause");
  }
  ApplicationLifecycle::ApplicationPauseListeners(isPaused);
  if (refreshing) refreshing->ApplicationPause(isPaused);
  if (!IsContextInitialized() && !isPaused) _didMissResumeOnStartup = true;
}

void KQSceneController::OnApplicationQuit() {
  if (IsConsentRevoked()) return;
  logger.Info("OnQuit");
  LevelSessionRoutine::AbortAllThreads();
  IDataRefreshing* refreshing = Refreshing();
  if (CanSavePlayer() && !_didSaveOnPause) {
    if (refreshing) refreshing->CheckForTimeCheats();
    Services::Need<IPlayerSaving>().SaveNow();
    logger.Debug("Did Save for Quit");
  }
  if (refreshing) refreshing->ApplicationWillQuit();
  ApplicationLifecycle::ApplicationQuitListeners();
  OnApplicationWillQuit();
}

void KQSceneController::ShowCullableItems(bool isShown) {
  for (const auto& item : CullableItemsWhenCovered) {
    if (item) item->SetActive(isShown);
  }
}

void KQSceneController::ReportTime(const std::string& step) {
  if (DeviceInfo::IsDeveloperBuild) BaseSceneContentLoader::ReportTime(step);
}
