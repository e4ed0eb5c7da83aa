#pragma once

#include <filesystem>

#include "validation/ContentProblems.h"

class Engine;

/// Checks the data files that can't be replaced by downloads. Most errors are logged by the code that reads
/// the files.
struct ShippedFiles {
  /// Reads all JSON files of the folder that can't be downloaded. Keys of sounds and effects are only checked
  /// if the folder contains the game's list of sounds.
  static ContentProblems Check(Engine& game, const std::filesystem::path& folder);
};
