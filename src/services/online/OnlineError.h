#pragma once

#include <functional>
#include <string>

/// Reason for a failure.
struct OnlineError {
  std::string Text;
  /// There was no response, so the request may have been executed.
  bool MayHaveArrived = false;

  operator const std::string&() const { return Text; }
};

/// Also accepts functions with a text parameter, which receive `Text`.
using ErrorAction = std::function<void(const OnlineError& error)>;
