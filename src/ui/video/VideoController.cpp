/*
 * Creates a video from a template, plays its soundtrack if music is on, and reports once whether
 * it was skipped or ran to its end. The callbacks are stored right after the object is made and
 * run later: the start action in the first frame, the other when the film finishes or the skip
 * button is tapped. The intro functions build on this: they find the template, send analytics from
 * the callbacks and keep the running video in one static handle, which the done callback clears.
 */
#include "ui/video/VideoController.h"

#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Engine.h"
#include "engine/utilities/HelperEngine.h"
#include "engine/video/VideoPlayer.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/player/PlayerManager.h"
#include "presentation/audio/AudioManager.h"

void VideoController::Describe(Fields& fields) {
  fields("Player", Player, FieldRule::Required);
  fields("Audio", Audio, FieldRule::Required);
  fields("SkipEnableBtn", SkipEnableBtn);
  fields("SkipDirectBtn", SkipDirectBtn);
}

VideoController* VideoController::DisplayVideo(const ObjectTemplate& prefab, EngineObject& container,
                                               std::function<void()> onStart, DoneAction onDoneWithDidSkip) {
  EngineObject& made = HelperEngine::MakeFromPrefab(prefab, &container, true);
  auto* controller = made.GetComponent<VideoController>();
  // A template without this component would leave a useless object in the container, so it is
  // removed again.
  if (!controller) {
    made.Destroy();
    return nullptr;
  }
  // OnFirstFrame runs OnStart, so the callbacks have to be in place before the first frame.
  controller->OnStart = std::move(onStart);
  controller->OnDoneWithDidSkip = std::move(onDoneWithDidSkip);
  return controller;
}

void VideoController::Prepare(const ObjectTemplate& prefab) {
  Engine& engine = Engine::Current();
  // Objects without an active parent load their resources, but don't start.
  EngineObject& parent = engine.Create("Prepared video");
  parent.SetActive(false);
  if (const auto* controller = prefab.Instantiate(&parent).GetComponent<VideoController>()) {
    if (controller->Player->Film) controller->Player->Film->Prepare();
    auto* output = engine.GetService<AudioOutput>();
    if (output && controller->Audio->Clip) output->Prepare(*controller->Audio->Clip);
  }
  parent.Destroy();
}

void VideoController::OnCreate() {
  Audio->Object().SetActive(false);
  Player->Finished.ListenForever([this] { Finish(); });
  // Without SkipDirectBtn the video can't be skipped. Without SkipEnableBtn it stays visible from
  // the start, so one tap is enough.
  if (!SkipDirectBtn) return;
  SkipDirectBtn->Clicked.ListenForever([this] { Skip(); });
  if (!SkipEnableBtn) return;
  SkipDirectBtn->Object().SetActive(false);
  SkipEnableBtn->Clicked.ListenForever([this] {
    SkipDirectBtn->Object().SetActive(true);
    SkipEnableBtn->Object().SetActive(false);
  });
}

void VideoController::OnFirstFrame() {
  SetUpMusic();
  SafeInvoke(OnStart);
}

void VideoController::SetUpMusic() {
  // Called in each frame until the PlayerManager exists. The flag is set before the music setting
  // is read, so the decision is made once: music turned on later in the video doesn't start the
  // soundtrack.
  if (_didSetupMusic || !Services::Get<PlayerManager>()) return;
  _didSetupMusic = true;
  if (AudioManager::IsMusicOn && !AudioManager::IsMusicOn()) return;
  Audio->Object().SetActive(true);
  Audio->Play();
}

void VideoController::Done(bool didSkip) {
  Player->Object().SetActive(false);
  // Emptying the member first means that a second tap or a late end of the film reports nothing.
  // It also keeps the action alive while it runs, since it may destroy this controller.
  SafeInvoke(std::exchange(OnDoneWithDidSkip, nullptr), didSkip);
}

bool CinematicVideoActivator::ShouldShowAtStartup() {
  const ApplicationContext* context = ApplicationContext::Instance();
  if (!context) return false;
  const std::string current = DeviceInfo::GetVersion(), &previous = context->PreviousVersion;
  // Going from 2.3.1 to 2.3.5 gives false, to 2.4.0 true. Any difference counts, also a lower
  // version.
  return DeviceInfo::GetMajorOfVersion(current) != DeviceInfo::GetMajorOfVersion(previous) ||
         DeviceInfo::GetMinorOfVersion(current) != DeviceInfo::GetMinorOfVersion(previous) ||
         context->IsFreshInstall;
}

bool CinematicVideoActivator::IsPlaying() {
  return static_cast<bool>(_activeCinematic);
}

std::shared_ptr<ObjectTemplate> CinematicVideoActivator::LoadPrefab(const VideoContent* videoContent) {
  if (!videoContent) {
    const ContentAccessor* contents = ContentAccessor::Instance();
    videoContent = contents ? contents->GetContent<VideoContent>() : nullptr;
  }
  return videoContent ? videoContent->LoadVideoPrefab("cinematic") : nullptr;
}

void CinematicVideoActivator::Prepare(const VideoContent* videoContent) {
  if (const auto prefab = LoadPrefab(videoContent)) VideoController::Prepare(*prefab);
}

bool CinematicVideoActivator::Show(EngineObject& container, const VideoContent* videoContent,
                                   std::function<void()> onStop) {
  const auto prefab = LoadPrefab(videoContent);
  if (!prefab) return false;
  using Events = KQAnalyticsEventOptions;
  _activeCinematic = VideoController::DisplayVideo(
      *prefab, container, [] { AnalyticsEventService::Send(Events::IntroStart); },
      [onStop = std::move(onStop)](bool didSkip) {
        AnalyticsEventService::Send(didSkip ? Events::IntroSkip : Events::IntroCompleted);
        // The handle is cleared before onStop runs, so IsPlaying is already false there and onStop
        // can show the next video.
        if (_activeCinematic) _activeCinematic->Object().Destroy();
        _activeCinematic = nullptr;
        SafeInvoke(onStop);
      });
  // False if the template has no VideoController.
  return IsPlaying();
}
