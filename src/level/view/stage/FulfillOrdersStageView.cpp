/*
 * Turns match events such as low moves, a loss or a customer's reaction into animations of the
 * customers, and sets up the extension that manages those customers. AddedToController has to run
 * first: it creates StageExtension, which the package handlers, the mood methods and
 * ApplyCanvasExtensions dereference without a check. ApplyCanvasExtensions then gives the
 * extension the HUD window as its source of positions and order bubbles. The mood last set for the
 * whole stage is stored in the extension, where the taunt handler reads it back.
 */
#include "level/view/stage/FulfillOrdersStageView.h"

#include "engine/resources/ObjectLink.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/playback/KQViewController.h"
#include "level/view/stage/CelebratoryCharacterDanceView.h"
#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"

FulfillOrdersStageView::FulfillOrdersStageView() {
  Packages.On<CustomerReactUpdatePackage>([this](const auto& react) {
    auto* customer = FindCustomer(*react.Customer);
    // FindCustomer also returns customers on their way to the counter, so the walking flag is what
    // keeps them from reacting in mid-walk.
    if (customer && customer->HasFinishedWalkingToOrderSpotAnimation)
      customer->QueueAnimation(Animation::React);
  });
  Packages.On<CustomerTauntUpdatePackage>([this](const auto& taunt) {
    // Only customers who are already worried complain.
    const bool isCalm = StageExtension->CurrentSpecialGlobalCharacterIdle == Animation::Idle;
    auto* customer = FindCustomer(*taunt.Customer);
    if (customer && !customer->HasOrderBeFulfilled && !isCalm) customer->QueueAnimation(Animation::Taunt);
  });
}

KQCustomerView* FulfillOrdersStageView::FindCustomer(const Customer& customer) const {
  // The cast returns null both for a customer the extension doesn't find and for a view of another
  // class, so callers need just one check.
  return dynamic_cast<KQCustomerView*>(StageExtension->FindCustomer(customer.UniqueId));
}

void FulfillOrdersStageView::Describe(Fields& fields) {
  KQStageView::Describe(fields);
  fields("NormalCustomerView", NormalCustomerView, FieldRule::Required);
  fields("PellCelebratoryDanceView", PellCelebratoryDanceView);
  fields("WalkingRateInSecondsPerDistance", WalkingRateInSecondsPerDistance);
}

void FulfillOrdersStageView::AddedToController(LevelViewController& controller) {
  KQStageView::AddedToController(controller);
  // Goes through the virtual factory so that a subclass can supply its own extension. The values
  // below are handed over once; assigning another prefab or walking rate to the stage later
  // doesn't reach the extension.
  StageExtension = MakeFulfillOrdersStageExtension();
  StageExtension->CustomerContainer = &Object();
  StageExtension->PrefabCustomerView = NormalCustomerView;
  StageExtension->GlobalProfile = GlobalProfile;
  StageExtension->WalkingRateInSecondsPerDistance = WalkingRateInSecondsPerDistance;
  if (auto* board = GetActiveModule<KQBoardView>()) board->IsAStageCollecting = true;
  if (auto* views = dynamic_cast<KQViewController*>(&controller)) {
    _resultIsOpening = views->ResultIsOpening.Listen([this] { StopPellCelebrationDance(); });
  }
}

StandardFulfillOrdersStageExtension* FulfillOrdersStageView::MakeFulfillOrdersStageExtension() {
  auto* extension = AddExtension<StandardFulfillOrdersStageExtension>();
  AddStartCelebratoryDance(*extension);
  return extension;
}

void FulfillOrdersStageView::AddStartCelebratoryDance(StandardFulfillOrdersStageExtension& extension) {
  // Nothing here takes the session end block that `end` releases, so the caller of
  // BeginCelebratoryDance must already hold one.
  extension.BeginCelebratoryDance = [this] {
    const auto end = [stage = Handle(this)] {
      if (stage && stage->Accessor) stage->Accessor->DecrementSessionEndBlock();
    };
    if (PellCelebratoryDanceView) {
      PellCelebratoryDanceView->DoCelebrationDance(end);
    } else {
      // Without a dance view nothing would call `end` later, so the block is released at once.
      end();
    }
  };
}

void FulfillOrdersStageView::StopPellCelebrationDance() {
  Delay(
      [this] {
        // Tested when the delay is over, because the view is optional and may also have gone in
        // the meantime.
        if (PellCelebratoryDanceView) PellCelebratoryDanceView->StopCelebrationDance();
      },
      2);
}

void FulfillOrdersStageView::ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) {
  for (const auto& rect : extensions) {
    // Null entries and rects without the window component are skipped. If several have it, the
    // last one wins.
    auto* window = rect ? rect->Object().GetComponent<FulfillOrdersHudStageWindowExtensionView>() : nullptr;
    if (!window) continue;
    FulfillHud = window;
    StageExtension->FulfillHud = window;
    StageExtension->OrderExtension = window;
    StageExtension->PositionExtension = window;
  }
}

std::vector<KQCustomerView*> FulfillOrdersStageView::ActiveCustomers() const {
  std::vector<KQCustomerView*> customers;
  for (const auto& [slot, view] : StageExtension->ActiveCustomerViews) {
    if (auto* customer = dynamic_cast<KQCustomerView*>(view.Get())) customers.push_back(customer);
  }
  return customers;
}

void FulfillOrdersStageView::ChangeAllActiveCustomersToPermanentAnimation(Animation animation) {
  for (KQCustomerView* customer : ActiveCustomers()) customer->AddPersistantAnimation(animation, true);
  // Stored even if no customer is active, so that the taunt handler knows the mood of the level.
  StageExtension->CurrentSpecialGlobalCharacterIdle = animation;
}

void FulfillOrdersStageView::IsUnderOrEqualToLowMoves(int moves) {
  if (GoalsHaveSucceded) return;
  // With 3 moves left the customers worry; with 0 they get NoMoves, which has priority 3 against 2
  // for Worry.
  ChangeAllActiveCustomersToPermanentAnimation(moves > 0 ? Animation::Worry : Animation::NoMoves);
}

void FulfillOrdersStageView::AnimateLimitReached() {
  if (GoalsHaveSucceded) return;
  for (KQCustomerView* customer : ActiveCustomers()) {
    customer->AddPersistantAnimation(Animation::NoMoves, true);
  }
}

void FulfillOrdersStageView::AnimateCharacterContinue() {
  // Takes back just NoMoves, so a Worry added earlier stays in place.
  for (KQCustomerView* customer : ActiveCustomers()) customer->RemovePersistantAnimation(Animation::NoMoves);
}

void FulfillOrdersStageView::AnimateCharactersLoss() {
  for (KQCustomerView* customer : ActiveCustomers()) {
    if (customer->HasOrderBeFulfilled) continue;
    // One block per unserved customer: with three of them the count rises by three and falls by
    // three as the delays end.
    Accessor->IncrementSessionEndBlock();
    customer->RemoveAllPersistantAnimations();
    customer->QueueAnimation(Animation::LoseCycle);
    // Released by time and not by the animation's completion, which wouldn't run if the request
    // were dropped.
    Delay(
        [this] {
          if (Accessor) Accessor->DecrementSessionEndBlock();
        },
        2.5f);
  }
}
