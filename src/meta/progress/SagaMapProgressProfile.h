#pragma once

#include <optional>

#include "meta/catalogue/NodeLocation.h"
#include "meta/progress/NodeProgressProfile.h"
#include "meta/progress/UniverseProgressProfile.h"

/// The player's progress along a map: how far the way is open, and what was reached at each node. Nodes are
/// found by their exported location.
class SagaMapProgressProfile : public CopiedByValue<SagaMapProgressProfile, UniverseProgressProfile> {
 public:
  static constexpr const char* CLASS_ID = "progress_universe_saga";
  using Nodes = OrderedMap<std::string, std::shared_ptr<NodeProgressProfile>>;

  /// The last node of the main path that may be played; there is one from `Initialize` on.
  std::optional<NodeLocation> HighestNodeUnlocked;
  /// Levels and gates.
  Nodes LinearProgress;
  Nodes ShopProgress;

  SagaMapProgressProfile() : CopiedByValue(CLASS_ID) {}
  void Initialize(const std::string& universeKey) override {
    UniverseProgressProfile::Initialize(universeKey);
    if (!HighestNodeUnlocked) HighestNodeUnlocked = NodeLocation(universeKey, 1, "", 1);
  }
  void Describe(Fields& fields) override {
    UniverseProgressProfile::Describe(fields);
    fields("HighestNodeUnlocked", HighestNodeUnlocked);
    fields("NodeProgressProfiles", LinearProgress);
    fields("ShopProgress", ShopProgress);
  }
};
