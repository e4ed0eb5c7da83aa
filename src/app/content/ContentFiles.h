#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// Data files that downloads can replace. Reads each file like the game does. Paths are relative to the data
/// folder, such as "Universes/World_sunny-pier.json". Any thread, after the converters were registered.
class ContentFiles {
 public:
  /// Returns the text of a file, or nothing.
  using Source = std::function<std::optional<std::string>(const std::string& path)>;

  struct Reading {
    /// False if the game can't use the file.
    bool IsGood = false;
    /// Null for files without an object, such as texts.
    std::shared_ptr<const Describable> Content;
  };

  /// Returns whether the game looks for this file among its downloads.
  static bool CanBeDownloaded(const std::string& path);
  /// Returns the names that `CanBeDownloaded` accepts, such as "Universes/World_*.json".
  static std::vector<std::string> ListDownloadableNames();
  /// To read a level, `files` must also contain its catalogue entry.
  static Reading Read(const std::string& path, const Source& files);

  /// Returns the downloaded files that must not replace shipped ones, for example unreadable files or a world
  /// with a missing level.
  static std::set<std::string> FindUnusable(const std::vector<std::string>& paths, const Source& downloaded);
};
