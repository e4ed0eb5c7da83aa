#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "ui/popups/rewards/MysteryBoxView.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

/// Puts a diamond shard that the player has just got to those before. The last one makes the diamond whole,
/// and a diamond box is opened.
class DiamondBoxAndFragmentPopup : public Popup,
                                   public IPopupButtonTutorial,
                                   public IMysteryBoxRewardTutorialHighlight {
 public:
  static constexpr const char* ClassName = "DiamondBoxAndFragmentPopup";

  float DelayBeforePuzzleAnimation = 0.75f;
  Handle<Animator> PuzzlePiecesAnimator;
  Handle<MysteryBoxView> Box;
  /// On the box's button.
  Handle<Label> NextButtonText, Description;

  void Describe(Fields& fields) override;
  Button* GetButtonForTutorial() const override { return Box->CloseBtn.Get(); }
  RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const override {
    return Box->Rewards->GetRewardView(rewardId, lookForPrefixOnly);
  }
  void Populate(bool isWorkingTowardsFirstDiamondBox, Action onCompletion);
  void OnStart() override;
  /// An unopened box stays until it is tapped.
  bool AllowsBackKey() const override { return Box->CloseBtn->Object().IsActive(); }
  void Close() override;
  void WillDestroy() override;
  /// The state that puts a shard to the others, or shows it there. The first diamond has two of them.
  static std::string GetAnimationForFragmentNumber(int fragmentNumber, bool isTutorial, bool isStatic);

 protected:
  void OnEnable() override;

 private:
  MysteryBoxView::Box TakeDiamondBox();
  void OpenDiamondBox();

  std::string _startingState, _puzzleAnimationToPlay;
  bool _isShardIn = false, _isPuzzleComplete = false, _willShowDiamondBox = false;
  Action _onCompletion;
};
