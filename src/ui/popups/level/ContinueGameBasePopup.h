#pragma once

#include "level/view/hud/ContinueGameInput.h"
#include "presentation/popups/Popup.h"
#include "ui/rewards/RewardableItemView.h"

/// Base of popups that offer to continue when no moves are left. The level waits for the answer, so every way
/// of closing must lead to one.
class ContinueGameBasePopup : public Popup {
 public:
  using Input = ContinueGameInput;

  Handle<Button> PlayOnBtn;
  Handle<Label> CostLabel;
  // The following members are optional.
  Handle<Label> PlayOnLabel, EndLevelLabel;
  /// Shows the life that would be lost, or the symbol for unlimited lives.
  Handle<RewardableItemView> LostRewardSlot;
  /// Shown if the offer includes rewards besides the moves. ExtraRewardSlot shows the first of them.
  Handle<EngineObject> ExtraRewardContainer;
  Handle<RewardableItemView> ExtraRewardSlot;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnFrame() override;
  /// Calls OptOut if there is no offer.
  virtual void Populate(Input input);
  /// Declines the offer and closes the popup.
  virtual void OptOut() = 0;
  void Back() override { OptOut(); }
  void PlayOn();
  virtual void ContinueGame();
  static void DoNotContinueGame();

 protected:
  Input Configuration;

 private:
  void ShowLabels();
  void ShowRewards();
  void ShowLostLife();
  bool _isUnlimited = false;
};
