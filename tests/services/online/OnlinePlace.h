#pragma once

#include "DeviceProcess.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/player/PlayerData.h"
#include "sdk/online/OnlineClient.h"
#include "service/SqliteConnection.h"

/// The online service of a test's devices: a server, or a folder that they share.
class OnlinePlace {
 public:
  /// server: the program, which is started for the folder. Empty: the devices share the folder.
  explicit OnlinePlace(std::string folder, std::string server = "")
      : _folder(std::move(folder)), _server(std::move(server)) {}
  ~OnlinePlace() { Stop(); }
  OnlinePlace(const OnlinePlace&) = delete;
  OnlinePlace& operator=(const OnlinePlace&) = delete;

  const std::string& Folder() const { return _folder; }
  /// For `OnlineDevice`. Starts the server if necessary.
  std::string Start() {
    if (_server.empty()) return _folder;
    if (_process != 0) return _address;
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    // Again on the same port, since the devices know it.
    const std::string port =
        _address.empty() ? "0" : std::to_string(std::atoi(&_address[_address.rfind(':') + 1]));
    _process = fork();
    if (_process == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      dup2(ends[1], STDOUT_FILENO);
      execl(_server.c_str(), "server", "--folder", _folder.c_str(), "--http", port.c_str(), "--limits",
            "1000", nullptr);
      _exit(1);
    }
    close(ends[1]);
    FILE* const output = fdopen(ends[0], "r");
    char line[256] = "";
    constexpr const char* mark = "--online ";
    while (fgets(line, sizeof line, output) && !strstr(line, mark)) continue;
    fclose(output);
    const char* const found = strstr(line, mark);
    if (!found) throw std::runtime_error("the server doesn't start");
    _address = std::string(found + strlen(mark), strcspn(found, "\n") - strlen(mark));
    return _address;
  }
  /// Kills the server. Its folder can then be copied or replaced.
  void Stop() {
    if (_process == 0) return;
    kill(_process, SIGKILL);
    waitpid(std::exchange(_process, 0), nullptr, 0);
  }
  void Restart() {
    Stop();
    Start();
  }
  /// The stored documents by account id.
  OrderedMap<std::string, std::shared_ptr<PlayerData>> ReadAccounts() const {
    OrderedMap<std::string, std::shared_ptr<PlayerData>> players;
    const auto read = [&players](OnlineDatabase& data) {
      for (const OnlineRow& row : data.Run("SELECT Id, Document FROM Accounts WHERE Document <> ''")) {
        players.Set(row.Text("Id"), JsonHelper::DeserializeObject<PlayerData>(row.Text("Document")));
      }
    };
    if (_server.empty()) {
      FolderReader(_folder).Read(read);
    } else {
      SqliteConnection data(_folder + "/service.sqlite");
      read(data);
    }
    return players;
  }

 private:
  /// Reads the database of a shared folder.
  struct FolderReader {
    explicit FolderReader(const std::string& folder) : Store(folder) {}
    void Read(std::function<void(OnlineDatabase&)> read) {
      struct Client : OnlineClient {
        using OnlineClient::OnlineClient, OnlineClient::Send;
      } client(Store);
      client.Send("Read", std::move(read), nullptr);
      Store.WaitUntilIdle(std::chrono::minutes(1));
    }
    OnlineStore Store;
  };

  const std::string _folder, _server;
  std::string _address;
  pid_t _process = 0;
};
