#pragma once

#include <string>
#include <vector>

/// Problems in content, each with its file, the place in it and the reason.
struct ContentProblems {
  /// Players would notice each of these.
  std::vector<std::string> Errors;
  /// Works as specified, but perhaps not as intended.
  std::vector<std::string> Warnings;
};
