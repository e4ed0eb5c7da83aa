#pragma once

#include <optional>
#include <string>
#include <vector>

/// The texts shipped with the game, below its data folder. Start-up tells the folder, before anything is
/// loaded; extra folders are looked through first.
class TextResources {
 public:
  static void SetFolder(std::string dataFolder, std::vector<std::string> extraFolders = {});
  static std::string Folder();
  /// Where a path below the data folder lies on the disk.
  static std::string PathOf(const std::string& path);
  /// The text at a path without extension, such as "Data/Localizations/English/English", or nothing. "Data/"
  /// is the data folder itself. Any thread.
  static std::optional<std::string> Load(const std::string& path);
  /// The same below the first of these folders that has it.
  static std::optional<std::string> LoadFrom(const std::vector<std::string>& folders,
                                             const std::string& path);
  /// The whole file, wherever it is.
  static std::optional<std::string> ReadFile(const std::string& path);
  /// For tools that edit the shipped texts. Throws when the disk refuses.
  static void WriteFile(const std::string& path, std::string_view text);
};
