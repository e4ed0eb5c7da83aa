/*
 * Offers one logging method per level, each of which forwards its arguments to `Format`. That
 * checks the level, builds the text and gives it to `Write`, which sends it to the targets.
 */
#pragma once

#include <spdlog/fmt/fmt.h>

#include <string>
#include <string_view>
#include <utility>

// The order matters: `IsOn` compares the levels as numbers, so `Off` as the minimum silences all
// levels before it.
enum class LogLevel { Trace = 0, Debug, Info, Warn, Error, Fatal, Off };

/// A named, thread-safe logger. Declare one in each file that logs:
/// `const Logger logger("LevelSession");`, then call `logger.Warn("no preset for {0}", id);`
/// Calls below the current level (see LogControl.h) aren't formatted.
class Logger {
 public:
  explicit Logger(std::string name) : _name(std::move(name)) {}

  bool IsOn(LogLevel level) const;
  // Takes finished text, so braces in it have no meaning. Checks the level itself, because it can
  // be called directly.
  void Write(LogLevel level, std::string_view text) const;

  // The format text is checked against the argument types at compile time, so it must be a
  // constant.
  template <class... Args>
  void Trace(fmt::format_string<Args...> text, Args&&... args) const {
    Format(LogLevel::Trace, text, std::forward<Args>(args)...);
  }
  template <class... Args>
  void Debug(fmt::format_string<Args...> text, Args&&... args) const {
    Format(LogLevel::Debug, text, std::forward<Args>(args)...);
  }
  template <class... Args>
  void Info(fmt::format_string<Args...> text, Args&&... args) const {
    Format(LogLevel::Info, text, std::forward<Args>(args)...);
  }
  template <class... Args>
  void Warn(fmt::format_string<Args...> text, Args&&... args) const {
    Format(LogLevel::Warn, text, std::forward<Args>(args)...);
  }
  template <class... Args>
  void Error(fmt::format_string<Args...> text, Args&&... args) const {
    Format(LogLevel::Error, text, std::forward<Args>(args)...);
  }
  template <class... Args>
  void Fatal(fmt::format_string<Args...> text, Args&&... args) const {
    Format(LogLevel::Fatal, text, std::forward<Args>(args)...);
  }
  const std::string& Name() const { return _name; }

 private:
  template <class... Args>
  void Format(LogLevel level, fmt::format_string<Args...> text, Args&&... args) const {
    // Skips only the formatting. The caller's argument expressions are evaluated even if the level
    // is off.
    if (IsOn(level)) Write(level, fmt::format(text, std::forward<Args>(args)...));
  }
  std::string _name;
};
