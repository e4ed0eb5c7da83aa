/*
 * Runs a sync as a chain of callbacks: the service's manifest, its comparison with the installed
 * one, then for one bundle after another the address, the download and the unpacking. The result
 * waits until PromoteDLC installs it. During syncs and promotions, the save thread works on the
 * folder with copies of the manifests, and its results return to the main thread. _isSyncing,
 * _hasPendingPromotion and _isPromoting keep the two from overlapping. InitializeCritical has to
 * come before InitializeNonCritical because it changes the folder on the calling thread.
 */
#include "services/content/DLCManager.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "framework/core/Log.h"
#include "framework/network/HttpClient.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/TaskQueue.h"
#include "sdk/downloads/DownloadsClient.h"
#include "services/content/BundleArchive.h"

namespace {

const Logger logger("DLCManager");
using Constants = KQConstants::DlcConstants;

/// On a slow line, a large bundle takes an hour.
constexpr auto DownloadTimeout = std::chrono::hours(3);

/// Returns whether the service's manifest has the same version and lists all installed bundles. If there are
/// no new bundles either, nothing has to be installed or deleted.
bool IsAllListed(const DLCManifest& local, const DLCManifest& remote) {
  return local.serverVersion == remote.serverVersion &&
         std::ranges::all_of(local.bundles, [&](const DLCBundle& known) { return remote.Find(known.Name); });
}

}  // namespace

template <class Action>
auto DLCManager::WhileAlive(Action action) {
  // Tests the weak pointer without locking it, which is enough as long as the action and the
  // destructor run on the same thread.
  return [isAlive = std::weak_ptr(_alive), action = std::move(action)](auto&&... values) {
    if (!isAlive.expired()) action(std::forward<decltype(values)>(values)...);
  };
}

template <class T>
void DLCManager::OnSaveThread(std::function<T()> work, std::function<void(T)> onDone,
                              std::function<void(const std::string&)> onError) {
  _saveThread->Enqueue([&thread = *_saveThread, work = std::move(work),
                        onDone = WhileAlive(std::move(onDone)), onError = WhileAlive(std::move(onError))] {
    TaskQueue::Action answer;
    try {
      // work() runs here, while the lambda is created, so its exceptions reach the catch below.
      // onDone waits for the main thread.
      answer = [onDone, result = work()] { onDone(result); };
    } catch (const std::exception& error) {
      answer = [onError, message = std::string(error.what())] { onError(message); };
    }
    // The answer isn't needed during the shutdown.
    if (!thread.IsStopped()) TaskQueue::AddTask(std::move(answer));
  });
}

DLCManager::DLCManager(const std::string& persistentFolder, DownloadsClient& service, HttpClient& network)
    : _folder(std::filesystem::path(persistentFolder) / Constants::DeviceDlcFolder),
      _service(service),
      _network(network) {}

DLCManager::~DLCManager() {
  // Clears the pointer only if it is still this manager's, so one that was registered later stays.
  IDownloadedContent* self = this;
  KQProfileLoader::Downloads.compare_exchange_strong(self, nullptr);
}

bool DLCManager::IsDisabled() {
  return KQConstants::Debugging::IsUsingPersistantOption(KQConstants::Debugging::DisableDLCManager);
}

void DLCManager::InitializeCritical() {
  if (!IsDisabled()) CleanUpFolder();
  // Set last, because other threads can call LoadContent from then on. It is set even if the
  // manager is disabled, so content installed earlier stays available.
  KQProfileLoader::Downloads = this;
}

void DLCManager::CleanUpFolder() {
  ReportTime("Will Load Local Manifest");
  try {
    // May delete the manifest, so it comes before LoadManifest. DeleteOldFiles then takes the
    // bundles for other versions out of the list, and CheckFiles tests the files of those that
    // remain.
    _folder.DeleteInsecureFiles();
    _localManifest = _folder.LoadManifest();
    _folder.DeleteOldFiles(_localManifest);
    CheckFiles(_localManifest.bundles);
  } catch (const std::exception& error) {
    logger.Error("OTA | the content folder can't be cleaned up: {0}", error.what());
  }
  ReportTime("Did Load Local Manifest");
}

void DLCManager::InitializeNonCritical() {
  if (IsDisabled()) return;
  _saveThread = std::make_unique<BackgroundThreadRunner>("DLC Save Thread");
  _onQuit = ApplicationLifecycle::ApplicationQuitListeners.Listen([this] { _saveThread->Stop(); });
  Sync(nullptr);
}

void DLCManager::Sync(Callback callback) {
  // A completed sync leaves _hasPendingPromotion set even if it found nothing new, so PromoteDLC
  // has to be called before another sync can start. A callback passed in during a sync is called
  // at once, not at the end of that sync.
  if (!_saveThread || IsDisabled() || !IsLoggedIn() || _isSyncing || _hasPendingPromotion || _isPromoting) {
    return SafeInvoke(callback);
  }
  _isSyncing = true;
  _onSynced = std::move(callback);
  LoadRemoteManifest();
}

void DLCManager::LoadRemoteManifest() {
  ReportTime("Will Load Remote Manifest");
  _service.GetDlcMetaData(
      Constants::DlcVersion, WhileAlive([this](const OnlineAnswer<std::string>& answer) {
        if (!answer) return ErrorHandler("OTA | failed to download dlc manifest. response=" + answer.Error);
        std::string problem;
        const auto manifest = JsonHelper::DeserializeObject<DLCManifest>(answer.Value, &problem);
        // A damaged list would lack bundles, and their installed files would be deleted.
        if (!manifest || !problem.empty())
          return ErrorHandler("OTA | failed parsing dlc manifest: " + answer.Value);
        _remoteManifest = *manifest;
        // Install lets the last bundle in this list provide a shared file, so the highest priority
        // wins: 5, 0, 0 becomes 0, 0, 5. Equal ones keep the service's order.
        std::ranges::stable_sort(_remoteManifest->bundles, {}, &DLCBundle::Priority);
        ReportTime("Did Load Remote Manifest");
        BuildDownloadQueue();
      }));
}

void DLCManager::BuildDownloadQueue() {
  struct Found {
    DLCManifest Local;
    std::vector<DLCBundle> Missing;
  };
  OnSaveThread<Found>(
      [this, remote = *_remoteManifest] {
        const DLCManifest local = _folder.LoadManifest();
        return Found{local, _folder.FindMissing(local, remote)};
      },
      [this](Found found) {
        _localManifest = std::move(found.Local);
        _downloadQueue.assign(found.Missing.begin(), found.Missing.end());
        DownloadNextBundle();
      },
      [this](const std::string& error) { ErrorHandler(error); });
}

void DLCManager::DownloadNextBundle() {
  if (_downloadQueue.empty()) {
    // Also set if nothing was missing or bundles were skipped. It precedes EndSync because the
    // callback may call PromoteDLC at once, which would otherwise refuse.
    _hasPendingPromotion = true;
    return EndSync();
  }
  DLCBundle bundle = std::move(_downloadQueue.front());
  _downloadQueue.pop_front();
  // An earlier sync may have staged another version of the bundle.
  std::erase_if(_pendingBundles, [&](const DLCBundle& pending) { return pending.Name == bundle.Name; });
  const std::string shortCode = bundle.ShortCode;
  _service.GetDownloadable(
      shortCode, WhileAlive([this, bundle](const OnlineAnswer<std::string>& answer) {
        if (answer) return Download(bundle, answer.Value);
        const std::string problem = "OTA | no address for " + bundle.ShortCode + ": " + answer.Error;
        // If the service isn't available, other bundles would fail, too.
        answer.Outcome == OnlineOutcome::Refused ? SkipBundle(problem) : ErrorHandler(problem);
      }));
}

void DLCManager::Download(DLCBundle bundle, const std::string& url) {
  const auto archive = _folder.ArchivePath(bundle);
  if (!archive) return SkipBundle("OTA | a bundle can't be named " + bundle.Name);
  HttpRequest request;
  request.Url = url;
  request.SaveAs = *archive;
  request.Timeout = DownloadTimeout;
  // 256 << 20 is 268,435,456 bytes, or 256 MiB.
  request.MaxBytes = 256 << 20;
  const int64_t start = ApplicationLifecycle::GetElapsed();
  _network.Send(
      std::move(request), WhileAlive([this, bundle, url, start](const HttpResponse& response) {
        if (response.Status != 200 || !response.Error.empty()) {
          return SkipBundle(fmt::format("download failed statusCode={0} error={1} url={2}", response.Status,
                                        response.Error, HttpClient::WithoutQuery(url)));
        }
        logger.Debug("OTA | downloaded DLC shortCode={0} elapsedTime={1}ms", bundle.ShortCode,
                     ApplicationLifecycle::GetElapsed() - start);
        Stage(bundle, start);
      }));
}

void DLCManager::Stage(DLCBundle bundle, int64_t start) {
  OnSaveThread<DLCBundle>(
      [this, bundle, &thread = *_saveThread]() mutable {
        const std::filesystem::path archive = *_folder.ArchivePath(bundle);
        try {
          // Adds the file names to this copy, which is returned and ends up in _pendingBundles. A
          // shutdown ends the unpacking before the next file.
          _folder.Stage(bundle, BundleArchive::BuildPassword(), [&thread] { return thread.IsStopped(); });
        } catch (...) {
          std::filesystem::remove(archive);
          throw;
        }
        std::filesystem::remove(archive);
        return bundle;
      },
      [this, start](DLCBundle staged) {
        logger.Debug("OTA | staged DLC shortCode={0} elapsedTime={1}ms", staged.ShortCode,
                     ApplicationLifecycle::GetElapsed() - start);
        _brokenArchives.erase(staged.ShortCode);
        _pendingBundles.push_back(std::move(staged));
        DownloadNextBundle();
      },
      [this, bundle](const std::string& error) {
        // Failed downloads aren't marked like this. HasAllUsableBundles ignores a marked bundle
        // until an archive with its short code can be unpacked.
        _brokenArchives.insert(bundle.ShortCode);
        SkipBundle("OTA | " + bundle.Name + ": " + error);
      });
}

// The skip isn't recorded. The installed manifest still lacks this version, so the next sync finds
// the bundle missing again.
void DLCManager::SkipBundle(const std::string& message) {
  logger.Error("{0}", message);
  DownloadNextBundle();
}

void DLCManager::ErrorHandler(const std::string& message) {
  logger.Error("{0}", message);
  // Bundles staged so far stay in _pendingBundles, but no promotion is pending, so they wait until
  // a later sync completes.
  _downloadQueue.clear();
  EndSync();
}

void DLCManager::EndSync() {
  _isSyncing = false;
  _hasCompletedSyncAtLeastOnce = true;
  // The flags are set and _onSynced is emptied before the call, so the callback can start another
  // sync with a callback of its own.
  SafeInvoke(std::exchange(_onSynced, nullptr));
}

void DLCManager::PromoteDLC(std::function<void(bool)> callback) {
  if (!IsReadyToPromote() || !_remoteManifest) return SafeInvoke(callback, false);
  ReportTime("Will Promote DLC");
  _hasPendingPromotion = false;
  if (_pendingBundles.empty() && IsAllListed(_localManifest, *_remoteManifest)) {
    return NotifyResponders(false, [callback] { SafeInvoke(callback, false); });
  }
  _isPromoting = true;
  struct Promoted {
    DLCManifest Local;
    bool DidChange = false;
  };
  // The staged bundles leave _pendingBundles for good. If the promotion fails, _localManifest
  // stays as it was, and the next sync reads the manifest from disk to find what is missing.
  OnSaveThread<Promoted>(
      [this, local = _localManifest, remote = *_remoteManifest,
       staged = std::exchange(_pendingBundles, {})]() mutable {
        const bool didChange = _folder.Promote(local, remote, staged);
        // Has to finish before the main thread hears of the change, since responders may then load
        // the new files with LoadContent.
        if (didChange) CheckFiles(local.bundles);
        return Promoted{std::move(local), didChange};
      },
      [this, callback](Promoted promoted) {
        _isPromoting = false;
        _localManifest = std::move(promoted.Local);
        NotifyResponders(promoted.DidChange, [this, callback, didChange = promoted.DidChange] {
          ReportTime("Did Promote DLC");
          SafeInvoke(callback, didChange);
        });
      },
      [this, callback](const std::string& error) {
        _isPromoting = false;
        logger.Error("OTA | failed to promote DLC: {0}", error);
        SafeInvoke(callback, false);
      });
}

void DLCManager::CheckFiles(const std::vector<DLCBundle>& bundles) {
  const std::string folder = "Data/";
  std::vector<std::string> paths;
  for (const DLCBundle& bundle : bundles) {
    for (const std::string& file : bundle.Files) {
      // Files outside this folder aren't tested. "Data/a/b.json" is passed on as "a/b.json" and
      // gets its prefix back below, because LoadContent looks up full names.
      if (file.starts_with(folder)) paths.push_back(file.substr(folder.size()));
    }
  }
  if (!FindUnusable || paths.empty()) {
    _unusable.store(nullptr);
    return;
  }
  std::set<std::string> unusable;
  // Loads from the folder and not with LoadContent, which would still hide files that the previous
  // check found unusable.
  for (const std::string& path :
       FindUnusable(paths, [&](const std::string& path) { return _folder.Load(folder + path); })) {
    unusable.insert(folder + path);
  }
  _unusable.store(std::make_shared<const std::set<std::string>>(std::move(unusable)));
}

std::optional<std::string> DLCManager::LoadContent(const std::string& file) {
  const auto unusable = _unusable.load();
  return unusable && unusable->contains(file) ? std::nullopt : _folder.Load(file);
}

bool DLCManager::HasAllBundles() const {
  return _remoteManifest && std::ranges::all_of(_remoteManifest->bundles, [&](const DLCBundle& offered) {
           // Example: in version 5 of the game, a bundle with a MaxVersion of 4 is ignored. One
           // for version 6 and later isn't, and as it can't be installed, the result stays false
           // until the game is updated.
           return offered.Name.empty() || offered.MaxVersion < Constants::DlcVersion || IsInstalled(offered);
         });
}

bool DLCManager::HasAllUsableBundles() const {
  return _remoteManifest && std::ranges::all_of(_remoteManifest->bundles, [&](const DLCBundle& offered) {
           return offered.Name.empty() || !offered.FitsClient() ||
                  _brokenArchives.contains(offered.ShortCode) || IsInstalled(offered);
         });
}

bool DLCManager::IsInstalled(const DLCBundle& offered) const {
  const DLCBundle* installed = _localManifest.Find(offered.Name);
  return installed && installed->IsSameVersion(offered);
}

void DLCManager::AddResponder(Responder responder) {
  if (responder) _responders.push_back(std::move(responder));
}

void DLCManager::NotifyResponders(bool didChange, Callback onCompletion) {
  logger.Info("OTA | Listeners are being notified changed: {0}, pending: {1}, syncing: {2}", didChange,
              _hasPendingPromotion, _isSyncing);
  const std::vector<Responder> responders = _responders;
  // Without responders nothing would count down, and onCompletion would never run.
  if (responders.empty()) return onCompletion();
  // The full number is set before the first call, so a responder that calls back at once doesn't
  // end the wait early: 3 becomes 2, 1, 0. Each one has to call back exactly once.
  const auto waitsFor = std::make_shared<size_t>(responders.size());
  for (const Responder& responder : responders) {
    responder(didChange, [waitsFor, onCompletion] {
      if (--*waitsFor == 0) onCompletion();
    });
  }
}

std::string DLCManager::GetPromotionStatus() const {
  if (_hasPendingPromotion) return DLCStatusPending;
  if (_isSyncing) return DLCStatusDownloading;
  // The status is also DLCStatusSynced after a failed sync and while a promotion runs.
  return _hasCompletedSyncAtLeastOnce ? DLCStatusSynced : DLCStatusWaiting;
}

void DLCManager::ReportTime(const std::string& step) const {
  if (!DeviceInfo::ShowDebug()) return;
  logger.Trace("Timer | {0} | {1} ({2}s)", "DLCManager", step,
               static_cast<double>(ApplicationLifecycle::GetElapsed()) / 1000);
}
