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

/// Functions that take only the text can be used, too.
using ErrorAction = std::function<void(const OnlineError& error)>;
