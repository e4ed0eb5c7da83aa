/*
 * Connects the general event manager with this game: it supplies the stored data, the event files,
 * the checks of their content and the popups. The base class decides when to call these methods.
 * Records of events lie in the player's data, while waiting messages lie in the account's data for
 * this device.
 */
#include "liveops/events/KQLiveOpsManager.h"

#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "framework/analytics/AttributesService.h"
#include "framework/resources/KQProfileLoader.h"
#include "liveops/events/ContentReferences.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "presentation/popups/LiveOpsPopups.h"
#include "services/downloads/DataRefreshManager.h"

namespace {

/// Names come from external messages and event files, and must not lead to other folders.
bool IsPlainName(const std::string& name) {
  // Accepts "gift" and "gift.v2", but not "../gift", "a/gift" or an empty name. A dot is refused
  // only at the start.
  return !name.empty() && name[0] != '.' && name.find_first_of("/\\") == name.npos;
}

}  // namespace

void KQLiveOpsManager::KeepQueue() {
  _account.SaveNow();
}

void KQLiveOpsManager::DidSilenceEvent() {
  DataRefreshManager::UpdateDisplay();
}

// Until this is true, events don't update, and files that were read successfully aren't cached.
bool KQLiveOpsManager::IsReady() const {
  return ApplicationContext::IsGameReady();
}

std::string KQLiveOpsManager::PathForImageName(const LiveOpsPromptImage& image) {
  if (!IsPlainName(image.ImageName)) return "";
  // For "gift", a shipped image gives "LiveOps/Actions/gift" without an ending, and a downloaded
  // one the full path that ends in "/Data/LiveOps/Actions/gift.png".
  if (!image.IsDownloadedImage) return DownloadDirectory + image.ImageName;
  return Engine::Current().Options().PersistentFolder + "/" + KQConstants::DlcConstants::DeviceDlcFolder +
         "/Data/" + DownloadDirectory + image.ImageName + ".png";
}

bool KQLiveOpsManager::IsLevelRunning() const {
  return _account.AccountData.PlayerCurrentlyInLevelSession;
}

LiveOpsTrackingData& KQLiveOpsManager::ActiveData() const {
  return _account.GetPlayerData()->LiveOpsData;
}

LiveOpsQueueData& KQLiveOpsManager::QueuedData() const {
  return _account.AccountData.LiveOpsQueue;
}

std::optional<std::string> KQLiveOpsManager::ReadEvent(const std::string& eventId) {
  // An invalid name is treated like a missing file.
  if (!IsPlainName(eventId)) return std::nullopt;
  return KQProfileLoader::Shared()->Load(eventId, DownloadDirectory);
}

bool KQLiveOpsManager::DidReadEvent(const LiveOpsEventProfile& event) const {
  // While the game starts, products and texts may still be missing.
  if (!IsReady()) return true;
  // Reports the details to the log first, as the result just says whether the manager may use the
  // event or must set it aside for other content.
  ContentReferences::Report(event);
  return ContentReferences::HasAll(event);
}

// On false, ShowPrompt reports that the message failed to start, and Announce stops announcing the
// prizes.
bool KQLiveOpsManager::ShowMessagePopup(const LiveOpsEventTracker& tracker,
                                        const std::shared_ptr<LiveOpsPrompt>& prompt) {
  return LiveOpsPopups::OpenLiveOpsPopup(tracker, prompt);
}

void KQLiveOpsManager::RecordDidViewMessage(const LiveOpsEventTracker& tracker) {
  // The base method stores the view in the player's data and sends the analytics event, so it must
  // still be called.
  LiveOpsManager::RecordDidViewMessage(tracker);
  AttributesService::Update(true);
}
