#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "meta/account/GameSparksEventQueue.h"
#include "meta/player/PlaythroughData.h"

class PlayerData;

/// What the server issued for logging in again.
class GameSparksCredentials {
 public:
  std::optional<std::string> Username, Password;
  void Describe(Fields& fields);
};

/// What this device wants to bring to the server: where it stood when both last agreed, and where it stands.
/// Neither document changes any more.
class PlayerDelta : public Describable {
 public:
  std::string Id;
  std::shared_ptr<const PlayerData> Cached, Local;
  void Describe(Fields& fields) override;
};

/// A live-ops message as it arrived.
class LiveOpsInputData {
 public:
  std::string MessageKey, EventEndTimerOverride;
  void Describe(Fields& fields);
};

/// Live-ops messages that wait for being handled, or for content that is still to be downloaded.
class LiveOpsQueueData {
 public:
  std::vector<LiveOpsInputData> QueuedInputMessages, DelayedInputMessages;
  void Describe(Fields& fields);
};

/// What belongs to the device rather than to the player's progress. Owned by the account manager.
class AccountData : public Describable, public PlaythroughData {
 public:
  LiveOpsQueueData LiveOpsQueue;
  ::GameSparksCredentials GameSparksCredentials;
  /// Those of the last log-in by device.
  ::GameSparksCredentials DeviceCredentials;
  /// The key of this device in the player document's `LastTransactions`.
  std::string DeviceId;
  std::optional<PlayerDelta> PendingTransaction;
  GameSparksEventQueue<InstantReplay> InstantReplayQueue;
  GameSparksEventQueue<ClientLogEvent> ClientLogQueue;

  void Describe(Fields& fields) override;
};
