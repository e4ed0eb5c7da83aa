#pragma once

#include <memory>
#include <string>

class PlayerData;

/// Merges a device's changes since the last synchronisation into the server's document, which may already
/// contain some of them. If the server was restored from a backup, changes that it lost are added again. The
/// documents must outlive this. Any thread.
///
/// Most values follow the three-way rules of `PlayerDataMerge`. Coins, boosters, fragments and extra lives
/// need no common ancestor: see `GoodsRecords`.
class PlayerDeltaMerge {
 public:
  /// cached: the last synchronised document.
  PlayerDeltaMerge(const PlayerData& local, const PlayerData& cached, const PlayerData& remote)
      : _local(local), _cached(cached), _remote(remote) {}

  bool HasArrived(const std::string& transaction) const;
  std::shared_ptr<PlayerData> Merge() const;
  /// Returns whether the server lacks changes of the merged document.
  bool HasUnsentChanges(const PlayerData& merged) const;
  /// Records the transaction in a merged document that will be sent.
  static void Sign(PlayerData& merged, const std::string& device, const std::string& transaction);

 private:
  /// Returns whether the server was restored from a backup that is older than the last synchronisation.
  bool WasServerRestored() const;

  const PlayerData &_local, &_cached, &_remote;
};
