#pragma once

#include <memory>
#include <string>

#include "level/engine/session/RuleObject.h"

class LevelCommunicationAccessor;
class LevelSequence;

/// An event on the board. Queued events are reported, scored and executed by `ReactToEventMechanic`.
class BoardEvent : public RuleObject, public std::enable_shared_from_this<BoardEvent> {
 public:
  KIND(BoardEvent, RuleObject)
  virtual void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {}

  void AppendId(std::string_view text) { Id.append("_").append(text); }
  /// Returns the first event in the chain of causes. This is the event itself if it has no cause.
  std::shared_ptr<BoardEvent> GetOriginEvent();

  std::string Id = "event";
  /// Id of the package that reports this event. Packages for the event's effects are nested in it.
  std::string UniquePackageContainerId;
  /// Id of the package in which the event's own package is nested.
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
