#pragma once

#include "liveops/events/LiveOpsManager.h"

class AccountManager;

/// The events of this game: kept with the player and the device, read from the game's content, shown as
/// popups.
class KQLiveOpsManager : public LiveOpsManager {
 public:
  /// Moments of the game at which messages may appear, besides the map.
  struct Triggers {
    static constexpr const char* LevelReplay = "level-replay";
  };
  /// Where the events' files are, in shipped and in downloaded data.
  static constexpr const char* DownloadDirectory = "LiveOps/Actions/";

  /// Must outlive it.
  explicit KQLiveOpsManager(AccountManager& account) : _account(account) {}

  void DidSilenceEvent() override;
  bool IsReady() const override;

  /// A sprite, or for a downloaded image its file. Empty for a name that leads elsewhere.
  static std::string PathForImageName(const LiveOpsPromptImage& image);

 protected:
  LiveOpsTrackingData& ActiveData() const override;
  LiveOpsQueueData& QueuedData() const override;
  void KeepQueue() override;
  std::optional<std::string> ReadEvent(const std::string& eventId) override;
  /// Warns of references that lead nowhere.
  void DidReadEvent(const LiveOpsEventProfile& event) const override;
  bool ShowMessagePopup(const LiveOpsEventTracker& tracker,
                        const std::shared_ptr<LiveOpsPrompt>& prompt) override;
  void RecordDidViewMessage(const LiveOpsEventTracker& tracker) override;
  bool IsLevelRunning() const override;

 private:
  AccountManager& _account;
};
