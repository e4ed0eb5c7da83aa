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

/// Keeps the game's content in step with what the service offers. A sync downloads and unpacks what is new,
/// on other threads; the game goes on with the old content until somebody asks to promote the new one, which
/// only the map does, while it loads. What goes wrong leaves the content as it was. Main thread, but for
/// `LoadContent`.
class DLCManager : public IDownloadedContent {
 public:
  using Callback = std::function<void()>;
  /// Applies a change, if there was one, then calls back.
  using Responder = std::function<void(bool didChange, Callback done)>;

  static constexpr const char* DLCStatusPending = "Waiting To Promote";
  static constexpr const char* DLCStatusDownloading = "Downloading from the Server";
  static constexpr const char* DLCStatusSynced = "Synced";
  static constexpr const char* DLCStatusWaiting = "Waiting To Sync";

  /// The content lies in a folder of its own below the persistent one.
  DLCManager(const std::string& persistentFolder, DownloadsClient& service, HttpClient& network);
  ~DLCManager() override;

  static bool IsDisabled();
  /// Cleans up and reads what is installed. Before it, the game has only what it was shipped with.
  void InitializeCritical();
  /// Starts the first sync, and returns at once.
  void InitializeNonCritical();

  /// Calls back when it has ended, however it did; at once when none can be started.
  void Sync(Callback callback);
  bool IsReadyToPromote() const { return _hasPendingPromotion && _downloadQueue.empty(); }
  /// Puts the new content in place, tells the responders and calls back with whether anything changed.
  void PromoteDLC(std::function<void(bool)> callback);
  std::string GetPromotionStatus() const;
  void AddResponder(Responder responder);

  std::optional<std::string> LoadContent(const std::string& file) override;

  const DLCManifest& LocalManifest() const { return _localManifest; }
  /// Null before the service answered.
  const DLCManifest* RemoteManifest() const { return _remoteManifest ? &*_remoteManifest : nullptr; }
  std::vector<std::filesystem::path> ListTempFiles() const {
    return ContentFolder::List(_folder.StagingFolder());
  }
  std::vector<std::filesystem::path> ListLocalFiles() const { return ContentFolder::List(_folder.Root()); }
  /// For developers: the next start begins with the shipped content.
  void DeleteAll() { _folder.DeleteAll(); }

  using TextLoader = std::function<std::optional<std::string>(const std::string& path)>;
  /// Names the downloaded files that this game can't use: it goes on with the shipped ones. Paths are
  /// relative to the data folder. Called on the main thread at the start, and on the save thread for new
  /// content.
  std::function<std::set<std::string>(const std::vector<std::string>& paths, const TextLoader& load)>
      FindUnusable;
  /// Nobody downloads before the player is logged in.
  std::function<bool()> IsLoggedIn = [] { return true; };

 private:
  void CleanUpFolder();
  void LoadRemoteManifest();
  void BuildDownloadQueue();
  void DownloadNextBundle();
  void Download(DLCBundle bundle, const std::string& url);
  /// start: when the download began.
  void Stage(DLCBundle bundle, int64_t start);
  /// The others can do without it; the next sync tries it again.
  void SkipBundle(const std::string& message);
  void EndSync();
  void ErrorHandler(const std::string& message);
  void NotifyResponders(bool didChange, Callback onCompletion);
  void CheckFiles(const std::vector<DLCBundle>& bundles);
  /// Work on the save thread, then on the main thread. What it throws goes to `onError`, there too.
  template <class T>
  void OnSaveThread(std::function<T()> work, std::function<void(T)> onDone,
                    std::function<void(const std::string&)> onError);
  /// The same action, but only while the manager lives.
  template <class Action>
  auto WhileAlive(Action action);
  void ReportTime(const std::string& step) const;

  ContentFolder _folder;
  /// As `LoadContent` names them. Null for none.
  std::atomic<std::shared_ptr<const std::set<std::string>>> _unusable;
  DownloadsClient& _service;
  HttpClient& _network;
  DLCManifest _localManifest;
  std::optional<DLCManifest> _remoteManifest;
  std::deque<DLCBundle> _downloadQueue;
  bool _isSyncing = false;
  bool _hasPendingPromotion = false;
  bool _isPromoting = false;
  bool _hasCompletedSyncAtLeastOnce = false;
  std::vector<DLCBundle> _pendingBundles;
  std::vector<Responder> _responders;
  Callback _onSynced;
  Subscription _onQuit;
  const std::shared_ptr<bool> _alive = std::make_shared<bool>(true);
  /// Last, since its work uses the others.
  std::unique_ptr<BackgroundThreadRunner> _saveThread;
};
