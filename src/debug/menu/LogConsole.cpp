/*
 * While the console is active, a log target collects the latest lines and each frame copies them
 * into the label.
 */
#include "debug/menu/LogConsole.h"

#include <spdlog/fmt/ranges.h>
#include <deque>
#include <mutex>

#include "engine/graphics/TextLayout.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/LogControl.h"

/// Receives log lines of all threads.
class LogConsole::Target : public LogTarget {
 public:
  // Runs on the logging thread while OnFrame reads the lines, hence the lock here and in Text.
  void Write(LogLevel, const std::string& logger, std::string_view text) override {
    std::lock_guard lock(_lock);
    _lines.push_back(TextLayout::Escape(fmt::format("{}|{}", logger, text)));
    // With 24 lines shown, the 25th pushes out the oldest.
    if (_lines.size() > LinesShown) _lines.pop_front();
  }
  std::string Text() {
    std::lock_guard lock(_lock);
    return fmt::format("{}", fmt::join(_lines, "\n"));
  }

 private:
  std::mutex _lock;
  std::deque<std::string> _lines;
};

void LogConsole::OnEnable() {
  // A new target each time, so the console starts empty whenever it is enabled.
  _target = std::make_shared<Target>();
  LogControl::AddTarget(_target);
}

void LogConsole::OnDisable() {
  LogControl::RemoveTarget(_target);
}

void LogConsole::OnFrame() {
  Lines->Text = _target->Text();
}
