#pragma once

#include <functional>
#include <memory>

#include "level/match3/stages/OrderQueueMechanic.h"

class KQCharacterLimitReachedUpdate : public CustomerLimitCheckMechanic::CharacterLimitReachedUpdate {
 public:
  KIND(KQCharacterLimitReachedUpdate, CharacterLimitReachedUpdate)
  void Describe(Fields& fields) override;

  /// True in the last level of a shop.
  bool IsSecondLevelInsideShop = false;
};

/// When the moves run out, tells what is missing: the customers' pieces or the boss's health.
class KQCharacterLimitCheckMechanic : public CustomerLimitCheckMechanic {
 public:
  KIND(KQCharacterLimitCheckMechanic, CustomerLimitCheckMechanic)
  void SendLimitPackage() override;
  std::shared_ptr<CharacterLimitReachedUpdate> GetUpdatePackage() const override;

  std::function<bool()> IsLastLevelInShop;
};
