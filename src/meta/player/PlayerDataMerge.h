#pragma once

#include "framework/profiles/MergeUtils.h"
#include "meta/player/PlayerData.h"

class SagaMapProgressProfile;

/// Brings together what the device and the server did to a player's document since both last agreed. Used
/// once. The documents are copied when it is made, which belongs on the main thread; merging may take place
/// anywhere.
class PlayerDataMerge : public MergeUtils {
 public:
  /// Throws when one of them is missing.
  PlayerDataMerge(const PlayerData* local, const PlayerData* cached, const PlayerData* remote);

  std::shared_ptr<PlayerData> Merge() const;

  /// What is done stays done, but what was taken back on the device stays so too.
  static void MergeRailroadTutorial(const OrderedMap<std::string, bool>& local,
                                    OrderedMap<std::string, bool>& merged,
                                    const OrderedMap<std::string, bool>& cached);

 private:
  using Dates = OrderedMap<std::string, int64_t>;

  static std::shared_ptr<const PlayerData> CopyOf(const PlayerData* data, const char* name);
  void MergeFacebook(PlayerData& merged) const;
  void MergeLives(PlayerData& merged) const;
  void MergeBoosters(PlayerData& merged) const;
  void MergeUniverses(PlayerData& merged) const;
  void MergeInbox(PlayerData& merged) const;
  void MergeUnclaimedBoxes(PlayerData& merged) const;
  static void MergeAskOrSendLives(const Dates& local, Dates& merged, const Dates& cached);
  void MergeIPlayerData(PlayerData& merged) const;

  std::shared_ptr<const PlayerData> _local;
  std::shared_ptr<const PlayerData> _cached;
  std::shared_ptr<const PlayerData> _remote;
};
