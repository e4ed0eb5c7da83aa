#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "engine/widgets/Button.h"
#include "ui/rewards/RewardableItemGroupView.h"

struct MysteryBoxRewardResult;

/// A box that opens when tapped and shows its contents. Part of a popup, which connects the buttons. The
/// contents are granted when they are claimed, or at the latest when the view is destroyed.
class MysteryBoxView : public Component {
 public:
  static constexpr const char* ClassName = "MysteryBoxView";
  using Action = std::function<void()>;
  using Box = std::shared_ptr<const MysteryBoxRewardResult>;

  // Seconds after the tap.
  float TimeUntilRewardsDisplayed = 0.25f, TimeUntilBoxHidden = 1, TimeUntilCloseButtonAppears = 1;
  Handle<Button> TouchMysteryBoxBtn;
  /// Appears when the box is open. The popup can also show it if there is no box.
  Handle<Button> CloseBtn;
  /// Objects with an animator, by the type of the box.
  SerializedEngineObjectDictionary MysteryBoxes;
  Handle<RewardableItemGroupView> Rewards;

  void Describe(Fields& fields) override;
  /// Hides the view if box is null.
  void Populate(Box box);
  /// Returns false if there is no box or it is already open.
  bool Open();
  /// Claims the contents once. onClaimed runs in any case.
  void Claim(Action onClaimed = nullptr);

 protected:
  /// Also called when the popup returns from the backlog.
  void OnEnable() override;
  void OnDestroy() override { Claim(); }

 private:
  void Animate(const char* state);

  Box _box;
  std::string _type;
  bool _isOpen = false;
};
