#pragma once

#include <functional>

#include "meta/player/IPlayerAccount.h"
#include "meta/player/PlaythroughData.h"

class ILevelSessionAccessor;
class LevelProfile;
class NodeProfile;

/// Keeps the books of the levels played on this device: which one is being played, the last ones, and whether
/// the player is in the middle of one. Owned by the application context.
class PlaythroughManager {
 public:
  static constexpr size_t MostRecentPlaythroughSizeLimitation = 5;

  /// To those who find out why levels are hard, or broke.
  std::function<void(const ReplayLocationProfile&, const std::string& recording)> SendRecording;

  explicit PlaythroughManager(IPlayerAccount& account) : _account(account) {}

  /// Names a play by its level, place and versions. The node may be null.
  static ReplayLocationProfile MakeLocation(const ILevelSessionAccessor& session, const LevelProfile* level,
                                            const NodeProfile* node);

  void Initialize() { ClearPlaythrough(); }
  void StartPlaythrough(const ReplayLocationProfile& profile) {
    Data().StartedPlaythrough = std::make_shared<ReplayLocationProfile>(profile);
  }
  /// Null unless a level is played.
  const std::shared_ptr<ReplayLocationProfile>& GetStartedPlaythrough() { return Data().StartedPlaythrough; }
  /// Oldest first.
  const std::vector<ReplayLocationProfile>& GetMostRecentPlaythroughs() {
    return Data().MostRecentPlaythroughs;
  }
  void ClearPlaythrough() { Data().StartedPlaythrough = nullptr; }
  /// Only developers' devices keep the recording itself.
  void RecordPlaythrough(const ReplayLocationProfile& profile, const std::string& recording);
  bool LoadPlayerInSession() { return Data().PlayerCurrentlyInLevelSession; }
  void SavePlayerInSession(bool playerIsInSession) {
    Data().PlayerCurrentlyInLevelSession = playerIsInSession;
  }

 private:
  PlaythroughData& Data() { return _account.GetPlaythroughData(); }

  IPlayerAccount& _account;
};
