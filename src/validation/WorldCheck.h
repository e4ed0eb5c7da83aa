#pragma once

#include "app/content/ContentFiles.h"
#include "validation/ContentProblems.h"

/// Checks whether the map still fits the progress of players, which is stored by the positions of worlds and
/// nodes.
struct WorldCheck {
  /// files: content with the bundle; shipped: without it.
  static void Check(const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                    ContentProblems& problems);
};
