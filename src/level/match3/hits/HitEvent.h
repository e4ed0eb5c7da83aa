#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/Cell.h"
#include "level/engine/session/BoardEvent.h"

class EventCommunicator;

enum class HitType { Through = 0, Adjacent = 1 };

/// A hit on a cell, either direct or from an adjacent cell. All elements of the cell can react, from bottom
/// to top.
class HitEvent : public AreaEvent {
 public:
  KIND(HitEvent, AreaEvent)
  explicit HitEvent(std::shared_ptr<BoardEvent> originEvent);
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override;
  std::string GetRelevantMatchIdentifier() const override;

  /// Queues a hit for each location. hitBy: an element, another cause or null. Without originEvent a new
  /// origin is created.
  static void SendHitEvents(EventCommunicator& comm, ::HitType type, const std::vector<::Cell*>& locations,
                            const std::shared_ptr<RuleObject>& hitBy, std::shared_ptr<BoardEvent> originEvent,
                            const std::string& parentId);
  static void SendThroughHitEvent(EventCommunicator& comm, ::Cell* location,
                                  const std::shared_ptr<RuleObject>& hitBy,
                                  std::shared_ptr<BoardEvent> originEvent, const std::string& parentId,
                                  int groupNumber = 0);
  static void SendAdjacentHitEvent(EventCommunicator& comm, ::Cell* location,
                                   const std::shared_ptr<RuleObject>& hitBy,
                                   std::shared_ptr<BoardEvent> originEvent, const std::string& parentId,
                                   int groupNumber = 0);

  ::HitType HitType = ::HitType::Through;
  ::Cell* Cell = nullptr;
  /// Shared by all hits of a match.
  std::shared_ptr<const std::vector<CellElementPtr>> HitByElements;
  std::shared_ptr<RuleObject> HitByOther;
};
