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
};
