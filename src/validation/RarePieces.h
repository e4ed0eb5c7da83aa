#pragma once

#include <vector>

#include "app/content/ContentFiles.h"
#include "liveops/events/ContentReferences.h"

/// Finds missions for pieces that are rare in the first world, or for more moves than its levels have: new
/// players would make no progress.
struct RarePieces {
  /// files: the worlds and levels.
  static std::vector<ContentReferences::Finding> Find(const Describable& event,
                                                      const ContentFiles::Source& files);
};
