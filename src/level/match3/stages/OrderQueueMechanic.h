#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/stages/Customer.h"
#include "level/match3/stages/CustomerUpdatePackage.h"

// What customers do during a turn. Every mechanic here rests when the stage has no customers.

/// Fills the free places at the counter and announces who waits next.
class OrderQueueMechanic : public LevelMechanic {
 public:
  KIND(OrderQueueMechanic, LevelMechanic)
  OrderQueueMechanic();
  bool Act() override;
};

/// Hands cleared pieces to the customers who want them; all others are left to the usual clearing.
class OrderDeliveryMechanic : public CrushMechanic {
 public:
  KIND(OrderDeliveryMechanic, CrushMechanic)
  OrderDeliveryMechanic();

  /// Who gets the piece of the clear under way.
  std::shared_ptr<Customer> NextCustomer;

 protected:
  bool UseNextClear(const std::shared_ptr<ElementClear>& nextClear) override;
  void SendClear(const std::shared_ptr<ElementClear>& nextClear) override;
};

/// Lets served customers leave, one a call.
class OrderCompleteMechanic : public LevelMechanic {
 public:
  KIND(OrderCompleteMechanic, LevelMechanic)
  OrderCompleteMechanic();
  bool Act() override;
};

/// Customers whom nobody served for some turns say so.
class CustomerTauntMechanic : public LevelMechanic {
 public:
  KIND(CustomerTauntMechanic, LevelMechanic)
  CustomerTauntMechanic();
  bool Act() override;

  int TurnCount = 1;
  OrderedMap<std::string, int> LastTurnCustomerReceivedOrder;
};

/// Customers look up when the player picks a piece that they want.
class ReactToFirstTouchMechanic : public LevelMechanic {
 public:
  KIND(ReactToFirstTouchMechanic, LevelMechanic)
  ReactToFirstTouchMechanic();
  bool Act() override;
};

/// Also tells what the customers at the counter still lack when the moves run out.
class CustomerLimitCheckMechanic : public LimitCheckMechanic {
 public:
  KIND(CustomerLimitCheckMechanic, LimitCheckMechanic)
  struct Progress {
    void Describe(Fields& fields);

    int Leftover = 0;
    ElementSet Set;
    /// The customer's name.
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
