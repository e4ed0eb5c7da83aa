#pragma once

#include "framework/core/Signal.h"
#include "level/view/stage/KQStageView.h"
#include "level/view/stage/StandardFulfillOrdersStageExtension.h"

class CelebratoryCharacterDanceView;

/// The stage where customers wait for their orders. Shows their moods; their coming, eating and going is the
/// extension's.
class FulfillOrdersStageView : public KQStageView {
 public:
  static constexpr const char* ClassName = "FulfillOrdersStageView";
  using Animation = CharacterAnimationOptions;

  FulfillOrdersStageView();
  void Describe(Fields& fields) override;
  bool DoesBlockReadyForStart() const override { return true; }
  void AddedToController(LevelViewController& controller) override;
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override;
  void IsUnderOrEqualToLowMoves(int moves) override;
  void AnimateLimitReached() override;
  void AnimateCharactersLoss() override;
  void AnimateCharacterContinue() override;
  virtual StandardFulfillOrdersStageExtension* MakeFulfillOrdersStageExtension();
  /// A moment after the level's display closes.
  void StopPellCelebrationDance();

  std::shared_ptr<ObjectTemplate> NormalCustomerView;
  /// May be missing.
  Handle<CelebratoryCharacterDanceView> PellCelebratoryDanceView;
  float WalkingRateInSecondsPerDistance = 0.11111111f;
  Handle<FulfillOrdersHudStageWindowExtensionView> FulfillHud;
  StandardFulfillOrdersStageExtension* StageExtension = nullptr;

 protected:
  void AddStartCelebratoryDance(StandardFulfillOrdersStageExtension& extension);

 private:
  /// Null for one who is not on the stage.
  KQCustomerView* FindCustomer(const Customer& customer) const;
  void ChangeAllActiveCustomersToPermanentAnimation(Animation animation);
  /// At the counter or on the way to it.
  std::vector<KQCustomerView*> ActiveCustomers() const;

  Subscription _resultIsOpening;
};
