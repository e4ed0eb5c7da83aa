#pragma once

#include <string>
#include <vector>

#include "app/content/ContentFiles.h"
#include "validation/ContentProblems.h"

/// Checks a message that starts an event.
struct MessageCheck {
  /// events: ids of all events; files: their files.
  static ContentProblems Check(const std::string& message, const std::vector<std::string>& events,
                               const ContentFiles::Source& files);
};
