/*
 * Shows a shop as locked, open or complete, counts its stars and reacts to presses. LoadSettings
 * supplies ShopProfile, which the lock and completion checks need; without it the shop stays
 * locked and incomplete. After a level, the star text and the animator first show the state before
 * it, and AnimateStarIncreaseAmount and AnimateStateChanges then play the change. Both take these
 * results from ClientSessionData, so it must still hold them while the button is set up. The last
 * state chosen is kept in _latestAnimation, so that OnEnable can restore it.
 */
#include "ui/map/ShopNodeButton.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "guidance/tutorials/TutorialConceptOptions.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "presentation/audio/AudioConstants.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/MapPopups.h"

namespace {

constexpr const char *Locked = "Locked", *Unlocking = "Activate", *Complete = "Complete";
// Shown while the shop is open but not complete, and once it is complete.
constexpr const char *ShopKeeper = "QX", *MainCharacter = "Pell";

// Negates the current X scale, so its size is kept and a second call undoes the first: 1.2 becomes
// -1.2, then 1.2 again.
void MirrorAcross(Transform& transform) {
  const Vec3 scale = transform.LocalScale();
  transform.SetLocalScale({-scale.X, scale.Y, scale.Z});
}

}  // namespace

void ShopNodeButton::Describe(Fields& fields) {
  BaseNodeButton::Describe(fields);
  fields("UnlockingAnimationDuration", UnlockingAnimationDuration);
  fields("CompletionAnimationDuration", CompletionAnimationDuration);
  fields("DelayAfterAnimations", DelayAfterAnimations);
  fields("StarXPositionWithOneOutOfOneDigits", StarXPositionWithOneOutOfOneDigits);
  fields("StarXPositionWithOneOutOfTwoDigits", StarXPositionWithOneOutOfTwoDigits);
  fields("StarXPositionWithTwoOutOfTwoDigits", StarXPositionWithTwoOutOfTwoDigits);
  fields("ToolTip", ToolTip);
  fields("StarTextAndImageContainer", StarTextAndImageContainer);
  fields("StarNextToFractionImage", StarNextToFractionImage);
  fields("StarNextToFractionAnimator", StarNextToFractionAnimator);
  fields("StarsFractionText", StarsFractionText);
}

// Asks the progress only while the shop still counts as locked. Once unlocked, the cached answer
// stays; without progress or profile, the previous answer is returned.
bool ShopNodeButton::NodeIsLocked() {
  const auto progress = Progress();
  if (_isLocked && progress && ShopProfile) _isLocked = !progress->IsShopUnlocked(*ShopProfile);
  return _isLocked;
}

bool ShopNodeButton::DidComplete() {
  if (!ShopProfile) return false;
  // A shop in the first world is complete as soon as it is unlocked.
  if (ShopProfile->WorldNumber < 2) return !NodeIsLocked();
  // Without progress the shop counts as not complete.
  return Progress() && Progress()->IsShopCompleted(*ShopProfile);
}

int ShopNodeButton::GetStarsCompletedSoFar() const {
  return Progress() ? Progress()->GetCompletedStarsFractionInfo(WorldProfile).CompletedSoFar : 0;
}

void ShopNodeButton::LoadSettings() {
  ShopProfile = std::dynamic_pointer_cast<ShopNodeProfile>(NodeProfile);
  // A complete shop needs no star count, so its text is left as it is.
  if (DidComplete()) return;
  // Shows the number of stars before the last level was played. The animation counts up from there.
  UpdateStarsText(std::max(0, GetStarsCompletedSoFar() -
                                  Services::Need<ClientSessionData>().MapAnimationData.StarsJustEarned),
                  true);
}

void ShopNodeButton::UpdateStarsText(int starsSoFar, bool forceImageLocationChange) {
  if (!ShopProfile) return;
  // Stars beyond the requirement aren't shown: 12 collected with 10 needed gives 10/10.
  _displayStarsSoFar = std::min(starsSoFar, ShopProfile->NumberOfStarsNeededToUnlock);
  UpdateStarImageLocationAlongWithStarFraction(_displayStarsSoFar, ShopProfile->NumberOfStarsNeededToUnlock,
                                               forceImageLocationChange);
}

void ShopNodeButton::UpdateStarImageLocationAlongWithStarFraction(int starsSoFar, int starsNeededToUnlock,
                                                                  bool forceImageLocationChange) {
  if (StarsFractionText) StarsFractionText->Text = fmt::format("{}/{}", starsSoFar, starsNeededToUnlock);
  const bool isSoFarShort = starsSoFar <= 9, isNeededShort = starsNeededToUnlock <= 9;
  // The icon can stay only if both numbers had one digit before and still have. With a two-digit
  // requirement the position is set again on each call, so going from 9/15 to 10/15 moves the
  // icon.
  const bool isAsBefore = _isStarsSoFarOneDigit && _isStarsNeededOneDigit && isSoFarShort && isNeededShort;
  if (isAsBefore && !forceImageLocationChange) return;
  _isStarsSoFarOneDigit = isSoFarShort;
  _isStarsNeededOneDigit = isNeededShort;
  RectTransform* star = StarNextToFractionImage ? StarNextToFractionImage->GetRect() : nullptr;
  if (!star) return;
  // The collected number never exceeds the required one here, so a one-digit requirement implies a
  // one-digit count and three positions are enough.
  const float x = isNeededShort  ? StarXPositionWithOneOutOfOneDigits
                  : isSoFarShort ? StarXPositionWithOneOutOfTwoDigits
                                 : StarXPositionWithTwoOutOfTwoDigits;
  star->SetAnchoredPosition({x, star->AnchoredPosition().Y});
}

void ShopNodeButton::AnimateStarIncreaseAmount(int starsJustEarned, float timing, Action onCompletion) {
  const int needed = ShopProfile ? ShopProfile->NumberOfStarsNeededToUnlock : 0;
  // Stops at the requirement: with 7 shown, 10 needed and 5 earned, min(5, 3) gives three steps,
  // showing 8, 9 and 10. If nothing is left to count, the callback runs at once, so a waiting
  // sequence goes on.
  const int steps = DidComplete() ? 0 : std::min(starsJustEarned, needed - _displayStarsSoFar);
  if (steps < 1) {
    if (onCompletion) onCompletion();
    return;
  }
  // The starting count is captured by value because the steps change _displayStarsSoFar. Step i =
  // 0 shows from + 1.
  const auto count = [this, needed, from = _displayStarsSoFar](int i) {
    _displayStarsSoFar = from + i + 1;
    UpdateStarImageLocationAlongWithStarFraction(_displayStarsSoFar, needed, false);
    if (StarNextToFractionAnimator) StarNextToFractionAnimator->Play("ANIM_Meta2Node_StarPulse");
  };
  StartRoutine(DoInTurn(steps, timing, count, 0, std::move(onCompletion)));
}

void ShopNodeButton::PrepareAndSetStateAlterations() {
  const MapAnimationData& info = Services::Need<ClientSessionData>().MapAnimationData;
  // A shop whose change is still to be animated begins in the earlier state: locked before
  // unlocking, ShopKeeper before completion. Otherwise the result would be visible before its
  // animation.
  const bool isAnimatedLater = (info.UnlockedShop && *info.UnlockedShop == Index) ||
                               (info.CompletedShop && *info.CompletedShop == Index);
  _latestAnimation = Locked;
  if (!NodeIsLocked()) {
    if (DidComplete()) {
      _latestAnimation = isAnimatedLater ? ShopKeeper : MainCharacter;
    } else if (!isAnimatedLater) {
      _latestAnimation = ShopKeeper;
    }
  }
  Animate->Play(_latestAnimation);
}

void ShopNodeButton::OnEnable() {
  // An animation that was interrupted by hiding the button counts as completed.
  if (_latestAnimation == Unlocking) _latestAnimation = ShopKeeper;
  if (_latestAnimation == Complete) _latestAnimation = MainCharacter;
  // Empty until a state has been chosen for the first time; the animator is then left alone.
  if (!_latestAnimation.empty()) Animate->Play(_latestAnimation);
}

// Chooses the animation from the current progress. Completion is tested first, because a complete
// shop is also unlocked. A shop that is still locked plays its locked state with no wait, and the
// callback is still passed on.
void ShopNodeButton::AnimateStateChanges(Action onCompletion) {
  float wait = 0;
  _latestAnimation = Locked;
  if (DidComplete()) {
    _latestAnimation = Complete;
    BaseAudioManager::PlayAudio(AudioConstants::SFX_ICECREAMSHOP_PELL);
    wait = CompletionAnimationDuration;
  } else if (!NodeIsLocked()) {
    _latestAnimation = Unlocking;
    BaseAudioManager::PlayAudio(AudioConstants::SFX_ICECREAMSHOP_LOCKOPEN);
    wait = DelayAfterAnimations + UnlockingAnimationDuration;
  }
  Animate->Play(_latestAnimation);
  // There are no steps to run here; the routine only provides the wait before the callback.
  StartRoutine(DoInTurn(0, 0, nullptr, wait, std::move(onCompletion)));
}

std::string ShopNodeButton::GetPressAnimation() {
  if (NodeIsLocked()) return "LockedPress";
  return DidComplete() ? "PressPell" : "PressQX";
}

// Only an open, incomplete shop leads on to the check for lives. Locked and complete shops answer
// with a tooltip, which is why NodeIsInteractable returns true even for locked ones.
void ShopNodeButton::OnClick() {
  Animate->Play(GetPressAnimation());
  if (!NodeIsLocked() && !DidComplete()) return CheckForOutOfLives();
  const char* text = NodeIsLocked() ? "SHOP_TOOLTIP_LOCKED" : "SHOP_TOOLTIP_WON";
  if (ToolTip) ToolTip->DisplayTriggered(LocalizationManager::Instance->Localize(text));
}

void ShopNodeButton::HaveEnoughtLivesAction() {
  // Refers to active unlimited boosters, not to the lock of this shop, which has been checked in
  // OnClick.
  const bool isLocked =
      Services::Need<PlayerManager>().TimedRewardInventoryModule.AreAnyUnlimitedBoostersActive();
  PopupController* layer = KQPopupAccessor::Instance();
  Popup* popup = MapPopups::GetEnterShopPopup(isLocked, ShopProfile, WorldProfile);
  if (!popup || !layer) return;
  // If the tutorial is triggered, it receives the popup and nothing more is done here. With
  // unlimited boosters active it isn't attempted and the popup is shown directly.
  if (!isLocked &&
      TutorialViewManager::AttemptToTriggerTutorial(
          {TutorialTriggerPoints::TapNode, TutorialConceptOptions::ShopEnterFirstLevelTutorial, popup})) {
    return;
  }
  layer->ShowPopup(popup, true);
}

// The text container and the tooltip are mirrored a second time, which cancels the mirroring of
// the shop around them: -1 times -1 is 1. Calling this twice restores the original side.
void ShopNodeButton::Flip() {
  MirrorAcross(GetTransform());
  if (StarTextAndImageContainer) MirrorAcross(StarTextAndImageContainer->GetTransform());
  if (ToolTip) MirrorAcross(ToolTip->GetTransform());
}
