#pragma once

#include <functional>
#include <memory>
#include <string>

#include "level/match3/stages/OrderQueueMechanic.h"

/// A stage on which the player fights a boss. The module of the boss mode is one.
class IBossStage {
 public:
  virtual ~IBossStage() = default;
  /// What is left of the boss who fights now.
  virtual int GetCurrentHealth() const = 0;
  virtual std::string GetBossName() const = 0;
  virtual std::string GetCharacterName() const = 0;
};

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
