#pragma once

#include "app/content/ContentFiles.h"
#include "validation/ContentProblems.h"

class LiveOpsEventProfile;

/// Checks whether the store's files, which refer to each other, fit together.
struct StoreCheck {
  /// files: content with the bundle; shipped: without it.
  static void Check(const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                    ContentProblems& problems);
  /// Checks the store during an event, whose Variables replace some of the files.
  static void CheckDuring(const LiveOpsEventProfile& event, const std::string& path,
                          const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                          ContentProblems& problems);
};
