#pragma once

#include <optional>
#include <string>

/// The texts shipped with the game, below its data folder. Start-up tells the folder, before anything is
/// loaded.
class TextResources {
 public:
  static void SetFolder(std::string dataFolder);
  static std::string Folder();
  /// Where a path below the data folder lies on the disk.
  static std::string PathOf(const std::string& path);
  /// The text at a path without extension, such as "Data/Localizations/English/English", or nothing. "Data/"
  /// is the data folder itself. Any thread.
  static std::optional<std::string> Load(const std::string& path);
  /// The whole file, wherever it is.
  static std::optional<std::string> ReadFile(const std::string& path);
  /// For tools that edit the shipped texts. Throws when the disk refuses.
  static void WriteFile(const std::string& path, std::string_view text);
};
