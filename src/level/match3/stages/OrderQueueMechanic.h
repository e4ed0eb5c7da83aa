#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/stages/Customer.h"
#include "level/match3/stages/CustomerUpdatePackage.h"

// Behaviour of customers during a turn.

/// Fills free places at the counter and announces the next customer.
class OrderQueueMechanic : public LevelMechanic {
 public:
  KIND(OrderQueueMechanic, LevelMechanic)
  OrderQueueMechanic();
  bool Act() override;
};

/// Delivers cleared pieces to customers who want them. Other pieces are cleared normally.
class OrderDeliveryMechanic : public CrushMechanic {
 public:
  KIND(OrderDeliveryMechanic, CrushMechanic)
  OrderDeliveryMechanic();

  /// Recipient of the current clear.
  std::shared_ptr<Customer> NextCustomer;

 protected:
  bool UseNextClear(const std::shared_ptr<ElementClear>& nextClear) override;
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Lets served customers leave, one per call.
class OrderCompleteMechanic : public LevelMechanic {
 public:
  KIND(OrderCompleteMechanic, LevelMechanic)
  OrderCompleteMechanic();
  bool Act() override;
};

/// Lets a customer complain each time the preset number of turns has passed without a delivery.
class CustomerTauntMechanic : public LevelMechanic {
 public:
  KIND(CustomerTauntMechanic, LevelMechanic)
  CustomerTauntMechanic();
  bool Act() override;

  int TurnCount = 1;
  OrderedMap<std::string, int> LastTurnCustomerReceivedOrder;
};

/// Lets customers react when the player touches a piece that they want.
class ReactToFirstTouchMechanic : public LevelMechanic {
 public:
  KIND(ReactToFirstTouchMechanic, LevelMechanic)
  ReactToFirstTouchMechanic();
  bool Act() override;
};

/// When no moves are left and the queue is empty, also reports the pieces that the customers at the counter
/// still need.
class CustomerLimitCheckMechanic : public LimitCheckMechanic {
 public:
  KIND(CustomerLimitCheckMechanic, LimitCheckMechanic)
  struct Progress {
    void Describe(Fields& fields);

    int Leftover = 0;
    ElementSet Set;
    /// Name of the customer or boss.
    std::string Identifier;
    std::string Character;
  };
  class CharacterLimitReachedUpdate : public LimitReachedUpdate {
   public:
    KIND(CharacterLimitReachedUpdate, LimitReachedUpdate)
    void Describe(Fields& fields) override;

    std::vector<Progress> LeftoverProgress;
  };

  CustomerLimitCheckMechanic();
  void SendLimitPackage() override;
  virtual std::shared_ptr<CharacterLimitReachedUpdate> GetUpdatePackage() const {
    return std::make_shared<CharacterLimitReachedUpdate>();
  }
};
