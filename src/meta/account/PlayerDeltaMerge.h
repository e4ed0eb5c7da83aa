#pragma once

#include <memory>
#include <string>

class PlayerData;
class PlayerDelta;

/// Brings what a device did into the document that the server holds. That may have come back from an older
/// backup: then it gets all that the device knows once more. Or it knows a part already, from a copy of the
/// device's save file. Both documents must outlive this. Any thread.
class PlayerDeltaMerge {
 public:
  PlayerDeltaMerge(const PlayerDelta& delta, const PlayerData& remote) : _delta(delta), _remote(remote) {}

  bool HasArrived() const;
  /// Somebody else brings changes under this device's id: one of the two goes on from a copy.
  bool HasDouble(const std::string& device) const;
  std::shared_ptr<PlayerData> Merge() const;
  /// Whether the server lacks something of the merged document.
  bool IsNews(const PlayerData& merged) const;
  /// Notes in the merged document that the device brought it.
  void Sign(PlayerData& merged, const std::string& device) const;

 private:
  const PlayerDelta& _delta;
  const PlayerData& _remote;
};
