#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/OrderedMap.h"

/// Loads texts of profiles by name and folder, either from the shipped texts or from files. Missing profiles
/// aren't an error. Subclasses with additional sources override `Load` and `LoadAsync`, which are also used
/// for loading sets and folders.
/// `filePath` is empty or a relative folder that ends with "/". Names have no extension.
class ProfileLoader {
 public:
  using Text = std::optional<std::string>;
  using TextSet = std::vector<Text>;
  using TextMap = OrderedMap<std::string, Text>;

  /// Folder of the resources, relative to the data folder, and this loader's subfolder. Each is empty or ends
  /// with "/".
  std::string PathToResources;
  std::string PathWithinResources;
  std::string FileType = ".json";
  /// Loads through `TextResources::Load`, which also searches the extra folders. If false, reads only the
  /// file in the data folder.
  bool UsesResourcesToLoad = true;

  ProfileLoader() = default;
  ProfileLoader(std::string pathToRes, std::string pathWithinRes, std::optional<std::string> fileType = {},
                bool usesResourcesToLoad = true);
  virtual ~ProfileLoader() = default;

  std::string GetAssetPath() const { return PathToResources + PathWithinResources; }
  std::string GetApplicationPath() const;

  virtual void CreateDirectory(const std::string& dir);
  virtual void Save(const std::string& fileName, const std::string& filePath, const std::string& data);
  /// Also deletes the .meta sidecar file.
  virtual void Delete(const std::string& fileName, const std::string& filePath);

  virtual Text Load(const std::string& fileName, const std::string& filePath);
  /// Optional. If it returns false, `LoadAsync` loads shipped texts synchronously when called on the main
  /// thread.
  static inline std::function<bool()> AllowsAsyncLoading;
  /// Any thread. Files are read immediately. Shipped texts are normally loaded later, on the main thread.
  virtual void LoadAsync(const std::string& fileName, const std::string& filePath,
                         std::function<void(Text)> callback);

  /// In the order of the names. Missing texts are empty.
  TextSet LoadSet(const std::vector<std::string>& fileNames, const std::string& filePath);
  void LoadSetAsync(const std::vector<std::string>& fileNames, const std::string& filePath,
                    std::function<void(TextSet)> callback);

  /// Throws if the folder doesn't exist.
  std::vector<std::filesystem::path> GetAllFilesInDirectory(const std::string& path) const;
  TextMap LoadAllInDirectory(const std::string& path);
  void LoadAllInDirectoryAsync(const std::string& path, std::function<void(TextMap)> callback);
  /// Implements `LoadAllInDirectoryAsync`: loads the texts in sequence and adds them to `loaded`. The loader
  /// must exist until the callback.
  void RecursiveLoadAsync(std::vector<std::string> fileNames, const std::string& filePath,
                          std::function<void(TextMap)> callback, std::shared_ptr<TextMap> loaded = nullptr);

 private:
  std::string PathOf(const std::string& fileName, const std::string& filePath) const;
  std::vector<std::string> NamesInDirectory(const std::string& path) const;
};
