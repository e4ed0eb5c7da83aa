#pragma once

#include "framework/core/Signal.h"
#include "level/view/stage/KQStageView.h"
#include "level/view/stage/StandardFulfillOrdersStageExtension.h"

class CelebratoryCharacterDanceView;

/// The stage of levels with customers. Shows their moods; the extension handles entering, eating and leaving.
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
  /// Called when the result opens. Ends the dance after a short delay.
  void StopPellCelebrationDance();

  std::shared_ptr<ObjectTemplate> NormalCustomerView;
  /// Optional.
  Handle<CelebratoryCharacterDanceView> PellCelebratoryDanceView;
  float WalkingRateInSecondsPerDistance = 0.11111111f;
  Handle<FulfillOrdersHudStageWindowExtensionView> FulfillHud;
  StandardFulfillOrdersStageExtension* StageExtension = nullptr;

 protected:
  void AddStartCelebratoryDance(StandardFulfillOrdersStageExtension& extension);

 private:
  /// Null if the customer hasn't entered or is walking out.
  KQCustomerView* FindCustomer(const Customer& customer) const;
  void ChangeAllActiveCustomersToPermanentAnimation(Animation animation);
  /// Customers at the counter or on their way to it.
  std::vector<KQCustomerView*> ActiveCustomers() const;

  Subscription _resultIsOpening;
};
