#pragma once

#include <memory>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/values/LocalizedText.h"

/// What a mission wants of the player.
struct Objective {
  virtual ~Objective() = default;
  /// Its pictures are found by it.
  virtual const char* TypeName() const = 0;
  virtual std::string LocalizedDescriptionKey() const = 0;
};

struct ServeCustomersObjective : Objective {
  std::vector<std::string> Customers;
  const char* TypeName() const override { return "ServeCustomersObjective"; }
  std::string LocalizedDescriptionKey() const override { return "SERVE_CUSTOMERS"; }
};

struct BreakElementsObjective : Objective {
  std::vector<std::string> ElementSets;
  const char* TypeName() const override { return "BreakElementsObjective"; }
  std::string LocalizedDescriptionKey() const override { return "BREAK_ELEMENTS"; }
};

struct FormPowerupsObjective : Objective {
  std::string ElementSetId;
  const char* TypeName() const override { return "FormPowerupsObjective"; }
  std::string LocalizedDescriptionKey() const override { return "FORM_POWERUPS"; }
};

struct FormCombosObjective : Objective {
  std::string ElementSetId, ElementSetId2;
  const char* TypeName() const override { return "FormCombosObjective"; }
  std::string LocalizedDescriptionKey() const override { return "FORM_COMBOS"; }
};

struct FinishLevelWithMovesObjective : Objective {
  int ReqMovesLeft = 0;
  const char* TypeName() const override { return "FinishLevelWithMovesObjective"; }
  std::string LocalizedDescriptionKey() const override { return "FINISH_LEVEL_WITH_MOVES"; }
};

/// A mission that the player is at.
struct MissionProgress {
  std::string UniqueId;
  LocalizedText DisplayText;
  std::shared_ptr<const Objective> MissionObjective;
};

/// How far a mission came in one level.
struct MissionLevelProgressSnapshot {
  std::string MissionUniqueId;
  int ObjectiveTrackedProgress = 0;
};

/// What a lost level costs, by the key of who offers the missions.
struct MissionsLevelProgressSummary {
  static constexpr const char* LiveOpsKey = "LiveOps";
  static constexpr const char* StoryKey = "Story";
  OrderedMap<std::string, std::vector<MissionLevelProgressSnapshot>> MissionSnapshotsByProvider;
};

/// Knows all missions that the player is at. The game has none yet, so nobody has made one.
class MissionLifecycle {
 public:
  static inline MissionLifecycle* Instance = nullptr;
  virtual ~MissionLifecycle() = default;
  /// Null when the player isn't at it any more.
  virtual std::shared_ptr<const MissionProgress> GetMissionProgressForMissionUniqueID(
      const std::string& id) const = 0;
};
