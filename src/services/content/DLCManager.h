#pragma once

#include <atomic>
#include <deque>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "framework/core/Signal.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "services/content/ContentFolder.h"

class DownloadsClient;
class HttpClient;

/// Keeps the game's content in sync with the service. A sync downloads and unpacks new bundles on other
/// threads. The game uses the old content until `PromoteDLC` installs the new one. Main thread only, except
/// for `LoadContent`.
class DLCManager : public IDownloadedContent {
 public:
  using Callback = std::function<void()>;
  /// Applies a change, if any, and then calls back.
  using Responder = std::function<void(bool didChange, Callback done)>;

  static constexpr const char* DLCStatusPending = "Waiting To Promote";
  static constexpr const char* DLCStatusDownloading = "Downloading from the Server";
  static constexpr const char* DLCStatusSynced = "Synced";
  static constexpr const char* DLCStatusWaiting = "Waiting To Sync";

  /// The content is stored in a subfolder of the persistent folder.
  DLCManager(const std::string& persistentFolder, DownloadsClient& service, HttpClient& network);
  ~DLCManager() override;

  static bool IsDisabled();
  /// Cleans up the installed content and makes it available. Until then, the game only uses shipped content.
  void InitializeCritical();
  /// Starts the first sync without waiting for it.
  void InitializeNonCritical();

  /// Calls back at the end, whatever the result, or immediately if no sync can be started.
  void Sync(Callback callback);
  bool IsReadyToPromote() const { return _hasPendingPromotion && _downloadQueue.empty(); }
  /// Installs the new content and notifies the responders. Calls back with whether anything has changed.
  void PromoteDLC(std::function<void(bool)> callback);
  /// Returns whether every bundle that the service lists is installed, except for those of earlier versions
  /// of the game.
  bool HasAllBundles() const;
  /// Like `HasAllBundles`, but also ignores bundles for later versions of the game and archives that can't be
  /// unpacked. Returns false after a failed download, until a later sync has repeated it.
  bool HasAllUsableBundles() const;
  std::string GetPromotionStatus() const;
  void AddResponder(Responder responder);

  std::optional<std::string> LoadContent(const std::string& file) override;

  const DLCManifest& LocalManifest() const { return _localManifest; }
  /// Null until a valid manifest was received from the service.
  const DLCManifest* RemoteManifest() const { return _remoteManifest ? &*_remoteManifest : nullptr; }
  std::vector<std::filesystem::path> ListTempFiles() const {
    return ContentFolder::List(_folder.StagingFolder());
  }
  std::vector<std::filesystem::path> ListLocalFiles() const { return ContentFolder::List(_folder.Root()); }
  /// For debugging.
  void DeleteAll() { _folder.DeleteAll(); }

  using TextLoader = std::function<std::optional<std::string>(const std::string& path)>;
  /// Returns the downloaded files that this game can't use; the shipped ones are used instead. Paths are
  /// relative to the data folder. Called on the main thread at the start, and on the save thread for new
  /// content.
  std::function<std::set<std::string>(const std::vector<std::string>& paths, const TextLoader& load)>
      FindUnusable;
  /// No sync starts while this returns false.
  std::function<bool()> IsLoggedIn = [] { return true; };

 private:
  void CleanUpFolder();
  void LoadRemoteManifest();
  void BuildDownloadQueue();
  void DownloadNextBundle();
  void Download(DLCBundle bundle, const std::string& url);
  /// start: begin of the download, in milliseconds since launch.
  void Stage(DLCBundle bundle, int64_t start);
  /// Skips this bundle until the next sync and continues with the others.
  void SkipBundle(const std::string& message);
  void EndSync();
  void ErrorHandler(const std::string& message);
  void NotifyResponders(bool didChange, Callback onCompletion);
  void CheckFiles(const std::vector<DLCBundle>& bundles);
  bool IsInstalled(const DLCBundle& offered) const;
  /// Runs `work` on the save thread and `onDone` on the main thread. Exceptions are passed to `onError`, also
  /// on the main thread.
  template <class T>
  void OnSaveThread(std::function<T()> work, std::function<void(T)> onDone,
                    std::function<void(const std::string&)> onError);
  /// Returns an action that does nothing after the manager's destruction.
  template <class Action>
  auto WhileAlive(Action action);
  void ReportTime(const std::string& step) const;

  ContentFolder _folder;
  /// Unusable files, named as in `LoadContent`. May be null.
  std::atomic<std::shared_ptr<const std::set<std::string>>> _unusable;
  DownloadsClient& _service;
  HttpClient& _network;
  DLCManifest _localManifest;
  std::optional<DLCManifest> _remoteManifest;
  std::deque<DLCBundle> _downloadQueue;
  /// Short codes of downloaded archives that couldn't be unpacked. Each sync tries them again.
  std::set<std::string> _brokenArchives;
  bool _isSyncing = false;
  bool _hasPendingPromotion = false;
  bool _isPromoting = false;
  bool _hasCompletedSyncAtLeastOnce = false;
  std::vector<DLCBundle> _pendingBundles;
  std::vector<Responder> _responders;
  Callback _onSynced;
  Subscription _onQuit;
  const std::shared_ptr<bool> _alive = std::make_shared<bool>(true);
  /// Last member: its work uses the others, so it must be destroyed first.
  std::unique_ptr<BackgroundThreadRunner> _saveThread;
};
