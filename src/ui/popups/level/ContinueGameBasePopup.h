#pragma once

#include "level/view/hud/ContinueGameInput.h"
#include "presentation/popups/Popup.h"
#include "ui/rewards/RewardableItemView.h"

/// Base of the popups that offer to play on when the moves have run out. The level waits for the answer, so
/// every way out of them gives one.
class ContinueGameBasePopup : public Popup {
 public:
  using Input = ContinueGameInput;

  Handle<Button> PlayOnBtn;
  Handle<Label> CostLabel;
  // The rest is optional.
  Handle<Label> PlayOnLabel, EndLevelLabel;
  /// What a loss costs: a life, or nothing while lives are unlimited.
  Handle<RewardableItemView> LostRewardSlot;
  /// What comes with the moves.
  Handle<EngineObject> ExtraRewardContainer;
  Handle<RewardableItemView> ExtraRewardSlot;

  void Describe(Fields& fields) override;
  void OnStart() override;
  /// Declines at once when nothing is offered.
  virtual void Populate(Input input);
  /// The player doesn't want to play on.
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
