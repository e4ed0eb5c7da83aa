#pragma once

#include <functional>

/// The deliveries: a story whose tasks the player does beside the levels. The game has none yet, so there is
/// no service, and the map goes on without it.
class StoryMissionService {
 public:
  using Action = std::function<void()>;
  StoryMissionService() { _instance = this; }
  virtual ~StoryMissionService() { _instance = nullptr; }
  StoryMissionService(const StoryMissionService&) = delete;
  static StoryMissionService* Instance() { return _instance; }

  virtual bool SystemIsAlreadyUnlocked() const = 0;
  virtual bool HasSeenTutorialStoryMission() const = 0;
  /// A task is done whose reward the player hasn't got.
  virtual bool WillShowClaimReward() const = 0;
  virtual void ClaimDeliveryTaskRewards(Action onClaimed) = 0;
  /// Somebody of the story speaks to the player.
  virtual bool IsNarrativeShown() const = 0;

 private:
  static inline StoryMissionService* _instance = nullptr;
};
