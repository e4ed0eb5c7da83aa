/*
 * Configures a skeleton adapter and queues animations on it. Work requested while the view isn't
 * running is kept in a list and run in order by `OnEnable`, so `Play` can directly follow
 * `Initialize` on a hidden view.
 */
#include "presentation/skeletons/SimpleSpineView.h"

#include "engine/widgets/UiSkeleton.h"
#include "presentation/skeletons/SpineAnimationContent.h"

void SimpleSpineView::Initialize(SimpleSpineViewInitData data, Action onCompleteInitialize) {
  // Done at once, not with the postponed setup, so that the skeleton stays hidden until then.
  if (data.SetAlphaZeroAtInitialize) SetAlphaZero();
  if (data.DoesInterruptAll) SpineAdapter->DoesInterrupt = [](int) { return true; };
  WhenEnabled([this, data = std::move(data), onCompleteInitialize = std::move(onCompleteInitialize)] {
    StartSafe_Initialize(data);
    if (onCompleteInitialize) onCompleteInitialize();
  });
}

void SimpleSpineView::StartSafe_Initialize(const SimpleSpineViewInitData& data) {
  if (_isInitialized && !data.AllowReInitialization) return;
  SpineDisplayAdapter& adapter = *SpineAdapter;
  // A negative start means none was chosen: -1 makes animation 0 the idle one and leaves the
  // graphic's own starting animation unchanged.
  adapter.IdleAnimation = std::max(data.StartingAnimation, 0);
  adapter.AnimationType = data.AnimationType.value_or(AnimationEnum::Of<SimpleAnimation>());
  adapter.DoesBlock = [](int) { return false; };
  adapter.DoesInterrupt = [all = data.DoesInterruptAll](int) { return all; };
  adapter.DoesQueue = [](int) { return true; };
  adapter.GetPriority = [](int) { return 1; };
  adapter.OnAnimationStart = adapter.OnAnimationEnd = {};
  adapter.OverrideAnimationString = data.ConvertAnimToString;
  if (!adapter.OverrideAnimationString) adapter.OverrideAnimationString = [](int) { return "default"; };

  if (data.NeedsAsset) {
    auto* content = SpineAnimationCharacterContent::Instance();
    const auto rig = content ? content->GetRigById(data.UniqueId, data.UseStaticSpineIfAvailable) : nullptr;
    // The view stays uninitialized, so a later `Initialize` can try again.
    if (!rig) return;
    if (data.StartingAnimation >= 0 && adapter.Graphic) {
      adapter.Graphic->StartingAnimation = adapter.OverrideAnimationString(data.StartingAnimation);
    }
    adapter.Initialize(rig, data.UniqueId, data.Skin, true);
  } else {
    adapter.InitializeWithoutAsset(data.UniqueId);
  }
  _isInitialized = true;
  // A negative value falls back to the idle animation: with start 1 and -1 here, animation 1
  // persists.
  const int persistant = data.PersistantAnimation < 0 ? adapter.IdleAnimation : data.PersistantAnimation;
  adapter.AddPersistantAnimation(persistant, false);
  adapter.OnStart();
}

void SimpleSpineView::Play(int animation, Action completion) {
  WhenEnabled([this, animation, completion = std::move(completion)] {
    Delay([this] { SetAlphaOne(); }, 0.1f);
    SpineAdapter->QueueAnimation(animation, completion);
  });
}

void SimpleSpineView::WhenEnabled(Action action) {
  if (IsRunning()) {
    action();
  } else {
    _onEnable.push_back(std::move(action));
  }
}

void SimpleSpineView::OnEnable() {
  // The list is emptied before the loop, so an action that adds another one doesn't disturb the
  // iteration.
  for (const Action& action : std::exchange(_onEnable, {})) action();
  // Restarts the idle animation, which ended when the view was hidden.
  if (_isInitialized) SpineAdapter->OnStart();
}

void SimpleSpineView::OnDisable() {
  // Actions still waiting are dropped, and their completions don't run.
  _onEnable.clear();
  if (_isInitialized && SpineAdapter->Animation) SpineAdapter->Animation->CleanBundles();
}
