#pragma once

#include <mutex>

#include "framework/analytics/AnalyticsEventService.h"

/// Sends the game's events, each with what goes with all of them: the player's coins, lives and place on the
/// map, and the level that is being played. Owned by the application context.
class KQAnalyticsEventService : public AnalyticsEventService {
 public:
  static constexpr const char* EventServiceProfileName = "AnalyticsEventService";
  static constexpr const char* EventServiceProfilePath = "LiveOps/";

  explicit KQAnalyticsEventService(const std::vector<std::shared_ptr<IAnalyticsEventProvider>>& providers)
      : AnalyticsEventService(LoadProfile(), providers) {}
  /// Empty, so that all events are dropped, when the file is missing.
  static AnalyticsEventServiceProfile LoadProfile();

 protected:
  AnalyticsParameters EnsureStandardParametersAreIncluded() override;

 private:
  static AnalyticsParameters GetStandardParameters();

  /// What the main thread saw last, for events from other threads: the player belongs to the main one.
  std::mutex _lock;
  AnalyticsParameters _last;
};
