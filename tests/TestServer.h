#pragma once

#include "DeviceProcess.h"
#include "framework/profiles/JsonHelper.h"
#include "meta/player/PlayerData.h"
#include "service/SqliteConnection.h"

/// A server for a test's devices.
class TestServer {
 public:
  /// server: the program, which is started for the folder.
  TestServer(std::string folder, std::string server)
      : _folder(std::move(folder)), _server(std::move(server)) {}
  ~TestServer() { Stop(); }
  TestServer(const TestServer&) = delete;
  TestServer& operator=(const TestServer&) = delete;

  const std::string& Folder() const { return _folder; }
  /// For `OnlineDevice`. Starts the server if necessary.
  std::string Start() {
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
    SqliteConnection data(_folder + "/service.sqlite");
    for (const OnlineRow& row : data.Run("SELECT Id, Document FROM Accounts WHERE Document <> ''")) {
      players.Set(row.Text("Id"), JsonHelper::DeserializeObject<PlayerData>(row.Text("Document")));
    }
    return players;
  }

 private:
  const std::string _folder, _server;
  std::string _address;
  pid_t _process = 0;
};
