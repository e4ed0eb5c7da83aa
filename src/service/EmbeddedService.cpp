#include "service/EmbeddedService.h"

#include <algorithm>
#include <condition_variable>
#include <filesystem>
#include <map>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/network/AddressText.h"
#include "framework/values/TimeUtils.h"
#include "service/Service.h"
#include "service/SqliteConnection.h"
#include "service/requests/AllRequests.h"
#include "service/requests/PrivacyRequests.h"
#include "service/requests/SocialRequests.h"

namespace {

const Logger logger("EmbeddedService");

constexpr const char* DamagedCopy = "damaged-";

/// Deletes the files in the folder whose names start with one of these texts.
void DeleteFiles(const std::filesystem::path& folder, std::initializer_list<const char*> starts) {
  std::error_code error;
  for (std::filesystem::directory_iterator file(folder, error), end; file != end; file.increment(error)) {
    const std::string name = file->path().filename().string();
    if (std::ranges::any_of(starts, [&](const char* start) { return name.starts_with(start); })) {
      std::filesystem::remove(file->path(), error);
    }
  }
}

/// False without access to the folder, which may belong to another user's server.
bool HasFile(const std::string& folder, const char* name) {
  std::error_code error;
  return std::filesystem::exists(folder + "/" + name, error);
}

bool IsOfServer(const std::string& folder) {
  return HasFile(folder, EmbeddedService::ServerMark);
}

/// Shared by the connections.
class LazyService {
 public:
  explicit LazyService(std::string folder) : Folder(std::move(folder)) {}

  /// Returns the service that is in use for the folder, or null.
  static std::shared_ptr<LazyService> Find(const std::string& folder) {
    std::lock_guard lock(_servicesLock);
    return _services[folder].lock();
  }
  /// Returns the service for the folder.
  static std::shared_ptr<LazyService> In(const std::string& folder) {
    std::lock_guard lock(_servicesLock);
    std::shared_ptr<LazyService> found = _services[folder].lock();
    if (!found) _services[folder] = found = std::make_shared<LazyService>(folder);
    return found;
  }

  /// Throws OnlineFailure if the folder can't be used.
  Service& Get() {
    std::lock_guard lock(_lock);
    if (_service) return *_service;
    std::error_code error;
    std::filesystem::create_directories(Folder, error);
    const std::string file = Folder + "/" + EmbeddedService::FileName;
    try {
      SqliteConnection(file).CheckIntegrity();
    } catch (const OnlineDamage& damage) {
      if (IsOfServer(Folder)) throw;
      const std::string copy = fmt::format("{}/{}{}.sqlite", Folder, DamagedCopy, TimeUtils::Source.load()());
      logger.Error("{}: {}. It is renamed to {}", file, damage.what(), copy);
      DeleteFiles(Folder, {DamagedCopy});
      std::filesystem::rename(file, copy, error);
      for (const char* log : {"-wal", "-shm"}) std::filesystem::remove(file + log, error);
    }
    _service = std::make_unique<Service>(AllRequests(Folder),
                                         [file] { return std::make_unique<SqliteConnection>(file); });
    return *_service;
  }

  const std::string Folder;

 private:
  static inline std::mutex _servicesLock;
  /// The services in use, by folder.
  static inline std::map<std::string, std::weak_ptr<LazyService>> _services;

  std::mutex _lock;
  std::unique_ptr<Service> _service;
};

/// Accounts that were never synchronised have no player yet.
constexpr const char* AccountsOfPlayer = "SELECT Id FROM Accounts WHERE coalesce(Player, '') IN (?, '')";

/// Returns the database in the folder. Null if there is none, or if this process uses it.
std::unique_ptr<SqliteConnection> OpenUnused(const std::string& folder) {
  if (LazyService::Find(folder) || !HasFile(folder, EmbeddedService::FileName)) return nullptr;
  return std::make_unique<SqliteConnection>(folder + "/" + EmbeddedService::FileName);
}

/// Returns the database from before the game joined a server, or null.
std::unique_ptr<SqliteConnection> OpenEarlier(const std::string& folder) {
  return IsOfServer(folder) ? nullptr : OpenUnused(folder);
}

/// Deletes the player's accounts in an unused database, and the database once it is empty.
void DeleteAccounts(const std::string& folder, const std::string& player, const std::string& person) {
  const bool isOfServer = IsOfServer(folder);
  {
    const auto data = OpenUnused(folder);
    if (!data) return;
    data->Begin();
    // On a server, the name and the accounts without a player may belong to others.
    const auto accounts = isOfServer
                              ? data->Run("SELECT Id FROM Accounts WHERE Player = ? AND Player <> ''", player)
                              : data->Run(std::string(AccountsOfPlayer) + " OR SocialId = ?", player,
                                          SocialRequests::Find(*data, person));
    for (const OnlineRow& row : accounts) PrivacyRequests::DeleteAccount(*data, folder, row.Text("Id"));
    data->Commit();
    if (isOfServer || !data->Run("SELECT 1 FROM Accounts").empty()) return;
  }
  DeleteFiles(folder, {EmbeddedService::FileName});
  std::error_code error;
  for (const char* kept : {"people", "support", "privacy"}) {
    std::filesystem::remove_all(std::filesystem::path(folder) / kept, error);
  }
}

class EmbeddedLink : public ServiceLink {
 public:
  EmbeddedLink(std::shared_ptr<LazyService> service, std::string run)
      : _service(std::move(service)), _run(std::move(run)) {}

  AnyValue::Map Ask(const std::string& name, const AnyValue::Map& said, const std::string& credentials,
                    std::chrono::seconds timeout) override {
    const auto reply = std::make_shared<Reply>();
    _service->Get().Handle({name, credentials, _run, "", WriteJson(AnyValue(said)),
                            [reply, wait = _wait](int status, std::string body) {
                              std::lock_guard lock(wait->Lock);
                              reply->Status = status;
                              reply->Body = std::move(body);
                              wait->Changed.notify_all();
                            }});
    std::unique_lock lock(_wait->Lock);
    _wait->Changed.wait_for(lock, timeout, [&] { return reply->Status != 0 || IsCancelled(); });
    AnswerTime = TimeUtils::Source.load()();
    if (reply->Status == 0) throw OnlineFailure("there is no answer");
    return Read(reply->Status, reply->Body);
  }
  std::string FilesAddress() const override { return FileAddress(_service->Folder); }

 private:
  struct Reply {
    /// 0 until the service has answered.
    int Status = 0;
    std::string Body;
  };
  /// Outlives this connection if the service answers late.
  struct Wait {
    std::mutex Lock;
    std::condition_variable Changed;
  };

  void Wake() override {
    std::lock_guard lock(_wait->Lock);
    _wait->Changed.notify_all();
  }

  const std::shared_ptr<LazyService> _service;
  const std::string _run;
  const std::shared_ptr<Wait> _wait = std::make_shared<Wait>();
};

}  // namespace

ServiceLink::Factory EmbeddedService::In(const std::string& folder) {
  return [service = LazyService::In(folder)](const std::string& run) {
    return std::make_unique<EmbeddedLink>(service, run);
  };
}

std::string EmbeddedService::ReadGame(const std::string& folder, const std::string& person) {
  const auto data = OpenEarlier(folder);
  if (!data) return "";
  const auto game =
      person.empty()
          ? data->Run("SELECT a.Document FROM Accounts a JOIN AccountDevices d ON d.Account = a.Id")
          : data->Run("SELECT Document FROM Accounts WHERE SocialId = ?",
                      SocialRequests::Find(*data, person));
  return game.empty() ? "" : game[0].Text("Document");
}

std::vector<std::string> EmbeddedService::ReadCopies(const std::string& folder, const std::string& player) {
  std::vector<std::string> copies;
  const auto data = OpenEarlier(folder);
  if (!data) return copies;
  for (const OnlineRow& row : data->Run("SELECT Document FROM Accounts WHERE Player = ?", player))
    copies.push_back(row.Text("Document"));
  return copies;
}

void EmbeddedService::ReleaseGame(const std::string& folder, const std::string& player) {
  const auto data = OpenEarlier(folder);
  if (!data) return;
  data->Begin();
  data->Run("DELETE FROM AccountDevices WHERE Account IN (SELECT Id FROM Accounts WHERE Player = ?)", player);
  // Otherwise the person's name and picture would stay when the game is deleted.
  for (const OnlineRow& row :
       data->Run("SELECT SocialId FROM Accounts WHERE Player = ? AND SocialId IS NOT NULL", player))
    PrivacyRequests::DeletePerson(*data, folder, row.Text("SocialId"));
  data->Run("UPDATE Accounts SET SocialId = NULL WHERE Player = ?", player);
  data->Commit();
}

std::vector<std::pair<std::string, std::string>> EmbeddedService::FindUndeliveredOrders(
    const std::string& folder, const std::string& player) {
  std::vector<std::pair<std::string, std::string>> orders;
  const auto data = OpenEarlier(folder);
  if (!data) return orders;
  // The last step of a delivery marks the goods as consumed.
  for (const OnlineRow& row :
       data->Run(fmt::format("SELECT OrderId, ProductId FROM ShopPayments WHERE Account IN ({}) AND OrderId"
                             " NOT IN (SELECT OrderId FROM ShopGoods WHERE IsConsumed = 1) ORDER BY Time",
                             AccountsOfPlayer),
                 player)) {
    orders.emplace_back(row.Text("OrderId"), row.Text("ProductId"));
  }
  return orders;
}

void EmbeddedService::DeleteEarlierGame(const std::string& folder, const std::string& player) {
  // A damaged database stays, since it may have the only copy of other people's games.
  if (!IsOfServer(folder)) DeleteAccounts(folder, player, "");
}

void EmbeddedService::DeletePersonalFiles(const std::string& folder, const std::string& player,
                                          const std::string& person) {
  DeleteFiles(folder, {DamagedCopy});
  DeleteAccounts(folder, player, person);
}
