#pragma once

#include "ServerProcess.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/player/PlayerData.h"
#include "service/EmbeddedService.h"
#include "service/SqliteConnection.h"

/// A server for a test's devices, with its data in a folder.
class TestServer : public ServerProcess {
 public:
  TestServer(const std::string& folder, std::string program)
      : ServerProcess(std::move(program), {"--folder", folder, "--limits", "1000"}), Folder(folder) {}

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
