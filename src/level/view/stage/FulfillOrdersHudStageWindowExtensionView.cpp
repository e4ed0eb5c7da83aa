/*
 * Shows the customers' orders and the remaining queue in the HUD, and supplies the positions
 * between which the stage moves its characters. `AddOrderAtPosition` creates a bubble and files it
 * under the customer's id; later updates and the final clearing find it by that id. A bubble ends
 * its own life: clearing starts the pop-out animation, and leaving that state destroys the object.
 * The bell works separately, from the number that it was last given.
 */
#include "level/view/stage/FulfillOrdersHudStageWindowExtensionView.h"

#include <spdlog/fmt/fmt.h>

#include "engine/resources/ObjectLink.h"
#include "engine/utilities/HelperEngine.h"
#include "level/engine/profiles/RequiredLevelDataProfile.h"
#include "level/view/content/CellElementContent.h"
#include "presentation/audio/BaseAudioManager.h"

void OrderBubbleView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("Checkmark", Checkmark, FieldRule::Required);
  fields("ElementAmount", ElementAmount, FieldRule::Required);
  fields("ElementOrder", ElementOrder, FieldRule::Required);
}

void OrderBubbleView::OnEnable() {
  // Reacts to the end of the pop-out state, so the bubble remains until the animation has played.
  // The other states are ignored.
  _exit = Animate->StateExit.Listen([this](int state) {
    if (state == Animator::Hash(StateExit)) Object().Destroy();
  });
}

void OrderBubbleView::AddOrder(const std::shared_ptr<Sprite>& icon, const Order& order) {
  ElementOrder->Sprite = icon;
  // Without an icon the image is switched off, while the number still shows.
  ElementOrder->SetEnabled(icon != nullptr);
  UpdateOrder(order);
}

std::shared_ptr<Sprite> OrderBubbleView::FindIcon(const std::string& presetName) {
  const ContentAccessor* content = ContentAccessor::Instance();
  auto* icons = content ? content->GetContent<ElementPresetIconContent>() : nullptr;
  // A missing accessor, missing data or an unknown preset name all lead to null instead of an
  // error.
  const ElementSet* wanted =
      content && content->Data ? content->Data->ElementPresets.GetSetByName(presetName) : nullptr;
  return icons && wanted ? icons->GetSpriteForElementSet(*wanted, true) : nullptr;
}

void OrderBubbleView::UpdateOrder(const Order& order) {
  const int needed = order.GetAmountNeeded();
  if (needed == 0) {
    // From now on a late update with a positive amount is ignored, because it isn't below 0. The
    // checkmark therefore stays.
    LastAmount = 0;
    Checkmark->Object().SetActive(true);
    ElementAmount->Object().SetActive(false);
    // The number is hidden, so the icon takes the place that it has beside a single digit.
    DynamicFormat(1);
  } else if (LastAmount < 0 || needed < LastAmount) {
    // The first order is accepted whatever its amount, because `LastAmount` is -1. After that,
    // with 5 shown, an update to 3 is taken, and one to 4 that arrives later is skipped.
    LastAmount = needed;
    ElementAmount->Text = std::to_string(needed);
    DynamicFormat(static_cast<int>(ElementAmount->Text.size()));
  }
  // Plays even if the number stays the same.
  Animate->Play(StateOrderUpdated);
}

void OrderBubbleView::DynamicFormat(int length) {
  struct Places {
    float Icon, Number;
  };
  // X positions of the icon and the number, indexed by the number of digits minus 1. An amount of
  // 12 has two digits and puts the icon at -8 and the number at 35.
  static constexpr Places byDigits[] = {{5, 28.5f}, {-8, 35}, {-21, 36}};
  // `_orderDigits` starts at 0, so the first call with a real length does set the positions.
  if (!UseDynamicNumberFormat || length == _orderDigits) return;
  _orderDigits = length;
  // Numbers of four or more digits keep the positions set last.
  if (length < 1 || length > static_cast<int>(std::size(byDigits))) return;
  const auto move = [](const Component& element, float x) {
    // Y keeps the value from the template.
    element.GetRect()->SetAnchoredPosition({x, element.GetRect()->AnchoredPosition().Y});
  };
  move(*ElementOrder, byDigits[length - 1].Icon);
  move(*ElementAmount, byDigits[length - 1].Number);
}

void QueueBellView::Describe(Fields& fields) {
  fields("Animate", Animate, FieldRule::Required);
  fields("TotalRemainingCustomersLabel", TotalRemainingCustomersLabel, FieldRule::Required);
}

void QueueBellView::SetTotalRemainingCustomersNumberTo(int newNumber) {
  _isNobodyLeft = newNumber < 1;
  // Returns early, so the label keeps its last number while the bell disappears.
  if (_isNobodyLeft) return Animate->Play("QueueBell_Gone");
  TotalRemainingCustomersLabel->Text = std::to_string(newNumber);
}

void QueueBellView::Bounce() {
  // Depends on the last number set, so the number must be updated before the bell is rung.
  Animate->Play(_isNobodyLeft ? "QueueBell_Leave" : "QueueBell_Bounce");
  BaseAudioManager::PlayAudio("sfx_game_bell-ring");
}

void FulfillOrdersHudStageWindowExtensionView::Describe(Fields& fields) {
  fields("QueueOffscreen", QueueOffscreen, FieldRule::Required);
  fields("CompletedOffscreen", CompletedOffscreen, FieldRule::Required);
  fields("NextUpPlacement", NextUpPlacement, FieldRule::Required);
  fields("SlotPlacements", SlotPlacements);
  fields("OrderBubblesContainer", OrderBubblesContainer, FieldRule::Required);
  fields("PrefabOrderBubble", PrefabOrderBubble, FieldRule::Required);
  fields("QueueBell", QueueBell, FieldRule::Required);
}

Vec3 FulfillOrdersHudStageWindowExtensionView::GetQueuedOffscreenCustomerPosition() const {
  return QueueOffscreen->Position();
}
Vec3 FulfillOrdersHudStageWindowExtensionView::GetCompletedOffscreenCustomerPosition() const {
  return CompletedOffscreen->Position();
}
Vec3 FulfillOrdersHudStageWindowExtensionView::GetNextUpPosition() const {
  return NextUpPlacement->Position();
}
Vec3 FulfillOrdersHudStageWindowExtensionView::GetCustomerPositionAt(int slot) const {
  // Checked before the access, because an index outside the vector is undefined behaviour. With
  // three placements, slots 0 to 2 are valid, while -1 and 3 throw.
  if (slot < 0 || slot >= static_cast<int>(SlotPlacements.size())) {
    throw std::out_of_range(fmt::format("the orders' window has no place for slot {}", slot));
  }
  return SlotPlacements[slot]->Position();
}

void FulfillOrdersHudStageWindowExtensionView::UpdateOrderForCharacter(const std::string& uniqueId,
                                                                       const Order& order) {
  // A customer who is still walking in has no bubble yet, and the update is dropped here. The
  // stage passes the latest order when it adds the bubble.
  if (const auto bubble = Orders.Get(uniqueId)) bubble->UpdateOrder(order);
}

void FulfillOrdersHudStageWindowExtensionView::ClearOrderAtPosition(const std::string& uniqueId) {
  const auto bubble = Orders.Get(uniqueId);
  // Removed at once, although the bubble still plays its pop-out. A later update would otherwise
  // find it and replace that animation, so that the bubble might not be destroyed as intended.
  Orders.Remove(uniqueId);
  if (bubble) bubble->ClearOrder();
}

void FulfillOrdersHudStageWindowExtensionView::AddOrderAtPosition(int position, const Customer& customer,
                                                                  const CustomerView& customerView,
                                                                  const Order& order) {
  EngineObject& object = HelperEngine::MakeFromPrefab(*PrefabOrderBubble, OrderBubblesContainer.Get(), true);
  OrderBubbleView& bubble = *object.GetComponent<OrderBubbleView>();
  // Must be set before `AddOrder`, which already formats the number.
  bubble.UseDynamicNumberFormat = true;
  Vec3 place = object.GetTransform().Position();
  // The slot decides X; height and depth come from the template and its container.
  place.X = GetCustomerPositionAt(position).X;
  object.GetTransform().SetPosition(place);
  Orders.Set(customer.UniqueId, &bubble);
  bubble.AddOrder(OrderBubbleView::FindIcon(customerView.GetOrderName()), order);
  // Inactive first, so that the activation starts the pop-in animation.
  object.SetActive(false);
  object.SetActive(true);
}
