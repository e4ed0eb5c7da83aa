#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "meta/account/GameSparksEventQueue.h"
#include "meta/player/PlaythroughData.h"

class PlayerData;

/// Credentials issued by the server for logging in again.
class GameSparksCredentials {
 public:
  std::optional<std::string> Username, Password;
  /// See `ServerAddress::Id`.
  std::string Server;
  void Describe(Fields& fields);
};

/// Changes to be sent to the server, as two immutable documents: the last synchronised one and a copy of the
/// current one.
class PlayerDelta : public Describable {
 public:
  std::string Id;
  std::shared_ptr<const PlayerData> Cached, Local;

  PlayerDelta() = default;
  PlayerDelta(std::string id, std::shared_ptr<const PlayerData> cached,
              std::shared_ptr<const PlayerData> local)
      : Id(std::move(id)), Cached(std::move(cached)), Local(std::move(local)) {}
  bool IsValid() const { return Cached && Local; }
  void Describe(Fields& fields) override;
};

/// A player whom a log-in to another account has replaced, for example after a reset password. The server may
/// lack changes.
class ReplacedPlayer : public PlayerDelta {
 public:
  using PlayerDelta::PlayerDelta;
  /// Even after the server has refused them, they prove that the device may learn of the account's deletion.
  GameSparksCredentials Credentials;
  /// Returns whether this is the device's own game, which belongs to nobody.
  bool IsOwnGame() const;
  void Describe(Fields& fields) override;
};

/// Stored apart from `AccountData`, because the documents are long and seldom change.
class ReplacedPlayersData : public Describable {
 public:
  /// At most one for each player, the latest last. See `AccountManager::SwitchAccount`.
  std::vector<ReplacedPlayer> Players;
  void Describe(Fields& fields) override;
};

/// A live-ops message: the event, and optionally its end.
class LiveOpsInputData {
 public:
  /// Identifies the event. Parsed by `LiveOpsEventIdentifier`.
  std::string MessageKey;
  /// End of the event, such as "12-31-2030 18:00 Z", or empty. "IGNORE" removes an earlier override.
  std::string EventEndTimerOverride;
  /// `LiveOpsEventData::UniqueId` of the run to which the message belongs. The message isn't shown after
  /// its end. May be empty.
  std::string Run{};

  /// Parses a text such as "B_summer_promo;12-31-2030 18:00 Z". Returns nothing without a key.
  static std::optional<LiveOpsInputData> MakeFromRawMessage(const std::string& text);
  std::string DebugLoggingString() const;
  void Describe(Fields& fields);
};

/// Rewards that an event has granted. The player hasn't been told yet.
class LiveOpsPrizes {
 public:
  /// Key of the message that announces the rewards.
  std::string MessageKey;
  std::vector<RewardGrant> Rewards;
  void Describe(Fields& fields);
};

/// Live-ops messages that are still to be handled, rewards still to be announced, and known events.
class LiveOpsQueueData {
 public:
  std::vector<LiveOpsInputData> QueuedInputMessages;
  /// Messages whose events aren't available on this device yet.
  std::vector<LiveOpsInputData> DelayedInputMessages;
  /// Open messages with a button for rewards.
  std::vector<LiveOpsInputData> UnclaimedInputMessages;
  std::vector<LiveOpsPrizes> UnannouncedPrizes;
  /// `LiveOpsEventData::UniqueId` of running events whose file has been on this device. If it is missing now,
  /// the event was withdrawn.
  std::vector<std::string> KnownRuns;

  /// Returns whether a message with this key is queued, delayed or unclaimed.
  bool IsMessageAlreadyQueued(const LiveOpsInputData& message) const;
  /// Removes messages with the same key but another end of the event. Returns whether there were any. A
  /// message without an end replaces none.
  bool RemoveOutdated(const LiveOpsInputData& message);
  void Describe(Fields& fields);
};

/// Data of this device, stored beside the player's document. Owned by the account manager.
class AccountData : public Describable, public PlaythroughData {
 public:
  LiveOpsQueueData LiveOpsQueue;
  /// For logging in again: those of the account in which the device last played on each server.
  std::vector<GameSparksCredentials> Credentials;
  /// Key of this device in the player document's `LastTransactions`.
  std::string DeviceId;
  std::optional<PlayerDelta> PendingTransaction;
  GameSparksEventQueue<InstantReplay> InstantReplayQueue;
  GameSparksEventQueue<ClientLogEvent> ClientLogQueue;
  /// Ids of requests that were already added to the inbox, but may still exist on the social network.
  std::vector<std::string> ReadRequests;

  AccountData() { BeginRun(); }
  /// Starts a new run: later changes of goods belong to a new share. See `GoodsRecords`.
  void BeginRun();
  /// Adds changes of the player's goods to this run's share. Call this before each copy that is saved or
  /// sent. New players get a share in any case: servers recognise copies of a player by the first one.
  void UpdateShare(PlayerData& player);
  /// Removes data of the previous player: reports, and boosters taken along to a level.
  void ForgetPlayer();
  /// Creates the pending transaction from all changes since the last synchronisation.
  void MakePendingTransaction(PlayerData& player, std::shared_ptr<const PlayerData> cached);
  void Describe(Fields& fields) override;

 private:
  /// The id of this run's share.
  std::string _run;
};
