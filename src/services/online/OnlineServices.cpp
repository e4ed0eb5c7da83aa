#include "services/online/OnlineServices.h"

#include "context/DeviceInfo.h"
#include "context/StartSteps.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "meta/player/PlaythroughManager.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/online/ServiceConnection.h"
#include "services/online/AuthenticationService.h"
#include "services/online/GameSparksLogger.h"
#include "services/online/GameSparksService.h"
#include "services/online/OnlineOfflineManager.h"
#include "services/online/PlayerInitializer.h"

namespace {

/// Returns null without a server: the folder's database then takes its place.
ServiceLink::Factory ConnectToServer() {
  const std::string& address = Engine::Current().Options().OnlineService;
  if (address.empty()) return nullptr;
  return [address](const std::string& run) { return std::make_unique<ServiceConnection>(address, run); };
}

}  // namespace

void MakeOnlineServices(Services& services, StartSteps& steps, const std::string& onlineFolder,
                        std::shared_ptr<BackgroundThreadRunner> asyncThread) {
  AccountManager& account = Services::Need<AccountManager>();
  OnlineStore& store = services.Set(std::make_shared<OnlineStore>(onlineFolder, ConnectToServer()));
  BackEnd& backEnd = services.Set(std::make_shared<BackEnd>(store));
  GameSparksService& service =
      services.Set(std::make_shared<GameSparksService>(account, backEnd, std::move(asyncThread)));
  steps.Add("GameSparksService::Setup", [&service] { service.Setup(); });
  steps.Add("GameSparksService", service);
  DeviceInfo::IsBackEndAvailable = [&service] { return service.Available(); };
  services.Set(std::make_shared<GameSparksLogger>());
  Services::Need<PlaythroughManager>().SendRecording = [&service](const ReplayLocationProfile& level,
                                                                  const std::string& recording) {
    service.Reports.SendInstantReplay(level, recording);
  };

  steps.Add("AuthenticationService", services.Set(std::make_shared<AuthenticationService>(account, service)));
  steps.Add("PlayerInitializer", services.Set(std::make_shared<PlayerInitializer>(account, service)));
  auto& sync =
      services.Set(std::make_shared<OnlineOfflineManager>(account, Services::Need<KQDataStore>(), service));
  steps.Add("OnlineOfflineManager::Initialize", [&sync] { sync.Initialize(); });
}
