/*
 * Creates the event manager, the map badges and the mission service for events, and connects them
 * with the account, the store, downloads and incoming messages. Hooks that need nothing but
 * existing services are set right away; the rest are set in a start step, which ends by
 * initializing the manager. The hooks capture references to the created services, so these must
 * live as long as the hooks may be called.
 */
#include "liveops/events/EventServices.h"

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "framework/core/Services.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/EventExtensions.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "liveops/events/LiveOpsMissionService.h"
#include "liveops/events/SagaMapBadgesManager.h"
#include "liveops/store/StoreIapProcessor.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "services/adapters/MessageListener.h"
#include "services/content/DLCManager.h"

namespace {

/// Returns the end of the first running event that makes the item unlimited.
std::optional<int64_t> GetEndOfUnlimitedItem(LiveOpsManager& events, const std::string& item) {
  // GetActiveEvents yields events that have both a usable file and a record, so Data needs no null
  // check here.
  for (const LiveOpsEventTracker& event : events.GetActiveEvents()) {
    const auto unlimited = event.Profile->GetExtension<UnlimitedTimeframeLiveOpsExtension>(event.Id);
    // A record stays in the list until the manager's next update ends it, so its time may already
    // be up.
    if (unlimited && unlimited->Item == item && event.Data->IsActive(*event.Profile)) {
      const int64_t end = event.Data->GetInvalidationTime(*event.Profile);
      // An invalidation time of 0 stands for no end. Passed on unchanged, it would look like a
      // time long past.
      return end == 0 ? TimedReward::WithoutEnd : end;
    }
  }
  return std::nullopt;
}

}  // namespace

void MakeEventServices(ApplicationContext& context, StartSteps& steps) {
  const auto manager = std::make_shared<KQLiveOpsManager>(Services::Need<AccountManager>());
  LiveOpsManager& events = context.Set<LiveOpsManager>(manager);
  TimedRewardInventoryModule& boosters = Services::Need<PlayerManager>().TimedRewardInventoryModule;
  // Looks up the end at each call instead of storing it, so that a changed end time or an ended
  // event counts at once.
  boosters.GetEndOfEventReward = [&events](const std::string& item) {
    return GetEndOfUnlimitedItem(events, item);
  };
  Services::Need<StoreIapProcessor>().Paid.ListenForever([&events](const Product& product) {
    // EndRun takes the id of a run as well as the key of an event that stores no record.
    if (product.SoldOnceBy) events.EndRun(*product.SoldOnceBy);
  });
  context.Set(std::make_shared<SagaMapBadgesManager>(events, boosters));
  auto& missions = context.Set(std::make_shared<LiveOpsMissionService>(events));
  // Connected in this step, because all services exist by then.
  steps.Add("LiveOpsManager", [&events, &missions](AsyncSeries::Callback done) {
    Services::Need<MissionLifecycle>().AddActiveMissionProvider(missions);
    Services::Need<MessageListener>().Queue = [&events](const LiveOpsInputData& message) {
      events.Queue(message);
    };
    // UpdateAllEvents uses this to keep an event whose time is up until messages that could extend
    // it have arrived.
    events.MessagesCompleteUntil = Services::Need<MessageListener>().CompleteUntil;
    // Being up to date decides whether a download attempt counts; being complete decides whether
    // events without a file may end on a device that hasn't seen them before.
    events.IsContentUpToDate = [] { return Services::Need<DLCManager>().HasAllUsableBundles(); };
    events.IsContentComplete = [] { return Services::Need<DLCManager>().HasAllBundles(); };
    Services::Need<DLCManager>().AddResponder(
        [&events](bool didChange, const std::function<void()>& applied) {
          events.ApplyDownloadedContent(didChange, applied);
        });
    // Comes last, because it calls done, and the hooks above must be set by then.
    events.AsyncInitialize(std::move(done));
  });
}
