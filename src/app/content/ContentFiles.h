#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/core/Fields.h"

/// The data files that downloads can replace, each read as the game reads it. Paths are relative to the data
/// folder, such as "Universes/World_sunny-pier.json". Any thread, once the converters are registered.
class ContentFiles {
 public:
  /// Gives the text of a file; nothing when there is none.
  using Source = std::function<std::optional<std::string>(const std::string& path)>;

  struct Reading {
    /// False: the game can't use the file. The log says why.
    bool IsGood = false;
    /// Null for files that hold no object, such as texts.
    std::shared_ptr<const Describable> Content;
  };

  /// Whether games look for this file among what they downloaded.
  static bool CanBeDownloaded(const std::string& path);
  /// A level needs its entry, which comes from the same source.
  static Reading Read(const std::string& path, const Source& files);

  /// The downloaded files that must not replace the shipped ones: those that can't be read, and those of the
  /// catalogue that would leave the player stuck, such as a world with a missing level.
  static std::set<std::string> FindUnusable(const std::vector<std::string>& paths, const Source& downloaded);
};
