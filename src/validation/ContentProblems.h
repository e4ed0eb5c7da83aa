#pragma once

#include <string>
#include <vector>

/// Problems found in content, as messages for its authors.
struct ContentProblems {
  /// Content with errors isn't published.
  std::vector<std::string> Errors;
  /// Valid, but perhaps not as intended.
  std::vector<std::string> Warnings;
};
