#pragma once

#include <string>

#include "framework/core/Fields.h"

/// An amount of one reward, such as coins or lives.
class RewardGrant : public Describable {
 public:
  std::string Id;
  int32_t Amount = 0;
  /// If this is a mystery box or a timed reward: its id while it waits to be claimed. Empty: a random id. Not
  /// stored.
  std::string BoxId;

  RewardGrant() = default;
  RewardGrant(std::string id, int32_t amount) : Id(std::move(id)), Amount(amount) {}
  void Describe(Fields& fields) override {
    fields("Id", Id);
    fields("Amount", Amount);
  }
};
