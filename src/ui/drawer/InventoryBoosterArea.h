#pragma once

#include <functional>
#include <string>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

class ToolTip;

/// A booster in the inventory: locked, free for a limited time, or with its stock.
class InventoryBoosterArea : public Component {
 public:
  static constexpr const char* ClassName = "InventoryBoosterArea";
  Handle<Button> AddButton;
  Handle<UiImage> Background;
  std::shared_ptr<Sprite> UnselectedBackgroundIcon, LockedBackgroundIcon;
  Handle<UiImage> GeneralIcon, InfinityIcon;
  Handle<EngineObject> LockedContainer;
  Handle<ToolTip> LockedToolTip;
  Handle<EngineObject> InfiniteUseContainer;
  Handle<Label> InfiniteUseTimerLabel;
  /// The stock, and an icon for buying more.
  Handle<EngineObject> NormalUseContainer, BuyIcon;
  Handle<Label> AmountLabel;

  std::string BoosterIdentifier;
  /// Opens the purchase popup.
  std::function<void()> OnClick;

  void Describe(Fields& fields) override;
  void Populate(const std::string& boosterId, std::shared_ptr<Sprite> icon, std::function<void()> onClick);
  void Refresh();

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void AttemptClick();
  void Redraw(bool isInfiniteUse);

  bool _isInfiniteUseMode = false;
  bool _isLocked = false;
};
