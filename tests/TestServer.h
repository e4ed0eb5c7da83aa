#pragma once

#include "ServerProcess.h"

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

  const std::string Folder;
};
