#pragma once

#include <optional>
#include <string>
#include <vector>

/// Texts shipped with the game. Set the data folder at the start, before anything is loaded. Extra folders
/// take precedence.
class TextResources {
 public:
  static void SetFolder(std::string dataFolder, std::vector<std::string> extraFolders = {});
  static std::string Folder();
  /// Returns the location of a path below the data folder.
  static std::string PathOf(const std::string& path);
  /// Reads a text file. The path has no extension, for example "Data/Localizations/English/English". "Data/"
  /// refers to the extra folders, then to the data folder. Returns nothing if there is no such file. Any
  /// thread.
  static std::optional<std::string> Load(const std::string& path);
  /// Looks for the text in these folders, in their order. The path is relative to them and has no extension.
  static std::optional<std::string> LoadFrom(const std::vector<std::string>& folders,
                                             const std::string& path);
  /// Reads a regular file completely, from any folder.
  static std::optional<std::string> ReadFile(const std::string& path);
  /// For tools that edit shipped texts. Throws if writing fails.
  static void WriteFile(const std::string& path, std::string_view text);
};
