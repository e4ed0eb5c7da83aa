#pragma once

#include <memory>
#include <string>

class PlayerData;

/// Merges a device's changes since the last synchronisation into the server's document, which may already
/// contain some of them. If the server was restored from a backup, changes that it lost are added again. The
/// documents must outlive this. Any thread.
///
/// Most values follow the three-way rules of `PlayerDataMerge`. Goods (coins, fragments, boosters) are
/// computed at the end, from the shares and payments that the documents list:
///
///     merged sum = the server's sum + what its shares lack + payments that it lacks
///
/// For example, the server has 100 coins, including a share "tablet" of 30. The device has 85: the same 100,
/// a payment of 10 for a task, and -25 in its own share "phone". The server lacks the payment and the whole
/// share "phone", so the merged sum is 100 + 10 - 25 = 85. If the phone sends this again, nothing is missing
/// and the sum stays at 85. If the server's document isn't newer than the device's, for example after the
/// server was restored from a backup, the merge starts from the device's sum instead and adds what the device
/// lacks.
class PlayerDeltaMerge {
 public:
  /// cached: the last synchronised document.
  PlayerDeltaMerge(const PlayerData& local, const PlayerData& cached, const PlayerData& remote)
      : _local(local), _cached(cached), _remote(remote) {}

  bool HasArrived(const std::string& transaction) const;
  std::shared_ptr<PlayerData> Merge() const;
  /// Returns whether the server lacks changes of the merged document.
  bool HasUnsentChanges(const PlayerData& merged) const;
  /// Prepares the merged document for being sent: records the transaction and folds old shares.
  void Sign(PlayerData& merged, const std::string& device, const std::string& transaction) const;

 private:
  /// Returns whether the server was restored from a backup that is older than the last synchronisation.
  bool WasServerRestored() const;
  /// Returns whether the merge starts from the device's sums instead of the server's.
  bool IsLocalBase() const;

  const PlayerData &_local, &_cached, &_remote;
};
