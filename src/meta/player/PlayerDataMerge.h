#pragma once

#include "framework/profiles/MergeUtils.h"
#include "meta/player/PlayerData.h"

class SagaMapProgressProfile;

/// Three-way merge of the changes that the device and the server have made to a player's document since their
/// last synchronisation. The constructor copies the documents. Any thread.
class PlayerDataMerge : public MergeUtils {
 public:
  /// Throws if a document is missing.
  PlayerDataMerge(const PlayerData* local, const PlayerData* cached, const PlayerData* remote);

  std::shared_ptr<PlayerData> Merge() const;

  /// Completed tutorials stay completed, except those that were reset on the device.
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
  void MergeGifts(PlayerData& merged) const;
  void MergeInbox(PlayerData& merged) const;
  void MergeUnclaimedBoxes(PlayerData& merged) const;
  static void MergeAskOrSendLives(const Dates& local, Dates& merged, const Dates& cached);
  void MergeIPlayerData(PlayerData& merged) const;

  std::shared_ptr<const PlayerData> _local;
  std::shared_ptr<const PlayerData> _cached;
  std::shared_ptr<const PlayerData> _remote;
};
