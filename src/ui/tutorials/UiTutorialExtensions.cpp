/*
 * Implements tutorial steps that act on the game's popups, drawer and map. A pointer step finds
 * its target through Find, may cut it out of the overlay's vignette with Brighten, and then shows
 * a pointer whose callback clicks the button and calls done. If the target is missing, the step
 * calls done at once instead of waiting for a tap that can't come. Other steps open a popup of
 * their own, and EnterGateTutorialExtension can wait for an animation. The callbacks hold handles
 * and check them again, because the object may be gone by then.
 */
#include "ui/tutorials/UiTutorialExtensions.h"

#include "framework/core/SafeInvoke.h"
#include "guidance/tutorials/TutorialOverlayController.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "presentation/popups/MissionPopups.h"
#include "ui/drawer/DrawerView.h"
#include "ui/drawer/InventoryWindow.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/popups/gates/EnterGatePopup.h"
#include "ui/popups/general/ClaimBoosterTutorialPopup.h"
#include "ui/popups/general/Static3PanelTutorialPopup.h"
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"
#include "ui/popups/road/BoosterAddPopupButton.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

namespace {

/// Returns the request's popup or, if that isn't a T, the caller's UI object. Null if neither is a T.
template <class T>
T* Find(const TutorialTriggerExecutionData& request) {
  // The cast also reaches interfaces such as IPopupButtonTutorial, which a popup class implements
  // besides its base class. A null pointer stays null.
  if (auto* popup = dynamic_cast<T*>(request.OptionalSwizzledPopup.Get())) return popup;
  return dynamic_cast<T*>(request.OptionalUIAttachment.Get());
}

void Brighten(const ITutorialViewManager& view, const RectTransform& area, float sizeFactor = 1) {
  const TutorialOverlayController* overlay = view.GetOverlayController();
  // Without an overlay or cutout plane nothing is brightened, but the caller still goes on with
  // its pointer.
  if (overlay && overlay->CutoutPlane) overlay->CutoutPlane->PrepareVignetteCutout(area, sizeFactor);
}

/// Clicks a button, even if the tutorial has disabled it for the player, and disables it afterwards.
void Press(const Handle<Button>& button) {
  if (!button) return;
  button->IsInteractable = true;
  button->Invoke();
  // Invoke can run code that removes the button, so the handle is checked again.
  if (button) button->IsInteractable = false;
}

}  // namespace

Popup* AnimatedPopupTutorialExtension::StartPopup(Action onClick) {
  return MissionPopups::OpenAnimatedPanelTutorialPopup(Identifier, std::move(onClick));
}

Popup* Static3PanelPopupTutorialExtension::StartPopup(Action onClick) {
  return MissionPopups::OpenStatic3PanelTutorialPopup(Identifier, std::move(onClick));
}

void ClaimBoosterTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("ClaimedBooster", ClaimedBooster);
  fields("AmountOfFreeBoosters", AmountOfFreeBoosters);
  fields("IncludeFakeBooster", IncludeFakeBooster);
}

void ClaimBoosterTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  // Comes before the test below, so the booster's button is prepared even if the player has
  // already seen this tutorial.
  if (const auto* level = Find<EnterLevelPopup>(request)) {
    BoosterAddPopupButton* button = level->BoosterWheel->GetBoosterButton(ClaimedBooster);
    if (button) button->PrepareForPreGameTutorial();
  }
  const std::string idea = ViewManager->GetActiveConcept();
  if (TutorialViewManager::HasSeenLimitedToOneTimeTutorial(idea)) return SafeInvoke(done);
  // The concept is marked as seen only in the popup's callback, so an attempt that ends earlier
  // can show the popup again. The callback has its own copy of idea, because the active concept
  // may have changed by then.
  Popup = MissionPopups::OpenClaimBoostersTutorialPopup(
      ClaimedBooster, AmountOfFreeBoosters, IncludeFakeBooster, [idea, done] {
        TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete(idea);
        SafeInvoke(done);
      });
  // No popup means no callback, so done has to be called here. The concept stays unmarked.
  if (!Popup) return SafeInvoke(done);
  Popup->Tutorial = idea;
}

void ClaimBoosterTutorialExtension::Cleanup(bool isAnimated) {
  TutorialExtension::Cleanup(isAnimated);
  // Only gives up the handle; this line doesn't close the popup.
  Popup = nullptr;
}

void ClaimBoosterTutorialExtension::ForceButtonClick() {
  // Emptied before the click, so that a second call finds no popup and does nothing.
  const Handle popup = std::exchange(Popup, nullptr);
  if (popup && popup->ClaimButton) popup->ClaimButton->Invoke();
}

bool ClaimBoosterTutorialExtension::IsButtonClickable() const {
  return Popup && !Popup->IsOpening && !Popup->IsClosing;
}

void EnterGateTutorialExtension::Describe(Fields& fields) {
  PointerInteractiveTutorialExtension::Describe(fields);
  fields("DefeatedLevelsRequirement", DefeatedLevelsRequirement);
  fields("ShowsThePlayButton", ShowsThePlayButton);
  fields("HidesTheSkipButton", HidesTheSkipButton);
  fields("WaitForAnimation", WaitForAnimation);
}

bool EnterGateTutorialExtension::AllowsStepToRun(const TutorialTriggerExecutionData& request) {
  auto* gate = Find<EnterGatePopup>(request);
  // Without a gate there is nothing to check. Start then finishes the step at once.
  if (!gate) return true;
  // Needs an exact match: with 2, a gate with 2 defeated levels passes and one with 3 doesn't. 0
  // is a real requirement, while -1 skips the test.
  if (DefeatedLevelsRequirement >= 0 && DefeatedLevelsRequirement != gate->GetDefeatedLevels()) return false;
  if (WaitForAnimation && EnterGatePopup::WillAnimateTruck()) {
    // Hooked up before Start, so that an animation ending in between is noticed. The captured self
    // keeps this extension alive for as long as the gate holds the callback.
    gate->OnAnimationEndAction = [this, self = shared_from_this()] { WaitOnAnimationAction(); };
    _isWaitingOnAnimation = true;
  }
  return true;
}

void EnterGateTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const Handle gate = Find<EnterGatePopup>(request);
  if (!gate) return SafeInvoke(done);
  gate->SkipButton->Object().SetActive(!HidesTheSkipButton);
  gate->EnterLevelButtonContainer->SetActive(ShowsThePlayButton);
  // The play button takes precedence over WaitForAnimation: if it is shown, the step ends with the
  // tap.
  if (ShowsThePlayButton) {
    const RectTransform& area = *gate->EnterLevelButton->GetRect();
    Brighten(*ViewManager, area);
    ShowPointer(area, [gate, done] {
      if (gate) Press(gate->EnterLevelButton);
      SafeInvoke(done);
    });
  } else if (WaitForAnimation && _isWaitingOnAnimation) {
    // Kept for WaitOnAnimationAction, which calls it later. If the animation ended before Start,
    // the flag is already false and the branch below finishes at once.
    _doneAction = std::move(done);
  } else {
    SafeInvoke(done);
  }
}

void EnterGateTutorialExtension::WaitOnAnimationAction() {
  _isWaitingOnAnimation = false;
  // Empties _doneAction before running it, so the action runs once at most, even if it leads back
  // here.
  SafeInvoke(std::exchange(_doneAction, nullptr));
}

void EnterGateTutorialExtension::Cleanup(bool isAnimated) {
  PointerInteractiveTutorialExtension::Cleanup(isAnimated);
  _isWaitingOnAnimation = false;
  // Dropped, so that an animation ending after the step can't complete it.
  _doneAction = nullptr;
}

void NavigatorSelectorTutorialExtension::Describe(Fields& fields) {
  PointerInteractiveTutorialExtension::Describe(fields);
  fields("NavigationOptionToSelect", NavigationOptionToSelect);
  fields("IsOpening", IsOpening);
  fields("NavigatorButtonShowCasePadding", NavigatorButtonShowCasePadding);
}

void NavigatorSelectorTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const auto* drawer = Find<DrawerView>(request);
  const Handle button = drawer ? drawer->Nav->GetButtonForOption(NavigationOptionToSelect) : nullptr;
  if (!button) return SafeInvoke(done);
  const RectTransform& area = *button->GetRect();
  // Keeps the cutout from being smaller than the button: a padding of 0.8 becomes 1, while 1.3
  // stays 1.3.
  Brighten(*ViewManager, area, std::max(NavigatorButtonShowCasePadding, 1.0f));
  using State = AnimatedTutorialPointer::State;
  PointerState = IsOpening ? State::PointingAcrossToRight : State::Pointing;
  ShowPointer(area, [button, done] {
    if (button) {
      // Unlike Press, this leaves the button enabled after the click.
      button->Btn->IsInteractable = true;
      button->Btn->Invoke();
    }
    SafeInvoke(done);
  });
}

void ShopNodeButtonTutorialExtension::Describe(Fields& fields) {
  PointerInteractiveTutorialExtension::Describe(fields);
  fields("NodeButtonSizeModifier", NodeButtonSizeModifier);
  fields("HighlightOnly", HighlightOnly);
}

void ShopNodeButtonTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const Handle shop = Find<ShopNodeButton>(request);
  if (!shop) return SafeInvoke(done);
  const RectTransform& area = *shop->GetRect();
  Brighten(*ViewManager, area, NodeButtonSizeModifier);
  const auto press = [shop, done] {
    // Here done runs before the click, so the step has been reported as finished when the shop
    // reacts. The handle is checked afterwards, because done may lead to the shop's removal.
    SafeInvoke(done);
    if (shop) shop->Button->Invoke();
  };
  ShowPointer(area, press, NodeButtonSizeModifier);
  if (HighlightOnly) SafeInvoke(done);
}

void PopupWithButtonTutorialExtension::Describe(Fields& fields) {
  PointerInteractiveTutorialExtension::Describe(fields);
  fields("AllowsVignetteWithCutoutAroundButton", AllowsVignetteWithCutoutAroundButton);
}

void PopupWithButtonTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const auto* popup = Find<IPopupButtonTutorial>(request);
  const Handle button = popup ? popup->GetButtonForTutorial() : nullptr;
  if (!button) return SafeInvoke(done);
  const RectTransform& area = *button->GetRect();
  if (AllowsVignetteWithCutoutAroundButton) Brighten(*ViewManager, area);
  // The popup may have kept the button hidden until now, and the pointer needs something visible
  // to point at.
  button->Object().SetActive(true);
  ShowPointer(area, [button, done] {
    Press(button);
    SafeInvoke(done);
  });
}

void MysteryBoxRewardHighlightTutorialExtension::Describe(Fields& fields) {
  PopupWithButtonTutorialExtension::Describe(fields);
  fields("RewardID", RewardID);
}

void MysteryBoxRewardHighlightTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const auto* popup = Find<IMysteryBoxRewardTutorialHighlight>(request);
  // Passing true looks for a prefix, so diamond_fragment would also find an id such as
  // diamond_fragment_large. If the popup doesn't show the reward, the pointer is skipped too.
  const RewardableItemView* reward = popup ? popup->GetRewardView(RewardID, true) : nullptr;
  if (!reward) return SafeInvoke(done);
  if (AllowsVignetteWithCutoutAroundButton) Brighten(*ViewManager, *reward->GetRect());
  // The base class searches the same request for the button, and finishes at once if there is
  // none.
  PopupWithButtonTutorialExtension::Start(request, std::move(done));
}

void MysteryBoxPopupTutorialExtension::Start(TutorialTriggerExecutionData& request, Action done) {
  const auto* popup = Find<MysteryBoxOpenPopup>(request);
  if (!popup) return SafeInvoke(done);
  const Handle button = popup->Box->TouchMysteryBoxBtn;
  const RectTransform& area = *button->GetRect();
  ShowPointer(area, [button, done] {
    Press(button);
    SafeInvoke(done);
  });
}

void DiamondFragmentInventoryHighlightTutorialExtension::Describe(Fields& fields) {
  TutorialExtension::Describe(fields);
  fields("HighlightSizeModifier", HighlightSizeModifier);
}

void DiamondFragmentInventoryHighlightTutorialExtension::Start(TutorialTriggerExecutionData& request,
                                                               Action done) {
  const auto* drawer = Find<DrawerView>(request);
  EngineObject* content = drawer ? drawer->Window->GetContentObject() : nullptr;
  // Any link of this chain may be missing, for example if the drawer's window has no inventory in
  // it. The highlight is then skipped.
  const auto* inventory = content ? content->GetComponentInChildren<InventoryWindow>() : nullptr;
  if (inventory && inventory->DiamondAreaContainer)
    Brighten(*ViewManager, inventory->DiamondAreaContainer->MakeRect(), HighlightSizeModifier);
  // Runs in every case and doesn't wait for the player, since this step has nothing to tap.
  SafeInvoke(done);
}
