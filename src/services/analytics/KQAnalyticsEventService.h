#pragma once

#include <mutex>

#include "framework/analytics/AnalyticsEventService.h"

/// Adds the common parameters to the game's events: the player's coins, lives and position on the map, and
/// the current level. Owned by the application context.
class KQAnalyticsEventService : public AnalyticsEventService {
 public:
  static constexpr const char* EventServiceProfileName = "AnalyticsEventService";
  static constexpr const char* EventServiceProfilePath = "LiveOps/";

  explicit KQAnalyticsEventService(const std::vector<std::shared_ptr<IAnalyticsEventProvider>>& providers)
      : AnalyticsEventService(LoadProfile(), providers) {}
  /// Returns an empty profile if the file is missing or invalid. All events are then dropped.
  static AnalyticsEventServiceProfile LoadProfile();

 protected:
  AnalyticsParameters EnsureStandardParametersAreIncluded() override;

 private:
  static AnalyticsParameters GetStandardParameters();

  /// Cached parameters for events from other threads, which can't access the player.
  std::mutex _lock;
  AnalyticsParameters _last;
};
