/*
 * Runs the title screen as three strands side by side: the intro, the loading of the game, and the
 * music. The intro goes from the studio's logo through the video to the game's logo, or straight
 * to the latter. OnFrame() polls the other two and shows the buttons once the game is ready and
 * the intro is over. The strands are linked by _introIsAnimatingOrCinematicIsPlaying, which is set
 * when the intro starts, cleared after the logo's delay, and holds back music and buttons
 * meanwhile.
 */
#include "app/scenes/SplashSceneController.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/social/SocialService.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/AudioManager.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

namespace {

const Logger logger("SplashSceneController");
constexpr const char* Music = AudioConstants::MUSIC_SPLASH;

}  // namespace

void SplashSceneController::Describe(Fields& fields) {
  KQSceneController::Describe(fields);
  fields("Splash", Splash);
  fields("PlayBtn", PlayBtn);
  fields("FacebookConnectButton", FacebookConnectButton);
  fields("ButtonParentEntryAnimator", ButtonParentEntryAnimator);
  fields("Status", Status);
  fields("QuillbayLogoAnimator", QuillbayLogoAnimator);
  fields("PlayIntroButton", PlayIntroButton);
  fields("CinematicAccessor", CinematicAccessor);
  fields("CinematicContainer", CinematicContainer);
  fields("CorvaneLogoIntro", CorvaneLogoIntro);
}

bool SplashSceneController::IsGameReady() const {
  return ApplicationContext::IsGameReady() && HasLoadedDynamicPrefabs();
}

void SplashSceneController::OnCreate() {
  KQSceneController::OnCreate();
  const ApplicationContext* context = ApplicationContext::Instance();
  // Distinguishes the start of the app from a later return to this scene, when the context is
  // already initialized.
  _isStartup = !context || !context->IsInitialized();
  PlayBtn->Clicked.ListenForever([this] { PlayButtonPressed(); });
  PlayIntroButton->Clicked.ListenForever([this] { PlayIntroButtonPressed(); });
  if (FacebookConnectButton) {
    FacebookConnectButton->AddOnClickAction([this] {
      // The flow may end after the scene is gone, so its completion holds a handle and tests it.
      SocialPopups::DoConnectToFacebookPopupFlow(FacebookConnectEntryPointOptions::Splash,
                                                 [self = Handle(this)] {
                                                   if (self) self->RefreshFacebookConnectButtonDisplay();
                                                 });
    });
  }
  // The play button stays hidden until ShowButtons(), the intro button until the logo's delay is
  // over.
  PlayBtn->Object().SetActive(false);
  PlayIntroButton->Object().SetActive(false);
  ButtonParentEntryAnimator->SetEnabled(false);
}

void SplashSceneController::OnFirstFrame() {
  KQSceneController::OnFirstFrame();
  BaseSceneTransitionController::SceneHasLoaded(KQConstants::SplashSceneName);
  if (_isStartup) {
    KickOffAtStartUpAnimations(false);
  } else {
    auto& run = Services::Need<ClientSessionData>();
    run.ClearReplayLevelSessionProfile();
    run.LastPlayedNodeLocationDuringThisSession.reset();
    AllowMainSplashAnimations();
  }
  _hadFirstFrame = true;
}

void SplashSceneController::KickOffAtStartUpAnimations(bool playerInitiated) {
  _introIsAnimatingOrCinematicIsPlaying = true;
  // A player's own request shows the video regardless of the rule for startups.
  _shouldShowCinematic = playerInitiated || CinematicVideoActivator::ShouldShowAtStartup();
  QuillbayLogoAnimator->SetEnabled(false);
  if (!_shouldShowCinematic) return AllowMainSplashAnimations();
  CorvaneLogoIntro->BeginAnimation([this] {
    // Not earlier, since the game is still starting during the first animation.
    CinematicVideoActivator::Prepare(CinematicAccessor.Get());
    // The video follows the second part of the logo, which gives it that long to get ready.
    CorvaneLogoIntro->PlayRotate([this] { PlayCinematic(); });
  });
}

void SplashSceneController::PlayCinematic() {
  Splash->SetActive(false);
  CorvaneLogoIntro->Object().SetActive(false);
  // Without a configured container, the video goes under the scene controller's own object.
  EngineObject& container = CinematicContainer ? *CinematicContainer : Object();
  // Without a video, the animations start immediately.
  if (!CinematicVideoActivator::Show(container, CinematicAccessor.Get(),
                                     [this] { AllowMainSplashAnimations(); })) {
    AllowMainSplashAnimations();
  }
}

void SplashSceneController::AllowMainSplashAnimations() {
  CorvaneLogoIntro->Object().SetActive(false);
  Splash->SetActive(true);
  QuillbayLogoAnimator->SetEnabled(true);
  QuillbayLogoAnimator->Play(_shouldShowCinematic ? "ANIM_Logo_IntroAnim" : "ANIM_Logo_Enter");
  // Copied for the delayed callback, so that a later change of _isStartup doesn't affect it.
  const bool waitsForGame = _isStartup;
  // Without a video, the status appears at once if the game is still starting. After a video, it
  // waits for the logo's animation.
  if (!_shouldShowCinematic) Status->Enable(waitsForGame);
  Delay(
      [this, waitsForGame] {
        if (_shouldShowCinematic && waitsForGame) Status->Enable(true);
        _introIsAnimatingOrCinematicIsPlaying = false;
        PlayIntroButton->Object().SetActive(true);
      },
      _shouldShowCinematic ? AfterVideoLogoAnimationTime : NormalLogoAnimationTime);
}

void SplashSceneController::OnFrame() {
  // OnFirstFrame() chooses between startup and return and sets the state read below, so nothing is
  // polled before it has finished.
  if (!_hadFirstFrame) return;
  KQSceneController::OnFrame();
  StartMusic();
  if (!IsGameReady()) return;
  // exchange() returns the old value, false on the first ready frame and true on later ones, so
  // tracking runs once. It doesn't wait for the intro, whose remaining time would otherwise count
  // as loading.
  if (!std::exchange(_hasMarkedLoadingTime, true)) TrackLoadingTime();
  if (!_hasDisplayButtons && !_introIsAnimatingOrCinematicIsPlaying) ShowButtons();
}

void SplashSceneController::StartMusic() {
  const ApplicationContext* context = ApplicationContext::Instance();
  if (_startedAudio || _introIsAnimatingOrCinematicIsPlaying || CinematicVideoActivator::IsPlaying() ||
      !context || !context->IsInitialized())
    return;
  AudioManager::EnsureSoundFxAlignWithSetting();
  AudioManager::EnsureMusicAlignsWithSetting();
  // Tried again each frame until the music starts. The ambiance is cleared only then.
  _startedAudio = AudioManager::PlayAudio(Music);
  if (_startedAudio) AudioManager::ClearAmbiance();
}

void SplashSceneController::TrackLoadingTime() {
  if (_isStartup) {
    using Parameters = KQAnalyticsParameterOptions;
    const ApplicationContext& context = *ApplicationContext::Instance();
    // The cast keeps the fraction: 2500 milliseconds become 2.5 seconds.
    const double seconds = static_cast<double>(ApplicationLifecycle::GetElapsed()) / 1000;
    logger.Info("APP LOAD | {}, {}", GetClassName(), seconds);
    AnalyticsEventService::Send(
        KQAnalyticsEventOptions::AppLoaded,
        {{BaseAnalytics::Parameters::Quantity, seconds},
         {BaseAnalytics::Parameters::Value, seconds},
         {Parameters::GenericOne,
          context.IsFreshInstall ? "New User (Save Data)" : "Existing User (Save Data)"},
         {Parameters::GenericTwo, context.IsFreshInstallAccordingToPlayerPrefs
                                      ? "New User (Preferences)"
                                      : "Existing User (Preferences)"}});
  }
  // Also reached on a return to the scene, for which no loading time is reported.
  SceneEndedLoading();
}

void SplashSceneController::ShowButtons() {
  // Keeps OnFrame() from coming here again, so the buttons are set up once.
  _hasDisplayButtons = true;
  Status->Enable(false);
  PlayBtn->Object().SetActive(true);
  RefreshFacebookConnectButtonDisplay();
  // The player may be deleted on another device.
  _playerChanges = Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
      [this] { RefreshFacebookConnectButtonDisplay(); });
  ButtonParentEntryAnimator->SetEnabled(true);
}

void SplashSceneController::RefreshFacebookConnectButtonDisplay() {
  if (FacebookConnectButton) {
    FacebookConnectButton->Object().SetActive(!Services::Need<ISocialService>().IsLoggedIntoFacebook());
  }
}

void SplashSceneController::PlayIntroButtonPressed() {
  // From now on the scene behaves as on a return: the replayed intro doesn't bring back the
  // loading status.
  _isStartup = false;
  PlayIntroButton->Object().SetActive(false);
  KickOffAtStartUpAnimations(true);
  // Lets StartMusic() begin again, which it does only after the intro that was just started.
  _startedAudio = false;
  AudioManager::StopMusic(Music);
}

void SplashSceneController::PlayButtonPressed() {
  // The world may load asynchronously below, and a second press in the meantime would start it
  // again.
  PlayBtn->IsInteractable = false;
  if (FacebookConnectButton) FacebookConnectButton->Button->IsInteractable = false;
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetMainSagaMapProgressProfile();
  // Only a player whose highest unlocked level is number 1 goes straight into the level. With
  // number 2, without progress or with a node of another type, this is null and the map opens.
  const auto node = progress && progress->GetHighestUnlockedLevelNumber() == 1
                        ? std::dynamic_pointer_cast<LevelNodeProfile>(progress->GetHighestUnlockedLevelNode())
                        : nullptr;
  if (!node) return GoToMap();

  KQUniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  manager.GetSelector().ClearOverrideInGameSelection();
  const auto universe = manager.GetLoader().GetUniverse(node->AssociatedUniverseId);
  manager.LoadWorldAsync(
      universe->GetWorlds().front(),
      [node, scene = Handle<SplashSceneController>(this)] {
        // The scene may have been left while the world was loading.
        if (!scene) return;
        // Without its catalogue entry the level can't be played, but the map works.
        if (!node->Mini || !node->Mini->Setup) return scene->GoToMap();
        // Selected before the transition, so that the selection is in place when the level scene
        // starts.
        Services::Need<UniverseAccessor>().GetManager().SelectLevel(node, node->LevelIdentifier,
                                                                    node->Mini->Setup);
        BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
      },
      true);
}

void SplashSceneController::GoToMap() {
  BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
}
