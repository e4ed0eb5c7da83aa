#pragma once

#include <memory>
#include <string>

#include "level/engine/session/RuleObject.h"

class LevelCommunicationAccessor;
class LevelSequence;

/// An event on the board during a turn. Events are queued in the event communicator; each is then reported,
/// scored and executed.
class BoardEvent : public RuleObject, public std::enable_shared_from_this<BoardEvent> {
 public:
  KIND(BoardEvent, RuleObject)
  virtual void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {}

  void AppendId(std::string_view text) { Id.append("_").append(text); }
  /// Returns the first event of the chain that caused this one.
  std::shared_ptr<BoardEvent> GetOriginEvent();

  std::string Id = "event";
  /// Id of the package that reported this event.
  std::string UniquePackageContainerId;
  /// Id of the package under which this event is reported.
  std::string CreationReferenceId;
  std::shared_ptr<BoardEvent> OriginEvent;
};

/// An event that affects cells, and optionally has a colour.
class AreaEvent : public BoardEvent {
 public:
  KIND(AreaEvent, BoardEvent)
  AreaEvent() { AppendId("area"); }
  virtual std::string GetRelevantMatchIdentifier() const { return ""; }
};
