#pragma once

#include "ServerProcess.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/player/PlayerData.h"
#include "service/EmbeddedService.h"
#include "service/SqliteConnection.h"

/// A server for a test's devices, with its data in a folder. If GAME_TEST_EMBEDDED is set, there is none, and
/// the devices run the service themselves, with the data in the same folder.
class TestServer : public ServerProcess {
 public:
  TestServer(const std::string& folder, std::string program)
      : ServerProcess(std::move(program), {"--folder", folder, "--address", "127.0.0.1", "--limits", "1000"},
                      "--port"),
        Folder(folder) {}

  /// Returns the address for `OnlineDevice`.
  const std::string& Start() { return getenv("GAME_TEST_EMBEDDED") ? Folder : ServerProcess::Start(); }
  /// The stored documents by account id.
  OrderedMap<std::string, std::shared_ptr<PlayerData>> ReadAccounts() const {
    OrderedMap<std::string, std::shared_ptr<PlayerData>> players;
    SqliteConnection data(Folder + "/" + EmbeddedService::FileName);
    for (const OnlineRow& row : data.Run("SELECT Id, Document FROM Accounts WHERE Document <> ''")) {
      players.Set(row.Text("Id"), JsonHelper::DeserializeObject<PlayerData>(row.Text("Document")));
    }
    return players;
  }

  const std::string Folder;
};
