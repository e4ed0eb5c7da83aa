/*
 * Builds trackers whose Profile can be used without a null check: a missing event is replaced by
 * an empty one, without prompts, variables or extensions.
 */
#include "liveops/events/LiveOpsEventTracker.h"

#include "liveops/events/LiveOpsEventProfile.h"

LiveOpsEventTracker::LiveOpsEventTracker(LiveOpsEventIdentifier id,
                                         std::shared_ptr<LiveOpsEventProfile> profile,
                                         std::shared_ptr<LiveOpsEventData> data)
    : Id(std::move(id)),
      Profile(profile ? std::move(profile) : std::make_shared<LiveOpsEventProfile>()),
      Data(std::move(data)) {}
