#pragma once

#include <functional>
#include <string>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"

class BoosterInventoryModule;
class TimedRewardInventoryModule;
class ToolTip;

/// A booster offered before a level: locked, free for a limited time, selected, in stock, or for sale.
class BoosterAddPopupButton : public Component {
 public:
  static constexpr const char* ClassName = "BoosterAddPopupButton";

  Handle<Button> Btn;
  Handle<UiImage> BuyIcon;
  Handle<EngineObject> AmountAvailableArea;
  Handle<Label> AmountAvailableLbl;
  Handle<UiImage> Background;
  std::shared_ptr<Sprite> SelectedBackgroundIcon, UnselectedBackgroundIcon, LockedBackgroundIcon;
  Handle<UiImage> GeneralIcon;
  Handle<EngineObject> LockContainer;
  Handle<ToolTip> LockedToolTip;
  /// Optional: the level that unlocks the booster.
  Handle<Label> LockedLbl;
  Handle<EngineObject> InfiniteUseContainer;
  Handle<Label> InfiniteUseTimerLabel;
  Handle<UiImage> InfinityIcon;
  Handle<EngineObject> PreSelectedVfxObject;

  bool IsInfiniteUse = false;
  bool IsSelected = false;
  /// Displayed stock, including a booster lent by a tutorial.
  int Inventory = 0;
  BoosterDisplayConfiguration Config;
  std::function<void()> OnClick;

  void Describe(Fields& fields) override;
  /// Both modules must outlive the button.
  void Initialize(BoosterDisplayConfiguration data, BoosterInventoryModule& boosters,
                  std::function<void()> onClick, TimedRewardInventoryModule& timedRewards);
  void Refresh(bool shouldSelect, int inventory);
  /// Called after a purchase.
  void PreSelectAndRefreshInventory(int inventoryAmount);
  void AttemptClick();
  bool IsLocked() const { return Config.IsLocked; }
  void PrepareForPreGameTutorial() { _tutorialIsActive = true; }
  void CleanUpFromTutorials() { _tutorialIsActive = false; }

 protected:
  /// Updates the remaining free time.
  void OnFrame() override;

 private:
  void Refresh(bool isInfiniteUseMode);

  BoosterInventoryModule* _boosters = nullptr;
  TimedRewardInventoryModule* _timedRewards = nullptr;
  Subscription _clicks;
  bool _tutorialIsActive = false;
};
