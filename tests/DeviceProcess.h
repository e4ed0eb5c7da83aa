#pragma once

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

/// A device that runs in its own process, executes the commands it receives and answers each one with a line.
class DeviceProcess {
 public:
  /// The program sends a line when it is ready, and one answer for each command.
  explicit DeviceProcess(std::vector<std::string> arguments) {
    int in[2], out[2];
    // Close-on-exec: other device processes must not inherit these pipes.
    if (pipe2(in, O_CLOEXEC) != 0 || pipe2(out, O_CLOEXEC) != 0) throw std::runtime_error("no pipes");
    _process = fork();
    if (_process == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      dup2(in[0], Input);
      dup2(out[1], Output);
      std::vector<char*> texts;
      for (std::string& argument : arguments) texts.push_back(argument.data());
      texts.push_back(nullptr);
      execv("/proc/self/exe", texts.data());
      _exit(1);
    }
    close(in[0]);
    close(out[1]);
    _toDevice = in[1];
    _fromDevice = fdopen(out[0], "r");
    Listen();
  }
  ~DeviceProcess() { Kill(); }
  DeviceProcess(const DeviceProcess&) = delete;

  /// Sends a command and returns the answer. Empty if the process has ended.
  std::string Tell(const std::string& word) {
    if (write(_toDevice, (word + "\n").c_str(), word.size() + 1) < 0) return "";
    return Listen();
  }
  /// Sends the command until the wanted answer arrives, at most 21 times, because the device may still be
  /// working.
  std::string RepeatUntil(const std::string& wanted, const std::string& word) {
    std::string answer = Tell(word);
    for (int i = 0; i < 20 && answer != wanted; ++i) answer = Tell(word);
    return answer;
  }
  /// Stops the process until `Resume`, for example while its files are copied.
  void Pause() {
    kill(_process, SIGSTOP);
    waitpid(_process, nullptr, WUNTRACED);
  }
  void Resume() { kill(_process, SIGCONT); }
  /// Returns the last line that the device sent. Empty if the process had ended by itself.
  std::string Kill() {
    if (_process == 0) return "";
    kill(_process, SIGKILL);
    int status = 0;
    waitpid(std::exchange(_process, 0), &status, 0);
    while (!Listen().empty()) continue;
    close(_toDevice);
    fclose(_fromDevice);
    return WIFSIGNALED(status) ? _last : "";
  }

  // Functions for the device's own process.

  static void Answer(const std::string& text) {
    if (write(Output, (text + "\n").c_str(), text.size() + 1) < 0) _exit(1);
  }
  /// Reads a command. Returns an empty text after the timeout; a negative timeout waits forever.
  static std::string ReadWord(int milliseconds) {
    pollfd waiting{Input, POLLIN, 0};
    if (poll(&waiting, 1, milliseconds) <= 0) return "";
    std::string word;
    char sign = 0;
    while (read(Input, &sign, 1) == 1 && sign != '\n') word += sign;
    // The test process has ended.
    if (sign != '\n') _exit(0);
    return word;
  }

 private:
  static constexpr int Input = 200, Output = 201;

  std::string Listen() {
    char line[4096] = "";
    if (!fgets(line, sizeof line, _fromDevice)) return "";
    return _last = std::string(line, strcspn(line, "\n"));
  }

  pid_t _process = 0;
  int _toDevice = -1;
  FILE* _fromDevice = nullptr;
  std::string _last;
};
