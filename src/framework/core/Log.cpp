/*
 * Passes log lines to a shared list of targets. `Logger::Write` drops lines below the global
 * minimum level, takes a copy of the list under the lock and then calls each target. The console
 * is added whenever the list is found empty.
 */
#include "framework/core/Log.h"

#include <atomic>
#include <mutex>
#include <vector>

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include "framework/core/LogControl.h"

namespace {

// Until `SetMinimumLevel` is called, only errors and worse are written.
std::atomic<LogLevel> minimumLevel{LogLevel::Error};
std::mutex targetsLock;
std::vector<std::shared_ptr<LogTarget>> targets;

/// Writes log lines to the terminal.
class ConsoleTarget : public LogTarget {
 public:
  ConsoleTarget()
      : _out(std::make_shared<spdlog::logger>("", std::make_shared<spdlog::sinks::stderr_color_sink_mt>())) {
    // spdlog's default level would drop trace and debug lines that `IsOn` has let through.
    _out->set_level(spdlog::level::trace);
    _out->set_pattern("%H:%M:%S.%e %^%L%$ %v");
  }
  void Write(LogLevel level, const std::string& logger, std::string_view text) override {
    // The cast relies on `LogLevel` having the same order and numbers as spdlog's levels.
    _out->log(static_cast<spdlog::level::level_enum>(level), "{}|{}", logger, text);
  }

 private:
  std::shared_ptr<spdlog::logger> _out;
};

std::vector<std::shared_ptr<LogTarget>> CurrentTargets() {
  std::lock_guard lock(targetsLock);
  if (targets.empty()) targets.push_back(LogControl::Console());
  // Returns a copy, so targets run without the lock and may themselves log or remove targets.
  return targets;
}

}  // namespace

bool Logger::IsOn(LogLevel level) const {
  return level >= minimumLevel.load(std::memory_order_relaxed);
}

void Logger::Write(LogLevel level, std::string_view text) const {
  if (!IsOn(level)) return;
  for (const auto& target : CurrentTargets()) target->Write(level, _name, text);
}

void LogControl::SetMinimumLevel(LogLevel level) {
  minimumLevel = level;
}
LogLevel LogControl::MinimumLevel() {
  return minimumLevel;
}

std::shared_ptr<LogTarget> LogControl::Console() {
  static const auto console = std::make_shared<ConsoleTarget>();
  return console;
}

void LogControl::AddTarget(std::shared_ptr<LogTarget> target) {
  // Adds the console first if there is no target yet, as the new one would otherwise replace it.
  // Must precede the lock, which it takes itself and which isn't recursive.
  CurrentTargets();
  std::lock_guard lock(targetsLock);
  targets.push_back(std::move(target));
}

void LogControl::RemoveTarget(const std::shared_ptr<LogTarget>& target) {
  std::lock_guard lock(targetsLock);
  std::erase(targets, target);
}
