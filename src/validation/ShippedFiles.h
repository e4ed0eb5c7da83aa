#pragma once

#include <filesystem>

#include "validation/ContentProblems.h"

class Engine;

/// The data files that only come with the game. What is wrong in a file is mostly logged by its reader.
struct ShippedFiles {
  /// Reads each template, scene, rig and animator of the folder. Keys of sounds and effects are checked if
  /// the folder has the list of the game's sounds.
  static ContentProblems Check(Engine& game, const std::filesystem::path& folder);
};
