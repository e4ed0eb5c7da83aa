#pragma once

#include <string>
#include <vector>

#include "liveops/events/BadgeViewData.h"

/// Events that come from outside while the game is running. Nobody sends any yet, so there is no manager.
class LiveOpsManager {
 public:
  LiveOpsManager() { _instance = this; }
  virtual ~LiveOpsManager() { _instance = nullptr; }
  LiveOpsManager(const LiveOpsManager&) = delete;
  static LiveOpsManager* Instance() { return _instance; }

  virtual bool HasPendingMessages() const = 0;
  /// Turns the messages that wait for this trigger into events, which may open popups; empty: all of them.
  virtual void Flush(const std::string& trigger) = 0;

  /// Those that the map shows.
  virtual std::vector<BadgeViewData> GetBadges() const = 0;
  virtual bool IsEventInvalidated(const std::string& id) const = 0;
  virtual void ShowActiveEventMessage(const std::string& id) = 0;

 private:
  static inline LiveOpsManager* _instance = nullptr;
};
