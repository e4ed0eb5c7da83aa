#pragma once

#include <memory>
#include <string>

#include "level/engine/session/BoardEvent.h"

class Cell;
class EventCommunicator;
class ILaunchable;

/// Source, position and cause of a launch.
struct LaunchableItemInformation {
  Cell* LaunchedLocation = nullptr;
  std::shared_ptr<BoardEvent> OriginEvent;
  std::shared_ptr<ILaunchable> Launchable;
  std::string ParentContainerUniqueId;
};

/// Interface of objects with an effect that can be launched: powerups, effects of powerup combinations, some
/// obstacles.
class ILaunchable {
 public:
  virtual ~ILaunchable() = default;
  virtual void DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                              LevelCommunicationAccessor& comm) = 0;

  bool IsBlockedForSecondaryLaunch = false;
  int NumberOfLaunchesLeft = 0;
};

/// Triggers an effect after all previously queued events.
class LaunchEvent : public BoardEvent {
 public:
  KIND(LaunchEvent, BoardEvent)
  static void SendLaunchEvent(EventCommunicator& comm, LaunchableItemInformation info);
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override;

  LaunchableItemInformation LaunchInfo;
};

/// An effect that a match triggers instead of forming a powerup.
class LaunchEffectItem : public RuleObject {
 public:
  KIND(LaunchEffectItem, RuleObject)
  virtual std::shared_ptr<LaunchEffectItem> Make() const = 0;
};
