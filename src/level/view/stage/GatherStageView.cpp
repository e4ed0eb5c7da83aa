/*
 * Adds a gathering character to the customer stage and gives harvest collectors a delivery of
 * their own. DoesAnimateSpecialDelivery chains three steps, flight, activation and exit, each
 * started when the previous one completes. NextDelay spaces out the flights of collectors that are
 * delivered almost together.
 */
#include "level/view/stage/GatherStageView.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectLink.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/view/board/KQCellElementView.h"

void GatherStageCharacterView::RefreshPlacementIdle() {
  // Unlike the base version, this neither mirrors the character nor changes its state, so the
  // place at the counter makes no difference.
  if (SpineAdapter->IsInitialized) AddPersistantAnimation(Animation::Idle, false);
}

CustomerView& GatherFulfillOrdersStageExtension::BuildCustomer(const Customer& customer) {
  // Matches "Gather" anywhere in the name, with this capitalization. Other customers get the
  // normal prefab.
  const bool gathers = customer.Name.find("Gather") != std::string::npos;
  CustomerView& view = BuildCustomer(customer, gathers ? *PrefabGatherCharacterView : *PrefabCustomerView);
  view.UniqueCharacterId = customer.UniqueId;
  return view;
}

// Call it once per delivery, since each call moves the sequence on. The gap is measured from the
// previous call, not from the first: calls at 0, 0.05 and 0.12 return delays of 0, 0.1 and 0.2,
// and a call at 0.5 starts again at 0.
float GatherFulfillOrdersStageExtension::NextDelay() {
  const double now = Engine::Current().Time().UnscaledNow;
  const bool isClose = _lastDelivery >= 0 && now - _lastDelivery <= 0.1;
  _delayCount = isClose ? _delayCount + 1 : 0;
  _lastDelivery = now;
  return 0.1f * static_cast<float>(_delayCount);
}

bool GatherFulfillOrdersStageExtension::DoesAnimateSpecialDelivery(const CellElementPtr& element,
                                                                   CellElementView& elementView,
                                                                   CustomerView& view) {
  auto* piece = dynamic_cast<KQCellElementView*>(&elementView);
  // False leaves other pieces to the ordinary delivery.
  if (!As<HarvestCollector>(element.get()) || !piece) return false;
  auto& stage = static_cast<ModuleView&>(*Parent);
  // May also run while the scene is being destroyed.
  const auto leave = [stage = Handle<ModuleView>(&stage), shown = Handle(piece),
                      exit = PositionExtension->GetCompletedOffscreenCustomerPosition()] {
    if (!shown || !stage) return;
    shown->QueueAnimation(ElementAnimationOptions::Exit);
    stage->RunCoroutine(stage->MoveAndDestroyItemAnimation(&shown->GetTransform(), exit, 1, 0, [shown] {
      if (shown) shown->Destroy();
    }));
  };
  const auto arrive = [shown = Handle(piece), leave = KQCellElementView::SettleOnce(leave)] {
    if (!shown) return;
    shown->SpineAdapter->RemoveAllPersistantAnimations();
    shown->QueueAnimation(ElementAnimationOptions::Activate, leave);
  };
  // Duration and target are read now, before the stagger delay, so the piece flies to where the
  // target was when the delivery began.
  const auto fly = [&stage, shown = Handle(piece), arrive, duration = GetDeliveryDuration(),
                    target = GetDeliveryPositionForCustomer(view)] {
    if (!shown) return;
    stage.RunCoroutine(stage.MoveItemAnimation(&shown->GetTransform(), target, duration, arrive, 0));
  };
  // The Delivery animation is repeated until the piece arrives.
  piece->SpineAdapter->RemoveAllPersistantAnimations();
  piece->AddPersistantAnimation(ElementAnimationOptions::Delivery, true);
  stage.Delay(fly, NextDelay());
  return true;
}

void GatherStageView::Describe(Fields& fields) {
  FulfillOrdersStageView::Describe(fields);
  fields("PrefabGatherCharacterView", PrefabGatherCharacterView, FieldRule::Required);
}

// Replaces the base factory without calling it, so the celebratory dance has to be attached here
// as well. The prefab must be set before the first BuildCustomer, which dereferences it for
// gathering characters.
StandardFulfillOrdersStageExtension* GatherStageView::MakeFulfillOrdersStageExtension() {
  auto* extension = AddExtension<GatherFulfillOrdersStageExtension>();
  extension->PrefabGatherCharacterView = PrefabGatherCharacterView;
  AddStartCelebratoryDance(*extension);
  return extension;
}
