#pragma once

#include "app/content/ContentFiles.h"
#include "validation/ContentProblems.h"

/// Checks whether the map fits the bundle's levels and the progress of players, which is stored by the
/// positions of worlds and nodes.
struct WorldCheck {
  /// files: content with the bundle; shipped: without it; bundled: paths of the bundle's files.
  static void Check(const ContentFiles::Source& files, const ContentFiles::Source& shipped,
                    const std::set<std::string>& bundled, ContentProblems& problems);
  /// Returns the paths of the first world's levels.
  static std::vector<std::string> ListFirstLevels(const ContentFiles::Source& files);
};
