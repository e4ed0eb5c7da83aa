#pragma once

#include "app/scenes/CorvaneSpineView.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Button.h"
#include "presentation/scenes/BaseTransitionView.h"
#include "ui/scenes/KQSceneController.h"
#include "ui/social/FacebookButtonRig.h"
#include "ui/video/VideoController.h"

/// The title scene: shows the title picture during the start, and then the buttons to play. The player can
/// return to it from the settings.
class SplashSceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "SplashSceneController";
  static constexpr float NormalLogoAnimationTime = 1;
  static constexpr float AfterVideoLogoAnimationTime = 1;

  Handle<EngineObject> Splash;
  Handle<Button> PlayBtn;
  /// Hidden when the player is connected.
  Handle<FacebookButtonRig> FacebookConnectButton;
  Handle<Animator> ButtonParentEntryAnimator;
  /// Plays the studio's logo and the intro again.
  Handle<Button> PlayIntroButton;
  Handle<StatusWheelIndicator> Status;
  Handle<Animator> QuillbayLogoAnimator;
  Handle<VideoContent> CinematicAccessor;
  /// Parent of the video. If null, the controller's object is used.
  Handle<EngineObject> CinematicContainer;
  Handle<CorvaneSpineView> CorvaneLogoIntro;

  const char* GetClassName() const override { return ClassName; }
  void Describe(Fields& fields) override;
  bool IsGameReady() const;
  void PlayButtonPressed();
  void PlayIntroButtonPressed();

 protected:
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  void KickOffAtStartUpAnimations(bool playerInitiated);
  void PlayCinematic();
  void AllowMainSplashAnimations();
  void StartMusic();
  void GoToMap();
  void TrackLoadingTime();
  void ShowButtons();
  void RefreshFacebookConnectButtonDisplay();

  /// The game was still starting when this scene was created. Reset when the player replays the intro.
  bool _isStartup = false;
  bool _hadFirstFrame = false;
  bool _startedAudio = false;
  bool _hasDisplayButtons = false;
  bool _introIsAnimatingOrCinematicIsPlaying = false;
  bool _hasMarkedLoadingTime = false;
  bool _shouldShowCinematic = false;
  Subscription _playerChanges;
};
