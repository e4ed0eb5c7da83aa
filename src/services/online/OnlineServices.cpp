/*
 * Registers the objects behind the online features and queues the steps that start them. The
 * server's address comes from the options or from a file kept by an earlier start, and it decides
 * whether the store gets a factory for remote connections or none. The back end is built on that
 * store, the service on the back end, and the log-in and sync objects on the service, so the order
 * of creation follows these references.
 */
#include "services/online/OnlineServices.h"

#include <filesystem>

#include "context/DeviceInfo.h"
#include "context/StartSteps.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "framework/network/HttpClient.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/Disk.h"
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

/// The server's address, kept by the game after it was given once. Each environment has its own. The deletion
/// of a player's data spares it.
std::string FindServer() {
  const EngineOptions& options = Engine::Current().Options();
  const std::filesystem::path file = std::filesystem::path(options.PersistentFolder) /
                                     fmt::format("server-{}", DeviceInfo::GetServerEnvironmentName());
  // An address in the options wins over the file and replaces its content, so a later start
  // without the option finds the same server.
  if (!options.OnlineService.empty()) {
    const std::string& text = options.OnlineService;
    Disk::Local()->Write(file, Bytes(text.begin(), text.end()));
    return text;
  }
  // Without a readable file the result is empty text, which ConnectToServer turns into a null
  // factory.
  const auto known = TextResources::ReadFile(file);
  return known.value_or("");
}

/// Returns null without a server. The service then runs in the game's own process.
ServiceLink::Factory ConnectToServer() {
  const std::string text = FindServer();
  if (text.empty()) return nullptr;
  const ServerAddress address = ServerAddress::Parse(text);
  // PlayerInitializer compares this server's id with that of stored credentials before it sends a
  // password.
  HttpClient::OwnServer = address;
  const bool hasOwnTime = Engine::Current().Options().IsHeadless;
  // Captures copies, because the store calls the factory after this function has returned.
  return
      [=](const std::string& run) { return std::make_unique<ServiceConnection>(address, run, hasOwnTime); };
}

}  // namespace

void MakeOnlineServices(Services& services, StartSteps& steps, const std::string& onlineFolder,
                        std::shared_ptr<BackgroundThreadRunner> asyncThread) {
  AccountManager& account = Services::Need<AccountManager>();
  OnlineStore& store = services.Set(std::make_shared<OnlineStore>(onlineFolder, ConnectToServer()));
  BackEnd& backEnd = services.Set(std::make_shared<BackEnd>(store));
  // The callbacks below capture a plain reference to this service, so they may be called only
  // while it exists.
  GameSparksService& service =
      services.Set(std::make_shared<GameSparksService>(account, backEnd, std::move(asyncThread)));
  steps.Add("GameSparksService::Setup", [&service] { service.Setup(); });
  steps.Add("GameSparksService", service);
  // Asks the service at each call, so the answer follows its current state.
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
