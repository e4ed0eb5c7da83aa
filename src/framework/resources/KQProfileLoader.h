#pragma once

#include <atomic>

#include "framework/resources/ProfileLoader.h"

/// Content downloaded after the installation.
class IDownloadedContent {
 public:
  virtual ~IDownloadedContent() = default;
  /// Returns the text of a path such as "Data/LiveOps/AnalyticsEventService.json", or nothing. Any thread.
  virtual std::optional<std::string> LoadContent(const std::string& path) = 0;
};

/// Loads profiles and text tables. Downloaded files take precedence over shipped ones.
class KQProfileLoader : public ProfileLoader {
 public:
  /// If false, only shipped texts are used.
  static inline std::atomic<bool> IsEnabled = true;
  /// Set by the download service, which removes itself before it is destroyed.
  static inline std::atomic<IDownloadedContent*> Downloads = nullptr;

  explicit KQProfileLoader(std::string pathToRes = "", std::string pathWithinRes = "Data/",
                           std::optional<std::string> fileType = {}, bool usesResourcesToLoad = true)
      : ProfileLoader(std::move(pathToRes), std::move(pathWithinRes), std::move(fileType),
                      usesResourcesToLoad) {}
  /// Shared instance for all callers that don't need their own folder.
  static const std::shared_ptr<KQProfileLoader>& Shared();

  Text Load(const std::string& fileName, const std::string& filePath) override;
  /// Downloaded texts are returned immediately, on the calling thread.
  void LoadAsync(const std::string& fileName, const std::string& filePath,
                 std::function<void(Text)> callback) override;
  Text LoadDlc(const std::string& fileName, const std::string& filePath) const;

  // Mostly for tools that edit downloadable content: their copies are in a separate folder, which the game
  // never reads.

  /// If true, `Save` uses `OverwriteLocalDlcFile`, and `Delete` also deletes the copy.
  bool IsEditorToolsMode = false;
  /// Returns whether tools edit the downloadable copies instead of the shipped files, for a kind of file such
  /// as "Levels".
  static inline std::function<bool(const std::string& kind)> IsDLCMode;

  void Save(const std::string& fileName, const std::string& filePath, const std::string& data) override;
  void Delete(const std::string& fileName, const std::string& filePath) override;
  std::string MakeLocalDlcPath(const std::string& fileName, const std::string& filePath) const;
  Text GetLocalDlcFile(const std::string& fileName, const std::string& filePath) const;
  /// Returns the copy, or else the shipped text.
  Text LoadUsingEditorMode(const std::string& fileName, const std::string& filePath);
  /// Overwrites the copy, if there is one. Returns true if that is enough, and false if the shipped text must
  /// also be saved, because there is no copy or `IsDLCMode` is off for levels.
  bool OverwriteLocalDlcFile(const std::string& fileName, const std::string& filePath,
                             const std::string& data) const;
  void CreateLocalDlcFile(const std::string& fileName, const std::string& filePath,
                          const std::string& data) const;
  /// Returns false if there was no copy.
  bool DeleteLocalDlcFile(const std::string& fileName, const std::string& filePath) const;
  Text GetInBuildFile(const std::string& fileName, const std::string& filePath);
  void SaveInBuildFile(const std::string& fileName, const std::string& filePath, const std::string& data);
};
