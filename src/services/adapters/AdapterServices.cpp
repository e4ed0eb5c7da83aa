/*
 * Creates the SDK clients, wraps them in their adapters and puts the adapters into the service
 * container. The folder for records is prepared first, because the clients get their paths from
 * it. Crash reporting, live ops, analytics and support also get a start step, in this order; the
 * attribution adapter initializes its client in its constructor and needs none.
 */
#include "services/adapters/AdapterServices.h"

#include "context/StartSteps.h"
#include "framework/core/Services.h"
#include "meta/account/AccountManager.h"
#include "sdk/analytics/AnalyticsAgent.h"
#include "sdk/attribution/AttributionClient.h"
#include "sdk/crash/CrashReporter.h"
#include "sdk/liveops/LiveOpsClient.h"
#include "sdk/support/SupportClient.h"
#include "services/adapters/CrashlyticsService.h"
#include "services/adapters/FlurryAnalyticsService.h"
#include "services/adapters/KochavaService.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/adapters/MessageListener.h"
#include "services/adapters/RecordsFolder.h"
#include "services/adapters/ZRKHelpshift.h"

void MakeAdapterServices(Services& services, StartSteps& steps) {
  OnlineStore& store = Services::Need<OnlineStore>();
  const std::filesystem::path records = RecordsFolder();
  std::error_code error;
  // With an error code, these calls don't throw, so a failure here doesn't stop the start. The
  // folder has to exist before its permissions can be set.
  std::filesystem::create_directories(records, error);
  // Records contain personal data, so other users of the machine must not read them.
  std::filesystem::permissions(records, std::filesystem::perms::owner_all, error);
  Recorder::IsSilenced = false;
  Services::Need<AccountManager>().PlayerLeft.ListenForever([] { Recorder::DeleteAll(); });
  steps.Add("CrashlyticsService",
            services.Set(std::make_shared<CrashlyticsService>(std::make_shared<CrashReporter>(records))));
  services.Set(std::make_shared<KochavaService>(std::make_shared<AttributionClient>(records)));

  const auto liveOps = std::make_shared<LiveOpsClient>(store, records);
  auto& listener = services.Set(std::make_shared<MessageListener>());
  // Messages go from the client to the listener, which in turn asks the client for
  // `CompleteUntil`. The listener is captured by reference, so it must outlive the client's calls;
  // the other lambda shares ownership of the client.
  liveOps->OnMessage = [&listener](const std::string& text) { return listener.MessageArrived(text); };
  listener.CompleteUntil = [liveOps] { return liveOps->MessagesCompleteUntil(); };
  steps.Add("LeanplumGameService", services.Set(std::make_shared<LeanplumGameService>(liveOps)));
  const auto agent = std::make_shared<AnalyticsAgent>(records / "analytics.jsonl");
  steps.Add("FlurryAnalyticsService", services.Set(std::make_shared<FlurryAnalyticsService>(agent)));

  auto& support =
      services.Set(std::make_shared<ZRKHelpshift>(std::make_shared<SupportClient>(store, records)));
  steps.Add("ZRKHelpshift::Initialize", [&support] { support.Initialize(); });
}
