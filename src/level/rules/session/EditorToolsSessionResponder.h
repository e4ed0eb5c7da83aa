#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "level/engine/session/SessionResponder.h"

class ICellRelationships;

/// One look at the board in the course of a play.
struct ToolsUpdateContainer {
  /// A copy: the play goes on.
  std::shared_ptr<const ICellRelationships> CellRelationships;
  /// How the refill was steered, or none.
  std::shared_ptr<const BaseUpdatePackage> UpdatePackage;
  bool IsStartOfPlayerMove = false;
};

/// Collects looks at the board for a tool that edits levels. Whoever wants them adds the responder to a
/// session, and takes them from any thread under the lock.
class EditorToolsSessionResponder : public SessionResponder {
 public:
  KIND(EditorToolsSessionResponder, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override;
  void RespondToSequenceStart(LevelSequence& sequence) override;
  void AddItemForPickup(bool isStartOfPlayerMove, std::shared_ptr<const BaseUpdatePackage> package);

  std::mutex Lock;
  std::vector<ToolsUpdateContainer> ItemsForPickup;
};
