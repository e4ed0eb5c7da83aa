#pragma once

#include "engine/widgets/Label.h"
#include "presentation/popups/Popup.h"
#include "ui/popups/rewards/MysteryBoxView.h"
#include "ui/tutorials/PopupTutorialInterfaces.h"

/// Animates the latest fragment of the diamond. The last fragment completes it and gives the player a diamond
/// box.
class DiamondBoxAndFragmentPopup : public Popup,
                                   public IPopupButtonTutorial,
                                   public IMysteryBoxRewardTutorialHighlight {
 public:
  static constexpr const char* ClassName = "DiamondBoxAndFragmentPopup";

  float DelayBeforePuzzleAnimation = 0.75f;
  Handle<Animator> PuzzlePiecesAnimator;
  Handle<MysteryBoxView> Box;
  /// NextButtonText is the text of the box's close button.
  Handle<Label> NextButtonText, Description;

  void Describe(Fields& fields) override;
  Button* GetButtonForTutorial() const override { return Box->CloseBtn.Get(); }
  RewardableItemView* GetRewardView(const std::string& rewardId, bool lookForPrefixOnly) const override {
    return Box->Rewards->GetRewardView(rewardId, lookForPrefixOnly);
  }
  void Populate(bool isWorkingTowardsFirstDiamondBox, Action onCompletion);
  void OnStart() override;
  /// Returns false until the close button has appeared.
  bool AllowsBackKey() const override { return Box->CloseBtn->Object().IsActive(); }
  void Close() override;
  void WillDestroy() override;
  /// Returns the name of the animator state that adds this fragment. With isStatic: the state that shows all
  /// fragments up to this one, unless it is the last. isTutorial: for the first diamond, which consists of
  /// only two fragments.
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
