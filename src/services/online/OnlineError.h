#pragma once

#include <functional>
#include <string>

/// Why something wasn't done.
struct OnlineError {
  std::string Text;
  /// No answer came, so it may have been done all the same.
  bool MayHaveArrived = false;

  operator const std::string&() const { return Text; }
};

/// An action that takes only a text will do.
using ErrorAction = std::function<void(const OnlineError& error)>;
