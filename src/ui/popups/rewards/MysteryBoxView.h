#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "ui/rewards/RewardableItemGroupView.h"

struct MysteryBoxRewardResult;

/// A box that waits to be tapped, opens, and shows what is in it. Part of a popup, which connects the
/// buttons. What is in the box is the player's when it is claimed, or when the view ends before that.
class MysteryBoxView : public Component {
 public:
  static constexpr const char* ClassName = "MysteryBoxView";
  using Action = std::function<void()>;
  using Box = std::shared_ptr<const MysteryBoxRewardResult>;

  // In seconds after the tap.
  float TimeUntilRewardsDisplayed = 0.25f, TimeUntilBoxHidden = 1, TimeUntilCloseButtonAppears = 1;
  Handle<Button> TouchMysteryBoxBtn;
  /// Appears once the box is open.
  Handle<Button> CloseBtn;
  /// By the look of the box; each has an animator.
  SerializedEngineObjectDictionary MysteryBoxes;
  Handle<RewardableItemGroupView> Rewards;

  void Describe(Fields& fields) override;
  /// Null: there is no box to open.
  void Populate(Box box);
  /// Once; later calls change nothing and return false.
  bool Open();
  /// Once; the action runs in any case.
  void Claim(Action onClaimed = nullptr);

 protected:
  /// Also when the popup comes back from behind another one.
  void OnEnable() override;
  void OnDestroy() override { Claim(); }

 private:
  void Animate(const char* state);

  Box _box;
  std::string _type;
  bool _isOpen = false;
};
