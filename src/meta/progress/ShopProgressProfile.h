#pragma once

#include "meta/progress/NodeProgressProfile.h"

/// Whether the player has ever completed a shop. Progress within a shop isn't saved, so its levels must be
/// won in a single run of the game.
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
  /// Resets the levels of the current shop after a loss or after leaving it. Completed shops stay complete.
  static void LoseAllProgress();
  static int NumberOfDefeatedLevels();
};
