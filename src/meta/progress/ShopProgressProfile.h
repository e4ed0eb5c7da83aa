#pragma once

#include "meta/progress/NodeProgressProfile.h"

/// Whether the player ever finished a shop. Its levels are won in one run of the game, or not at all.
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

  bool RecordProgress(int indexOfLevelInNode, int stars, float score) override;
  bool DidComplete() const override { return Completed; }
  void ForceComplete() override;
  /// The player lost, or left the shop: its levels are to be won anew. A shop that was finished stays so.
  static void LoseAllProgress();
  static int NumberOfDefeatedLevels();
};
