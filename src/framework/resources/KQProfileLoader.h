#pragma once

#include <atomic>

#include "framework/resources/ProfileLoader.h"

/// What was downloaded since the game was shipped.
class IDownloadedContent {
 public:
  virtual ~IDownloadedContent() = default;
  /// The text at a path such as "Data/LiveOps/AnalyticsEventService.json", or nothing. Any thread.
  virtual std::optional<std::string> LoadContent(const std::string& path) = 0;
};

/// Finds every profile and text table of the game: among what was downloaded, then among the shipped ones.
class KQProfileLoader : public ProfileLoader {
 public:
  /// False: the shipped texts only.
  static inline std::atomic<bool> IsEnabled = true;
  /// Set by the service that downloads, which takes itself out before it ends.
  static inline std::atomic<IDownloadedContent*> Downloads = nullptr;

  explicit KQProfileLoader(std::string pathToRes = "", std::string pathWithinRes = "Data/",
                           std::optional<std::string> fileType = {}, bool usesResourcesToLoad = true)
      : ProfileLoader(std::move(pathToRes), std::move(pathWithinRes), std::move(fileType),
                      usesResourcesToLoad) {}
  /// The one that everybody shares who needs no folder of its own.
  static const std::shared_ptr<KQProfileLoader>& Shared();

  Text Load(const std::string& fileName, const std::string& filePath) override;
  /// Downloaded texts arrive at once, on the calling thread.
  void LoadAsync(const std::string& fileName, const std::string& filePath,
                 std::function<void(Text)> callback) override;
  Text LoadDlc(const std::string& fileName, const std::string& filePath) const;

  // For tools that write content which is later offered as a download: their copies lie in a folder beside
  // the shipped texts. The game itself never looks there.

  /// `Save` changes the copy where there is one, and `Delete` takes it too.
  bool IsEditorToolsMode = false;
  /// Whether this checkout works on downloads of that kind, and leaves what is shipped alone.
  static inline std::function<bool(const std::string& kind)> IsDLCMode;

  void Save(const std::string& fileName, const std::string& filePath, const std::string& data) override;
  void Delete(const std::string& fileName, const std::string& filePath) override;
  std::string MakeLocalDlcPath(const std::string& fileName, const std::string& filePath) const;
  Text GetLocalDlcFile(const std::string& fileName, const std::string& filePath) const;
  /// The copy, or else what is shipped.
  Text LoadUsingEditorMode(const std::string& fileName, const std::string& filePath);
  /// Only where there is a copy. False: the shipped text has to be changed as well.
  bool OverwriteLocalDlcFile(const std::string& fileName, const std::string& filePath,
                             const std::string& data) const;
  void CreateLocalDlcFile(const std::string& fileName, const std::string& filePath,
                          const std::string& data) const;
  /// False: there was none.
  bool DeleteLocalDlcFile(const std::string& fileName, const std::string& filePath) const;
  Text GetInBuildFile(const std::string& fileName, const std::string& filePath);
  void SaveInBuildFile(const std::string& fileName, const std::string& filePath, const std::string& data);
};
