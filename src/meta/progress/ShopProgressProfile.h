#pragma once

#include "meta/progress/NodeProgressProfile.h"

/// Whether the player ever finished a shop.
class ShopProgressProfile : public CopiedByValue<ShopProgressProfile, NodeProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_node_shop";
  static constexpr int MaxNumberLevels = 2;

  bool Completed = false;

  ShopProgressProfile() : CopiedByValue(CLASS_ID) {}
  void Describe(Fields& fields) override {
    NodeProgressProfile::Describe(fields);
    fields("Completed", Completed);
  }
};
