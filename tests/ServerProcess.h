#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

/// The program `server`. The destructor kills it.
class ServerProcess {
 public:
  /// options: for the program, except the port.
  /// portOption: "--port", or "--http" for plain HTTP.
  explicit ServerProcess(std::string program, std::vector<std::string> options,
                         std::string portOption = "--http")
      : _program(std::move(program)), _options(std::move(options)), _portOption(std::move(portOption)) {}
  ~ServerProcess() {
    Kill();
    close(_reserved);
  }
  ServerProcess(const ServerProcess&) = delete;
  ServerProcess& operator=(const ServerProcess&) = delete;

  /// Starts the server, unless it runs already. Returns its address for games, which never changes.
  const std::string& Start() {
    if (_process != 0) return _address;
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    std::vector<std::string> words = {"server", _portOption, std::to_string(Port())};
    words.insert(words.end(), _options.begin(), _options.end());
    std::vector<char*> texts;
    for (std::string& word : words) texts.push_back(word.data());
    texts.push_back(nullptr);
    _process = fork();
    if (_process == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      dup2(ends[1], STDOUT_FILENO);
      execv(_program.c_str(), texts.data());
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
  void Kill() {
    if (_process == 0) return;
    kill(_process, SIGKILL);
    waitpid(std::exchange(_process, 0), nullptr, 0);
  }
  /// Returns false if the server has crashed.
  bool IsRunning() {
    if (_process != 0 && waitpid(_process, nullptr, WNOHANG) != 0) _process = 0;
    return _process != 0;
  }
  pid_t Id() const { return _process; }
  int Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(_reserved, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
  }

 private:
  /// Returns a socket that keeps a free port for the server, also while the server isn't running. It never
  /// listens, so that the server can.
  static int ReservePort() {
    const int reserved = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), isShared = 1;
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    setsockopt(reserved, SOL_SOCKET, SO_REUSEADDR, &isShared, sizeof isShared);
    if (bind(reserved, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
      throw std::runtime_error("no free port");
    return reserved;
  }

  const int _reserved = ReservePort();
  const std::string _program;
  const std::vector<std::string> _options;
  const std::string _portOption;
  std::string _address;
  pid_t _process = 0;
};
