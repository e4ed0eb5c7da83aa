/*
 * Declares the tutorial steps that explain something in a popup or point at the game's UI. Each
 * concrete type identifies itself with CLASS_ID and a display name, and does its work in Start or
 * StartPopup. Start receives a done action, which it runs at once or hands to a callback for
 * later. The pointer types share their base class's tap handling, while
 * ClaimBoosterTutorialExtension controls its popup's button itself. EnterGateTutorialExtension
 * keeps state between calls and relies on AllowsStepToRun coming before Start, and Cleanup after
 * it.
 */
#pragma once

#include "guidance/tutorials/TutorialExtension.h"

// Enough for the handle below. Code that uses the popup's members has to stay in the .cpp file,
// where the full type is included.
class ClaimBoosterTutorialPopup;

/// Explains something with an animated picture.
class AnimatedPopupTutorialExtension
    : public CopiedByValue<AnimatedPopupTutorialExtension, PopupTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "AnimatedPopupTutorialExtension";
  AnimatedPopupTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Animated GIF Popup"; }

 protected:
  ::Popup* StartPopup(Action onClick) override;
};

/// Explains something with up to three pictures.
class Static3PanelPopupTutorialExtension
    : public CopiedByValue<Static3PanelPopupTutorialExtension, PopupTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "Static3PanelPopupTutorialExtension";
  Static3PanelPopupTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Static 3-Panel Popup"; }

 protected:
  ::Popup* StartPopup(Action onClick) override;
};

/// Gives the player boosters, once.
class ClaimBoosterTutorialExtension : public CopiedByValue<ClaimBoosterTutorialExtension, TutorialExtension>,
                                      public ITutorialButtonController {
 public:
  static constexpr const char* CLASS_ID = "ClaimBoosterTutorialExtension";
  // Id used both to find the button in the level popup's wheel and to fill the claim popup.
  std::string ClaimedBooster;
  // Doesn't count the additional booster: the defaults ask for 3 free ones plus that one.
  int32_t AmountOfFreeBoosters = 3;
  /// Shows an additional booster, which the tutorial uses up.
  bool IncludeFakeBooster = true;

  ClaimBoosterTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Claim Booster Popup"; }
  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  bool RequiresForcedExitDelay() const override { return true; }
  // The step shows its own popup and cuts nothing out of the overlay.
  bool AllowsVignette() const override { return false; }
  // Clicks the popup's claim button in the player's place. Works only once per popup, because it
  // lets go of the handle.
  void ForceButtonClick() override;
  // False while there is no popup, and also while the popup is still opening or already closing.
  bool IsButtonClickable() const override;

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;

 private:
  // Set by Start, and empty again after ForceButtonClick or Cleanup.
  Handle<ClaimBoosterTutorialPopup> Popup;
};

/// Points at the play button of a gate's popup, or waits for the truck.
class EnterGateTutorialExtension
    : public CopiedByValue<EnterGateTutorialExtension, PointerInteractiveTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "EnterGateTutorialExtension";
  /// Negative: any number.
  int32_t DefeatedLevelsRequirement = -1;
  // Also decides how the step ends: with a tap on the button if true, otherwise with the animation
  // or at once.
  bool ShowsThePlayButton = true;
  // Start sets the skip button's visibility either way, so false makes it visible.
  bool HidesTheSkipButton = false;
  // Delays the end of the step only if ShowsThePlayButton is false and the truck is going to be
  // animated.
  bool WaitForAnimation = false;

  EnterGateTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Enter Gate Popup Interaction"; }
  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  // More than a check: it also hooks up the end of the gate's animation and sets
  // _isWaitingOnAnimation, so Start depends on it having run.
  bool AllowsStepToRun(const TutorialTriggerExecutionData& request) override;
  // Without the play button, Start shows no pointer, so there is nothing to click.
  bool IsButtonClickable() const override {
    return ShowsThePlayButton && PointerInteractiveTutorialExtension::IsButtonClickable();
  }

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;

 private:
  // Called through the gate when its animation ends, possibly before Start has stored an action.
  void WaitOnAnimationAction();

  // True from AllowsStepToRun until the animation ends or Cleanup runs.
  bool _isWaitingOnAnimation = false;
  // Holds Start's done action while the step waits for the animation, and is empty otherwise.
  Action _doneAction;
};

/// Points at a button of the map's drawer.
class NavigatorSelectorTutorialExtension
    : public CopiedByValue<NavigatorSelectorTutorialExtension, PointerInteractiveTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "NavigatorSelectorTutorialExtension";
  // If the drawer has no button for this option, the step finishes without showing a pointer.
  std::string NavigationOptionToSelect;
  // Changes only the pointer's state: pointing across to the right if true, plain pointing if
  // false.
  bool IsOpening = true;
  float NavigatorButtonShowCasePadding = 1;

  NavigatorSelectorTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Navigator Selector"; }
  void Describe(Fields& fields) override;

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Points at a shop on the map.
class ShopNodeButtonTutorialExtension
    : public CopiedByValue<ShopNodeButtonTutorialExtension, PointerInteractiveTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "ShopNodeButtonTutorialExtension";
  // Passed to both the cutout and the pointer, so that the two fit the same enlarged area.
  float NodeButtonSizeModifier = 1.2f;
  /// Doesn't wait for a tap.
  bool HighlightOnly = false;

  ShopNodeButtonTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Shop Button Highlight & Pointer"; }
  void Describe(Fields& fields) override;

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Points at the button provided by a popup.
class PopupWithButtonTutorialExtension
    : public CopiedByValue<PopupWithButtonTutorialExtension, PointerInteractiveTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "PopupWithButtonTutorialExtension";
  // Controls the cutout in Start as well as the result of AllowsVignette, so the two can't
  // disagree.
  bool AllowsVignetteWithCutoutAroundButton = false;

  PopupWithButtonTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Popup With a Button Interaction"; }
  void Describe(Fields& fields) override;
  bool AllowsVignette() const override { return AllowsVignetteWithCutoutAroundButton; }

 protected:
  using CopiedByValue::CopiedByValue;
  // The derived class for rewards also calls this, after its own search has succeeded.
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Points at a popup's button like its base class, but only if the popup shows a certain reward. Also
/// highlights the reward if AllowsVignetteWithCutoutAroundButton is set.
class MysteryBoxRewardHighlightTutorialExtension
    : public CopiedByValue<MysteryBoxRewardHighlightTutorialExtension, PopupWithButtonTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "MysteryBoxRewardHighlightTutorialExtension";
  /// Id of the reward, or its prefix.
  std::string RewardID = "diamond_fragment";

  MysteryBoxRewardHighlightTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Mystery Box Reward Highlight & Popup Interaction"; }
  void Describe(Fields& fields) override;

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Points at an unopened box.
class MysteryBoxPopupTutorialExtension
    : public CopiedByValue<MysteryBoxPopupTutorialExtension, PointerInteractiveTutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "MysteryBoxPopupTutorialExtension";
  MysteryBoxPopupTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override { return "Mystery Box Popup Interaction"; }
  // Start makes no cutout that would keep the box bright under a vignette.
  bool AllowsVignette() const override { return false; }

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};

/// Highlights the diamond in the drawer's inventory.
class DiamondFragmentInventoryHighlightTutorialExtension
    : public CopiedByValue<DiamondFragmentInventoryHighlightTutorialExtension, TutorialExtension> {
 public:
  static constexpr const char* CLASS_ID = "DiamondFragmentInventoryHighlightTutorialExtension";
  // Below 1, so the cutout is slightly smaller than the diamond area. Unlike
  // NavigatorButtonShowCasePadding, this value isn't raised to 1.
  float HighlightSizeModifier = 0.95f;

  DiamondFragmentInventoryHighlightTutorialExtension() : CopiedByValue(CLASS_ID) {}
  std::string GetDisplayName() const override {
    return "Diamond Fragment Inventory Highlight Tutorial Extension";
  }
  void Describe(Fields& fields) override;

 protected:
  void Start(TutorialTriggerExecutionData& request, Action done) override;
};
