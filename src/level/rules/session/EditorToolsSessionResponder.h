#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "level/engine/session/SessionResponder.h"

class ICellRelationships;

/// Snapshot of the board during a play.
struct ToolsUpdateContainer {
  /// A copy, since the play continues.
  std::shared_ptr<const ICellRelationships> CellRelationships;
  /// Details of the difficulty adjustment, or null.
  std::shared_ptr<const BaseUpdatePackage> UpdatePackage;
  bool IsStartOfPlayerMove = false;
};

/// Collects snapshots of the board for level editors. Add it to a session; the snapshots can be read on any
/// thread while holding the lock.
class EditorToolsSessionResponder : public SessionResponder {
 public:
  KIND(EditorToolsSessionResponder, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;
  void AddItemForPickup(bool isStartOfPlayerMove, std::shared_ptr<const BaseUpdatePackage> package);

  std::mutex Lock;
  std::vector<ToolsUpdateContainer> ItemsForPickup;
};
