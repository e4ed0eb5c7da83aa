#pragma once

#include <memory>
#include <string>

#include "level/engine/session/BoardEvent.h"

class Cell;
class EventCommunicator;
class ILaunchable;

/// What a launch is about: who, from where, and why.
struct LaunchableItemInformation {
  Cell* LaunchedLocation = nullptr;
  std::shared_ptr<BoardEvent> OriginEvent;
  std::shared_ptr<ILaunchable> Launchable;
  std::string ParentContainerUniqueId;
};

/// Anything with an effect on the board that can be set off: powerups, effects, some obstacles.
class ILaunchable {
 public:
  virtual ~ILaunchable() = default;
  virtual void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                              LevelCommunicationAccessor& comm) = 0;

  bool IsBlockedForSecondaryLaunch = false;
  int NumberOfLaunchesLeft = 0;
};

/// Runs the effect of something launched, after the events that were queued before it.
class LaunchEvent : public BoardEvent {
 public:
  KIND(LaunchEvent, BoardEvent)
  static void SendLaunchEvent(EventCommunicator& comm, LaunchableItemInformation info);
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override;

  LaunchableItemInformation LaunchInfo;
};

/// An effect that a match launches without forming a powerup.
class LaunchEffectItem : public RuleObject {
 public:
  KIND(LaunchEffectItem, RuleObject)
  virtual std::shared_ptr<LaunchEffectItem> Make() const = 0;
};
