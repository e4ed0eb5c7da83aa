#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"

/// Finds the text of a profile by its name and folder, among the shipped texts or among files. Each owner of
/// profiles has its own loader. A missing profile is no error; a subclass that looks elsewhere first
/// overrides `Load` and `LoadAsync`, and every set and folder follows.
///
/// `filePath` is a relative folder with a "/" at its end, or empty; names have no extension.
class ProfileLoader {
 public:
  using Text = std::optional<std::string>;
  using TextSet = std::vector<Text>;
  using TextMap = OrderedMap<std::string, Text>;

  /// The folder of the resources, relative to the data folder, and this loader's folder in it; each ends with
  /// "/".
  std::string PathToResources;
  std::string PathWithinResources;
  std::string FileType = ".json";
  /// Reads the shipped texts, not files.
  bool UsesResourcesToLoad = true;

  ProfileLoader() = default;
  ProfileLoader(std::string pathToRes, std::string pathWithinRes, std::optional<std::string> fileType = {},
                bool usesResourcesToLoad = true);
  virtual ~ProfileLoader() = default;

  std::string GetAssetPath() const { return PathToResources + PathWithinResources; }
  std::string GetApplicationPath() const;

  virtual void CreateDirectory(const std::string& dir);
  virtual void Save(const std::string& fileName, const std::string& filePath, const std::string& data);
  /// Also deletes what editors keep beside the file.
  virtual void Delete(const std::string& fileName, const std::string& filePath);

  virtual Text Load(const std::string& fileName, const std::string& filePath);
  /// Asked on the main thread. If it answers false, LoadAsync loads shipped texts at once there. Empty:
  /// always asynchronous.
  static inline std::function<bool()> AllowsAsyncLoading;
  /// Any thread. Shipped texts arrive on the main thread in a later frame, files at once. The loader must
  /// outlive the load of a set or folder.
  virtual void LoadAsync(const std::string& fileName, const std::string& filePath,
                         std::function<void(Text)> callback);

  /// In the order of the names, with nothing for a missing one.
  TextSet LoadSet(const std::vector<std::string>& fileNames, const std::string& filePath);
  void LoadSetAsync(const std::vector<std::string>& fileNames, const std::string& filePath,
                    std::function<void(TextSet)> callback);

  /// Throws when there is no such folder.
  std::vector<std::filesystem::path> GetAllFilesInDirectory(const std::string& path) const;
  TextMap LoadAllInDirectory(const std::string& path);
  void LoadAllInDirectoryAsync(const std::string& path, std::function<void(TextMap)> callback);
  /// One after another, added to what is loaded already.
  void RecursiveLoadAsync(std::vector<std::string> fileNames, const std::string& filePath,
                          std::function<void(TextMap)> callback, std::shared_ptr<TextMap> loaded = nullptr);

 private:
  std::string PathOf(const std::string& fileName, const std::string& filePath) const;
  std::vector<std::string> NamesInDirectory(const std::string& path) const;
};
