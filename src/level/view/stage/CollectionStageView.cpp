/*
 * Runs a stage with a single customer whose order is displayed in a HUD window. The window arrives
 * through the canvas extensions and is passed on to the stage extension, which needs it before the
 * creation package is shown: without it no customer is built. The extension then places the
 * customer at the window's position and sends later order changes to the window's bubble after a
 * delay.
 */
#include "level/view/stage/CollectionStageView.h"

#include "engine/resources/ObjectLink.h"
#include "engine/skeleton/SkeletonRenderer.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"
#include "level/view/content/CellElementContent.h"

void CollectionCharacterView::RefreshPlacementIdle() {
  if (SpineAdapter->IsInitialized) AddPersistantAnimation(Animation::Idle, false);
}

void CollectionHudStageWindowExtension::Describe(Fields& fields) {
  fields("OrderViewBoneFollower", OrderViewBoneFollower, FieldRule::Required);
  fields("OrderView", OrderView, FieldRule::Required);
  fields("CharacterPlacement", CharacterPlacement, FieldRule::Required);
}

void CollectionHudStageWindowExtension::SetUpOrderViewBoneFollower(SkeletonPlayer* skeleton) {
  OrderViewBoneFollower->Skeleton = skeleton;
  OrderViewBoneFollower->Bone = "TARGET_NUMBER";
  OrderViewBoneFollower->FollowsRotation = false;
}

void CollectionHudStageWindowExtension::UpdateOrder(const CustomerView& view, const Order& order) {
  if (!OrderView) return;
  // A negative LastAmount is taken to mean that no order has been added yet, so the icon and
  // number format are set up just once. The update below runs in either case.
  if (OrderView->LastAmount < 0) {
    OrderView->UseDynamicNumberFormat = true;
    OrderView->AddOrder(OrderBubbleView::FindIcon(view.GetOrderName()), order);
  }
  OrderView->UpdateOrder(order);
}

void CollectionFulfillOrdersStageExtension::HandleStageCreationUpdate(
    const OrderModule::CreationUpdatePackage& package) {
  // Set before the early return, so a stage without customers doesn't hold up the start of the
  // level.
  static_cast<ModuleView*>(Parent)->IsReadyForStart = true;
  if (package.Active.empty() || !CollectHud) return;
  const Customer& customer = *package.Active.front();
  CustomerView& view = BuildCustomer(customer);
  // This customer is put directly in its place, so the walk is marked as done. Only the first
  // active customer is used, in slot 0.
  view.HasFinishedWalkingToOrderSpotAnimation = true;
  view.SetStageLocation(0);
  ActiveCustomerViews.Set(0, &view);
  CollectHud->UpdateOrder(view, customer.Order);
  // Must follow the entry in ActiveCustomerViews, since it positions the views found there.
  InitializePoints();
  CollectHud->SetUpOrderViewBoneFollower(static_cast<KQCustomerView&>(view).SpineAdapter->Player());
}

void CollectionFulfillOrdersStageExtension::InitializePoints() {
  for (const auto& [slot, view] : ActiveCustomerViews) {
    if (view && CollectHud) view->GetTransform().SetPosition(CollectHud->GetCustomerPosition());
  }
}

void CollectionFulfillOrdersStageExtension::UpdateOrder(CustomerView& view, const Order& order) {
  // Holds the order by value and the view by handle, because the view may be gone when the delay
  // ends. A delivery of 1 second gives a delay of 0.8, before the speed factor. At an amount
  // needed of 0 the character starts celebrating.
  const auto update = [this, order, shown = Handle<CustomerView>(&view)] {
    auto* character = static_cast<KQCustomerView*>(shown.Get());
    if (!character || !CollectHud) return;
    CollectHud->UpdateOrder(*character, order);
    if (order.GetAmountNeeded() < 1) character->AddPersistantAnimation(Animation::CelebrateCycle, true);
  };
  Parent->Delay(update, 0.8f * GetDeliveryDuration());
}

StandardFulfillOrdersStageExtension* CollectionStageView::MakeFulfillOrdersStageExtension() {
  return AddExtension<CollectionFulfillOrdersStageExtension>();
}

void CollectionStageView::ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) {
  FulfillOrdersStageView::ApplyCanvasExtensions(extensions);
  for (const auto& rect : extensions) {
    auto* window = rect ? rect->Object().GetComponent<CollectionHudStageWindowExtension>() : nullptr;
    if (!window) continue;
    CollectHud = window;
    // The cast relies on StageExtension being the object from MakeFulfillOrdersStageExtension,
    // which must exist by now. If several rects carry a window, the last one is kept.
    static_cast<CollectionFulfillOrdersStageExtension*>(StageExtension)->CollectHud = window;
  }
}

void CollectionStageView::AnimateCharactersLoss() {
  FulfillOrdersStageView::AnimateCharactersLoss();
  if (CollectHud && CollectHud->OrderView) CollectHud->OrderView->Object().SetActive(false);
}
