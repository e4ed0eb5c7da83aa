/*
 * Runs the common part of a map node's button: it stores the profiles, filters taps and plays the
 * unlock animation, while subclasses supply the state, the animation names and the final action. A
 * tap must pass the interactable check, plays the press animation, and reaches the subclass's
 * action only if the player has a life. Otherwise a popup offers lives.
 */
#include "ui/map/BaseNodeButton.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/LivesPopups.h"

void BaseNodeButton::Describe(Fields& fields) {
  fields("DelayBeforeNodeActivate", DelayBeforeNodeActivate);
  fields("DelayAfterNodeActivate", DelayAfterNodeActivate);
  fields("Animate", Animate, FieldRule::Required);
  fields("Button", Button, FieldRule::Required);
}

void BaseNodeButton::LoadWithProfiles(std::shared_ptr<::MiniLevelProfile> level,
                                      std::shared_ptr<KQWorldProfile> world,
                                      std::shared_ptr<::NodeProfile> node, UniverseProgressModule& progress) {
  // The profiles and the index are stored before the virtual calls below, so that overrides can
  // already read them.
  MiniLevelProfile = std::move(level);
  WorldProfile = std::move(world);
  NodeProfile = std::move(node);
  ProgressModule = &progress;
  Index = NodeLocation(NodeProfile.get());
  LoadSettings();
  PrepareAndSetStateAlterations();
  Button->IsInteractable = NodeIsInteractable();
}

void BaseNodeButton::OnFirstFrame() {
  Button->Clicked.ListenForever([this] { OnClick(); });
}

std::shared_ptr<SagaMapProgressProfile> BaseNodeButton::Progress() const {
  return ProgressModule ? ProgressModule->GetActiveSagaMapProgressProfile() : nullptr;
}

void BaseNodeButton::OnClick() {
  // Needed besides the button's own flag, because the lives popup calls this method directly.
  if (!NodeIsInteractable()) return;
  Animate->Play(GetPressAnimation());
  CheckForOutOfLives();
}

void BaseNodeButton::CheckForOutOfLives() {
  if (Services::Need<PlayerManager>().LivesModule.HasLives(1)) return HaveEnoughtLivesAction();
  // The node may be destroyed while the popup is open, so the callback checks its handle. It then
  // repeats the whole tap, including the check for lives.
  LivesPopups::OpenBuyMoreLivesPopup(SpendCoinEntryPointOptions::Map, [self = Handle(this)] {
    if (self) self->OnClick();
  });
}

void BaseNodeButton::AnimateActivatedNode(Action onCompletion) {
  StartRoutine(Activate(std::move(onCompletion)));
}

Routine BaseNodeButton::Activate(Action onCompletion) {
  co_await Seconds(DelayBeforeNodeActivate);
  BaseAudioManager::PlayAudio(AudioConstants::SFX_MAP_NODE_UNLOCK);
  Animate->Play(GetActivateState());
  co_await Seconds(DelayAfterNodeActivate);
  if (onCompletion) onCompletion();
}

Routine BaseNodeButton::DoInTurn(int count, float step, std::function<void(int)> action, float delayAtEnd,
                                 Action onCompletion) {
  for (int i = 0; i < count; ++i) {
    // Waits only between calls. With count 3, step 0.2 and delayAtEnd 0.5, the calls come at 0,
    // 0.2 and 0.4 seconds and the completion at 0.9.
    if (i > 0) co_await Seconds(step);
    action(i);
  }
  co_await Seconds(delayAtEnd);
  if (onCompletion) onCompletion();
}
