#pragma once

#include "app/content/ContentFiles.h"
#include "validation/ContentProblems.h"

/// Checks whether the store's files, which refer to each other, fit together.
struct StoreCheck {
  /// files: content with the bundle; shipped: without it.
  static void Check(const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                    ContentProblems& problems);
};
