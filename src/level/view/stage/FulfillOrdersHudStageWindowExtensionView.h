#pragma once

#include "engine/animation/Animator.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "level/view/stage/FulfillOrdersStageExtension.h"

/// Shows a customer's order: the item and the remaining number. Destroys itself after it was cleared.
class OrderBubbleView : public Component {
 public:
  static constexpr const char* ClassName = "OrderBubbleView";
  void Describe(Fields& fields) override;

  void AddOrder(const std::shared_ptr<Sprite>& icon, const Order& order);
  /// Icon of an element preset, or null.
  static std::shared_ptr<Sprite> FindIcon(const std::string& presetName);
  /// Never increases the number shown.
  void UpdateOrder(const Order& order);
  void ClearOrder() { Animate->Play(StateExit); }
  /// Adjusts the positions of the icon and the number to the number of digits.
  void DynamicFormat(int length);

  Handle<Animator> Animate;
  Handle<UiImage> Checkmark;
  Handle<Label> ElementAmount;
  Handle<UiImage> ElementOrder;
  /// -1 until an order was shown.
  int LastAmount = -1;
  bool UseDynamicNumberFormat = false;

 protected:
  void OnEnable() override;

 private:
  static constexpr std::string_view StateExit = "OrderBubble_PopOut";
  static constexpr std::string_view StateOrderUpdated = "OrderBubble_CustomerEat";
  int _orderDigits = 0;
  Subscription _exit;
};

/// Shows how many customers are still to come, and rings when one reaches the counter. Disappears with the
/// last one.
class QueueBellView : public Component {
 public:
  static constexpr const char* ClassName = "QueueBellView";
  void Describe(Fields& fields) override;
  void SetTotalRemainingCustomersNumberTo(int newNumber);
  void Bounce();

  Handle<Animator> Animate;
  Handle<Label> TotalRemainingCustomersLabel;

 private:
  bool _isNobodyLeft = false;
};

/// The customers' part of the HUD. Defines their positions and shows their orders.
class FulfillOrdersHudStageWindowExtensionView : public Component,
                                                 public IFulfillOrdersPositionAccessor,
                                                 public IFulfillOrdersOrderAccessor {
 public:
  static constexpr const char* ClassName = "FulfillOrdersHudStageWindowExtensionView";
  void Describe(Fields& fields) override;

  Vec3 GetQueuedOffscreenCustomerPosition() const override;
  Vec3 GetCompletedOffscreenCustomerPosition() const override;
  Vec3 GetCustomerPositionAt(int slot) const override;
  Vec3 GetNextUpPosition() const override;
  void UpdateOrderForCharacter(const std::string& uniqueId, const Order& order) override;
  void ClearOrderAtPosition(const std::string& uniqueId) override;
  void AddOrderAtPosition(int position, const Customer& customer, const CustomerView& customerView,
                          const Order& order) override;

  Handle<Transform> QueueOffscreen, CompletedOffscreen, NextUpPlacement;
  std::vector<Handle<Transform>> SlotPlacements;
  Handle<EngineObject> OrderBubblesContainer;
  std::shared_ptr<ObjectTemplate> PrefabOrderBubble;
  Handle<QueueBellView> QueueBell;
  /// By the customer's unique id.
  OrderedMap<std::string, Handle<OrderBubbleView>> Orders;
};
