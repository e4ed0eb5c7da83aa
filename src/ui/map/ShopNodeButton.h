#pragma once

#include "engine/widgets/Label.h"
#include "presentation/views/ToolTip.h"
#include "ui/map/BaseNodeButton.h"

class ShopNodeProfile;

/// A shop beside the road. Locked until the player has enough stars in its world.
class ShopNodeButton : public BaseNodeButton {
 public:
  static constexpr const char* ClassName = "ShopNodeButton";

  float UnlockingAnimationDuration = 1.7f, CompletionAnimationDuration = 1.7f, DelayAfterAnimations = 0;
  // Position of the star icon, depending on the number of digits of the collected and required stars.
  float StarXPositionWithOneOutOfOneDigits = 9, StarXPositionWithOneOutOfTwoDigits = -9,
        StarXPositionWithTwoOutOfTwoDigits = -27;
  Handle<::ToolTip> ToolTip;
  Handle<EngineObject> StarTextAndImageContainer, StarNextToFractionImage;
  Handle<Animator> StarNextToFractionAnimator;
  Handle<Label> StarsFractionText;
  std::shared_ptr<ShopNodeProfile> ShopProfile;

  void Describe(Fields& fields) override;
  bool NodeIsLocked() override;
  bool NodeIsInteractable() override { return true; }
  void OnClick() override;

  bool DidComplete();
  int GetStarsCompletedSoFar() const;
  void UpdateStarsFraction() { UpdateStarsText(GetStarsCompletedSoFar(), false); }
  void UpdateStarsText(int starsSoFar, bool forceImageLocationChange);
  /// Counts up in steps of one.
  void AnimateStarIncreaseAmount(int starsJustEarned, float timing, Action onCompletion);
  /// Animates the unlocking or the completion.
  void AnimateStateChanges(Action onCompletion);
  /// Mirrors the shop for places on the left side of the map. Text isn't mirrored.
  void Flip();

 protected:
  void LoadSettings() override;
  void PrepareAndSetStateAlterations() override;
  std::string GetPressAnimation() override;
  std::string GetActivateState() const override { return "Activate"; }
  void HaveEnoughtLivesAction() override;
  void OnEnable() override;

 private:
  void UpdateStarImageLocationAlongWithStarFraction(int starsSoFar, int starsNeededToUnlock,
                                                    bool forceImageLocationChange);

  /// Stays false once the shop has been unlocked.
  bool _isLocked = true;
  int _displayStarsSoFar = 0;
  bool _isStarsSoFarOneDigit = false, _isStarsNeededOneDigit = false;
  std::string _latestAnimation;
};
