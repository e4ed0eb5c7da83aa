#pragma once

#include "liveops/events/LiveOpsManager.h"

class AccountManager;

/// This game's event manager: stores data in the player's and device's documents, reads events from the
/// game's content, and shows them in popups.
class KQLiveOpsManager : public LiveOpsManager {
 public:
  /// Points of the game at which messages may appear, in addition to the map.
  struct Triggers {
    static constexpr const char* LevelReplay = "level-replay";
  };
  /// Folder of the event files in shipped and downloaded data.
  static constexpr const char* DownloadDirectory = "LiveOps/Actions/";

  /// account must outlive this object.
  explicit KQLiveOpsManager(AccountManager& account) : _account(account) {}

  void DidSilenceEvent() override;
  bool IsReady() const override;

  /// Returns the name of a sprite, or the path of a downloaded image. Empty for invalid names.
  static std::string PathForImageName(const LiveOpsPromptImage& image);

 protected:
  LiveOpsTrackingData& ActiveData() const override;
  LiveOpsQueueData& QueuedData() const override;
  void KeepQueue() override;
  std::optional<std::string> ReadEvent(const std::string& eventId) override;
  /// Checks the references in the event and logs invalid ones, but only if the game is ready.
  bool DidReadEvent(const LiveOpsEventProfile& event) const override;
  bool ShowMessagePopup(const LiveOpsEventTracker& tracker,
                        const std::shared_ptr<LiveOpsPrompt>& prompt) override;
  void RecordDidViewMessage(const LiveOpsEventTracker& tracker) override;
  bool IsLevelRunning() const override;

 private:
  AccountManager& _account;
};
