#pragma once

#include <functional>
#include <memory>

#include "level/match3/stages/OrderQueueMechanic.h"

class KQCharacterLimitReachedUpdate : public CustomerLimitCheckMechanic::CharacterLimitReachedUpdate {
 public:
  KIND(KQCharacterLimitReachedUpdate, CharacterLimitReachedUpdate)
  void Describe(Fields& fields) override;

  /// True for the last level of a shop.
  bool IsSecondLevelInsideShop = false;
};

/// Also reports the boss's remaining health, and whether this is the last level of a shop.
class KQCharacterLimitCheckMechanic : public CustomerLimitCheckMechanic {
 public:
  KIND(KQCharacterLimitCheckMechanic, CustomerLimitCheckMechanic)
  void SendLimitPackage() override;
  std::shared_ptr<CharacterLimitReachedUpdate> GetUpdatePackage() const override;

  std::function<bool()> IsLastLevelInShop;
};
