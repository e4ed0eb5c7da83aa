#pragma once

#include <functional>

#include "meta/player/IPlayerAccount.h"
#include "meta/player/PlaythroughData.h"

class ILevelSessionAccessor;
class LevelProfile;
class NodeProfile;

/// Records the levels played on this device: the current one, the last ones, and whether the player is in a
/// level. Owned by the application context.
class PlaythroughManager {
 public:
  static constexpr size_t MostRecentPlaythroughSizeLimitation = 5;

  /// Sends the recording of a play to the server. Installed by the online services.
  std::function<void(const ReplayLocationProfile&, const std::string& recording)> SendRecording;

  explicit PlaythroughManager(IPlayerAccount& account) : _account(account) {}

  /// Identifies a play by its level, location and versions. node may be null.
  static ReplayLocationProfile MakeLocation(const ILevelSessionAccessor& session, const LevelProfile* level,
                                            const NodeProfile* node);

  void Initialize() { ClearPlaythrough(); }
  void StartPlaythrough(const ReplayLocationProfile& profile) {
    Data().StartedPlaythrough = std::make_shared<ReplayLocationProfile>(profile);
  }
  /// Returns null if no level is being played.
  const std::shared_ptr<ReplayLocationProfile>& GetStartedPlaythrough() { return Data().StartedPlaythrough; }
  /// Oldest first.
  const std::vector<ReplayLocationProfile>& GetMostRecentPlaythroughs() {
    return Data().MostRecentPlaythroughs;
  }
  void ClearPlaythrough() { Data().StartedPlaythrough = nullptr; }
  /// The recording itself is only stored in developer builds.
  void RecordPlaythrough(const ReplayLocationProfile& profile, const std::string& recording);
  bool LoadPlayerInSession() { return Data().PlayerCurrentlyInLevelSession; }
  void SavePlayerInSession(bool playerIsInSession) {
    Data().PlayerCurrentlyInLevelSession = playerIsInSession;
  }

 private:
  PlaythroughData& Data() { return _account.GetPlaythroughData(); }

  IPlayerAccount& _account;
};
