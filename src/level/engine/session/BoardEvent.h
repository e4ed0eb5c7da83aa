#pragma once

#include <memory>
#include <string>

#include "level/engine/session/RuleObject.h"

class LevelCommunicationAccessor;
class LevelSequence;

/// Something that happens on the board during a turn. Queued on the event communicator, then reported, scored
/// and let act, one after the other.
class BoardEvent : public RuleObject, public std::enable_shared_from_this<BoardEvent> {
 public:
  KIND(BoardEvent, RuleObject)
  virtual void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) {}

  void AppendId(std::string_view text) { Id.append("_").append(text); }
  /// The first event of the chain that led here.
  std::shared_ptr<BoardEvent> GetOriginEvent();

  std::string Id = "event";
  /// The id of the package that reported this event.
  std::string UniquePackageContainerId;
  /// The id of the package below which this event is reported.
  std::string CreationReferenceId;
  std::shared_ptr<BoardEvent> OriginEvent;
};

/// An event that concerns cells, and perhaps a colour.
class AreaEvent : public BoardEvent {
 public:
  KIND(AreaEvent, BoardEvent)
  AreaEvent() { AppendId("area"); }
  virtual std::string GetRelevantMatchIdentifier() const { return ""; }
};
