#pragma once

#include <memory>
#include <string>

class PlayerData;

/// Brings what a device did since it last agreed with the server into the document that the server holds,
/// where a part of it may be already. The server may have come back from an older backup: then it gets all
/// that the device knows once more. The documents must outlive this. Any thread.
class PlayerDeltaMerge {
 public:
  PlayerDeltaMerge(const PlayerData& local, const PlayerData& cached, const PlayerData& remote)
      : _local(local), _cached(cached), _remote(remote) {}

  bool HasArrived(const std::string& transaction) const;
  std::shared_ptr<PlayerData> Merge() const;
  /// Whether the server lacks something of the merged document.
  bool IsNews(const PlayerData& merged) const;
  /// Notes in the merged document that the device brought it.
  void Sign(PlayerData& merged, const std::string& device, const std::string& transaction) const;

 private:
  std::shared_ptr<const PlayerData> FindCommon() const;

  const PlayerData &_local, &_cached, &_remote;
};
