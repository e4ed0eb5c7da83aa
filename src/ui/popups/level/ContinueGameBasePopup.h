#pragma once

#include "level/view/hud/ContinueGameInput.h"
#include "presentation/popups/Popup.h"
#include "ui/rewards/RewardableItemView.h"

/// Base of popups that offer to continue when no moves are left. The level waits for the answer, so every way
/// of closing must send one.
class ContinueGameBasePopup : public Popup {
 public:
  using Input = ContinueGameInput;

  Handle<Button> PlayOnBtn;
  Handle<Label> CostLabel;
  // The following members are optional.
  Handle<Label> PlayOnLabel, EndLevelLabel;
  /// Shows the life that would be lost, or the symbol for unlimited lives.
  Handle<RewardableItemView> LostRewardSlot;
  /// Additional rewards included with the moves.
  Handle<EngineObject> ExtraRewardContainer;
  Handle<RewardableItemView> ExtraRewardSlot;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Declines immediately if there is no offer.
  virtual void Populate(Input input);
  /// Called if the player doesn't want to continue.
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
};
