/*
 * Builds the analytics services and registers them in the service container. The adapters and the
 * data store must be registered beforehand, because they are looked up while the objects that use
 * them are built. Day retention is also added to the start steps, while the other services are
 * only registered.
 */
#include "services/analytics/AnalyticsServices.h"

#include "context/StartSteps.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/core/Services.h"
#include "framework/storage/IDataStore.h"
#include "sdk/analytics/AppEventLog.h"
#include "services/adapters/FlurryAnalyticsService.h"
#include "services/adapters/KochavaService.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/adapters/RecordsFolder.h"
#include "services/analytics/AnalyticsProviders.h"
#include "services/analytics/DeviceSampler.h"
#include "services/analytics/KQAnalyticsEventService.h"
#include "services/analytics/KQAttributesService.h"

namespace {

// Connects the retention service to the game's data store. It keeps only a reference, so the store
// must outlive it.
class DayRetentionAnalyticsDataStore : public BaseDayRetentionAnalyticsDataStore {
 public:
  explicit DayRetentionAnalyticsDataStore(IDataStore& store) : _store(store) {}

 protected:
  IDataStore& DataStore() override { return _store; }
  std::string AnalyticsDataKey() override { return "ANALYTICS_DATA"; }

 private:
  IDataStore& _store;
};

}  // namespace

void MakeAnalyticsServices(Services& services, StartSteps& steps) {
  // The container and the Facebook provider share this one log object.
  const auto appEvents = std::make_shared<AppEventLog>(RecordsFolder() / "app-events.jsonl");
  services.Set(appEvents);
  const std::vector<std::shared_ptr<IAnalyticsEventProvider>> providers = {
      std::make_shared<LeanplumAnalyticsEventProvider>(Services::Need<LeanplumGameService>()),
      std::make_shared<FlurryAnalyticsEventProvider>(Services::Need<FlurryAnalyticsService>()),
      std::make_shared<KochavaEventProvider>(Services::Need<KochavaService>()),
      std::make_shared<FacebookAnalyticsEventProvider>(appEvents)};
  // Registered under the base class, so code that asks for it doesn't depend on the game's own
  // class.
  services.Set<AnalyticsEventService>(std::make_shared<KQAnalyticsEventService>(providers));
  services.Set(std::make_shared<DeviceSampler>());
  services.Set<AttributesService>(std::make_shared<KQAttributesService>());
  auto& retention = services.Set(std::make_shared<DayRetentionEventsAnalyticsService>(
      std::make_shared<DayRetentionAnalyticsDataStore>(Services::Need<IDataStore>())));
  steps.Add("DayRetentionEventsAnalyticsService", retention);
}
