/*
 * Plays the customers' part of a level on top of the base extension: walking in, sitting down,
 * receiving pieces, eating, celebrating and leaving. Most steps are queued animations or delayed
 * calls, so they hold handles or ids and test them again when they run. Session end blocks keep
 * the level open meanwhile: one is held for each customer who is about to leave and one for the
 * final dance. CheckIfLastCustomer announces the dance, and a customer leaving after that starts
 * it.
 */
#include "level/view/stage/StandardFulfillOrdersStageExtension.h"

#include "engine/skeleton/SkeletonRenderer.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/board/ObstacleViewExtension.h"
#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"
#include "level/view/stage/KQDeliverItemToStageExtension.h"

/// X position of the entrance if the window is as wide as the board.
static constexpr float EntranceOfSlimWindow = 4.6f;

// The stage handle is tested before the action runs, because the actions passed in capture this
// extension as a raw pointer.
StandardFulfillOrdersStageExtension::Action StandardFulfillOrdersStageExtension::WhenSeen(
    Action action) const {
  // Animations may still complete while the scene is being destroyed.
  return KQCellElementView::SettleOnce([stage = Handle<IModuleView>(Parent), action = std::move(action)] {
    if (stage && stage->GetAccessor()) action();
  });
}

void StandardFulfillOrdersStageExtension::CreateDeliveryExtension() {
  Delivery = std::make_unique<KQDeliverItemToStageExtension>(Controller());
  FulfillOrdersStageExtension::CreateDeliveryExtension();
  Delivery->ElementDeliveryLayerOrderOverride = KQCellElementView::AboveBoardNormalAnimationOrder;
}

void StandardFulfillOrdersStageExtension::HandleStageCreationUpdate(
    const OrderModule::CreationUpdatePackage& package) {
  FulfillOrdersStageExtension::HandleStageCreationUpdate(package);
  // Set after the base call, so the stage isn't marked ready before the creation package has been
  // handled.
  static_cast<ModuleView*>(Parent)->IsReadyForStart = true;
}

CustomerView& StandardFulfillOrdersStageExtension::BuildCustomer(const Customer& customer,
                                                                 const ObjectTemplate& prefab) {
  CustomerView& view = FulfillOrdersStageExtension::BuildCustomer(customer, prefab);
  // A view of another class is returned as the base built it, without loading a skeleton.
  if (auto* character = dynamic_cast<KQCustomerView*>(&view)) {
    character->LoadSkeleton(GlobalProfile->CustomerPresets, customer.Name);
  }
  return view;
}

float StandardFulfillOrdersStageExtension::GetWalkDuration(Vec3 toPosition, const CustomerView& view) const {
  float from = view.GetTransform().Position().X;
  // Example: with the offscreen position at 6.6, more is 2, so a customer at 6.6 is timed as if
  // starting at 4.6. Walking to 0.1 then takes 4.5 * 0.111 = 0.5 seconds instead of 0.72. The
  // lower bound of 0 for more keeps a narrow window from lengthening the walk, and starts at or
  // inside 4.6 are left alone.
  if (from > EntranceOfSlimWindow && PositionExtension) {
    // In a wide window the entrance is further away; customers walk faster to arrive at the same time.
    const float more = PositionExtension->GetQueuedOffscreenCustomerPosition().X - EntranceOfSlimWindow;
    from = std::max(EntranceOfSlimWindow, from - std::max(0.f, more));
  }
  return std::abs(toPosition.X - from) * WalkingRateInSecondsPerDistance;
}

Vec3 StandardFulfillOrdersStageExtension::GetDeliveryPositionForCustomer(const CustomerView& view) const {
  // The bone follower gives the point that pieces fly to. Without one, the position of the view
  // itself is used.
  const auto* character = dynamic_cast<const KQCustomerView*>(&view);
  return character && character->DeliveryTargetBoneFollower
             ? character->DeliveryTargetBoneFollower->GetTransform().Position()
             : view.GetTransform().Position();
}

// With a delivery of 0.5 seconds the order changes after 0.4. The id and a copy of the order are
// captured instead of the references, which may no longer be valid by then.
void StandardFulfillOrdersStageExtension::UpdateOrder(CustomerView& view, const Order& order) {
  // Updated shortly before the piece arrives.
  Parent->Delay(
      [this, id = view.UniqueCharacterId, order] {
        if (FulfillHud) FulfillHud->UpdateOrderForCharacter(id, order);
      },
      0.8f * GetDeliveryDuration());
}

void StandardFulfillOrdersStageExtension::UpdateCustomerRemainingTextDisplay(int count) {
  QueueBellView* bell = FulfillHud ? FulfillHud->QueueBell.Get() : nullptr;
  if (!bell) return;
  bell->SetTotalRemainingCustomersNumberTo(count);
  // The first number shown is the starting count, so the bell bounces only from the second one on.
  // Calls made before there is a bell don't count as the first.
  if (std::exchange(_customersNumberInitialized, true)) bell->Bounce();
}

void StandardFulfillOrdersStageExtension::DoCustomerHasReachedTheStageAnimation(bool isReadyToOrder,
                                                                                CustomerView& view) {
  // The cast is unchecked, so the views used with this extension must be KQCustomerView objects.
  auto& character = static_cast<KQCustomerView&>(view);
  character.RemovePersistantAnimation(Animation::Walk);
  if (!isReadyToOrder) return;
  character.QueueAnimation(Animation::UpAndSit, WhenSeen([this, seated = Handle(&character)] {
                             // The shared idle is read when the sitting down has ended, so a
                             // change made during that animation still counts.
                             if (seated && CurrentSpecialGlobalCharacterIdle != Animation::Idle) {
                               seated->AddPersistantAnimation(CurrentSpecialGlobalCharacterIdle, false);
                             }
                           }));
}

void StandardFulfillOrdersStageExtension::StartDelivery(const DeliveryPtr& package,
                                                        const CellElement* element, const WatcherPtr& watcher,
                                                        bool overrideHideAnimation) {
  // The additional mark is requested before the delayed call that makes it, and it is made only
  // after the removal delay of the element.
  watcher->RequireMarks(1);
  Parent->Delay(watcher->MakeMark(), ObstacleViewExtension::GetCompletionDelayForItemRemoval(element));
  FulfillOrdersStageExtension::StartDelivery(package, element, watcher, overrideHideAnimation);
}

void StandardFulfillOrdersStageExtension::DoDeliverItemToCustomerAnimation(CustomerView& view,
                                                                           const CellElementPtr& element,
                                                                           CellElementView* elementView) {
  auto* piece = dynamic_cast<KQCellElementView*>(elementView);
  // A special delivery replaces both the delivery animation and the base's handling. Views of
  // another class get neither.
  if (!piece || DoesAnimateSpecialDelivery(element, *piece, view)) return;
  piece->QueueAnimation(ElementAnimationOptions::Delivery);
  FulfillOrdersStageExtension::DoDeliverItemToCustomerAnimation(view, element, piece);
}

void StandardFulfillOrdersStageExtension::DoCustomerReceiveDeliveryAnimation(const CustomerPtr& customer,
                                                                             CustomerView& view,
                                                                             bool willLeaveAfterward) {
  // The block is taken at once, not inside the delayed call, so the level can't end in the gap
  // before the last animation starts. Each block taken here is released by finish, also if the
  // view is gone by then.
  if (willLeaveAfterward) Controller().IncrementSessionEndBlock();
  Parent->Delay(
      [this, customer, willLeaveAfterward, shown = Handle<CustomerView>(&view)] {
        auto* character = static_cast<KQCustomerView*>(shown.Get());
        if (!willLeaveAfterward) {
          if (character) character->QueueAnimation(Animation::Eat);
          return;
        }
        // The check comes before the release because it may take a block for the dance. In the
        // reverse order the count could reach zero in between and let the level end without it.
        const Action finish = WhenSeen([this] {
          CheckIfLastCustomer();
          Controller().DecrementSessionEndBlock();
        });
        if (!character) return finish();
        character->QueueAnimation(Animation::Complete, finish);
        FulfillOrdersStageExtension::DoCustomerReceiveDeliveryAnimation(customer, *character, true);
      },
      GetEatAnimationDelay(GetDeliveryDuration()));
}

// True to its purpose only when nobody is queued or next up and every customer on stage has a
// fulfilled order. Customers who are done but still visible don't hold it back, and empty slots
// are skipped. The flag makes sure that the block for the dance is taken once, however often this
// is called.
void StandardFulfillOrdersStageExtension::CheckIfLastCustomer() {
  if (TotalQueuedCustomerCount > 0 || NextUpCustomerView) return;
  for (const auto& [slot, view] : ActiveCustomerViews) {
    if (view && !view->HasOrderBeFulfilled) return;
  }
  if (std::exchange(_willStartCelebrationDance, true)) return;
  Controller().IncrementSessionEndBlock();
}

void StandardFulfillOrdersStageExtension::CustomerLeaveAndWalkAnimation(CustomerView& view, int oldLocation) {
  const auto leave = WhenSeen([this, oldLocation, shown = Handle<CustomerView>(&view)] {
    if (!shown) return;
    // The first customer to leave gets layer -5, the next one -6, and so on.
    shown->ActiveDisplayAdapter->SetLayerOrder(_leavingAnimationOrder--);
    FulfillOrdersStageExtension::CustomerLeaveAndWalkAnimation(*shown, oldLocation);
    // Two flags are needed: the first says that the dance is due, the second that it has begun.
    // Several customers may leave after the last order, but only the first of them starts the
    // dance.
    if (!_willStartCelebrationDance || std::exchange(_startedCelebrationDance, true)) return;
    if (BeginCelebratoryDance) BeginCelebratoryDance();
  });
  // The walk is the completion of both animations, so the customer celebrates and stands up before
  // moving.
  static_cast<KQCustomerView&>(view).QueueAnimations({Animation::CelebrateCycle, Animation::UpAndGo}, leave);
}
