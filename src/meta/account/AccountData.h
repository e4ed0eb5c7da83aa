#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/economy/RewardGrant.h"
#include "meta/account/GameSparksEventQueue.h"
#include "meta/player/PlaythroughData.h"

class PlayerData;
class RunShare;

/// Credentials issued by the server for logging in again.
class GameSparksCredentials {
 public:
  std::optional<std::string> Username, Password;
  void Describe(Fields& fields);
};

/// Changes that this device has to send: the document of the last agreement with the server, and the current
/// one. Both are immutable.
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

/// An account that was left before its server knew everything, or that is in another online folder than the
/// one in use.
class AccountElsewhere {
 public:
  std::string Id;
  GameSparksCredentials Credentials;
  /// The last document on which the device and that account's server agreed, or null.
  std::shared_ptr<const PlayerData> Cached;
  /// The account's player as they were left, or null.
  std::shared_ptr<const PlayerData> Left;
  /// Its outcome is unknown.
  std::optional<PlayerDelta> PendingTransaction;

  /// The current player came from this account and has gone on in another one.
  bool IsOfCurrentPlayer() const { return Cached && !Left; }
  /// The account's player isn't the current one, and goes on from `Left` when the account is back.
  bool HasWaitingPlayer() const { return Left != nullptr; }
  void Describe(Fields& fields);
};

/// A live-ops message: the event, and optionally its end.
class LiveOpsInputData {
 public:
  /// Original text; parsed by `LiveOpsEventIdentifier`.
  std::string MessageKey;
  /// A date such as "12-31-2030 18:00 Z". "IGNORE" removes an earlier one.
  std::string EventEndTimerOverride;

  /// Parses a text such as "B_summer_promo;12-31-2030 18:00 Z". Returns nothing without a key.
  static std::optional<LiveOpsInputData> MakeFromRawMessage(const std::string& text);
  /// For the log.
  std::string DebugLoggingString() const;
  void Describe(Fields& fields);
};

/// Rewards that an event granted automatically when it ended. The player hasn't been told yet.
class LiveOpsPrizes {
 public:
  /// Key of the message that would have offered the rewards.
  std::string MessageKey;
  std::vector<RewardGrant> Rewards;
  void Describe(Fields& fields);
};

/// Live-ops messages that haven't been handled yet, or that wait for downloads.
class LiveOpsQueueData {
 public:
  std::vector<LiveOpsInputData> QueuedInputMessages;
  /// Messages whose events aren't available on this device yet.
  std::vector<LiveOpsInputData> DelayedInputMessages;
  /// Messages with rewards that the player hasn't collected.
  std::vector<LiveOpsInputData> UnclaimedInputMessages;
  std::vector<LiveOpsPrizes> UntoldPrizes;

  /// Returns whether a message with the same key is queued, independent of its end.
  bool IsMessageAlreadyQueued(const LiveOpsInputData& message) const;
  void Describe(Fields& fields);
};

/// Data of the device rather than of the player's progress. Owned by the account manager.
class AccountData : public Describable, public PlaythroughData {
 public:
  LiveOpsQueueData LiveOpsQueue;
  ::GameSparksCredentials GameSparksCredentials;
  /// From the last device log-in.
  ::GameSparksCredentials DeviceCredentials;
  /// Key of this device in the player document's `LastTransactions`.
  std::string DeviceId;
  std::optional<PlayerDelta> PendingTransaction;
  /// The chain of this device's runs: see `RunShare`.
  std::string Chain;
  /// Most recently left account last.
  std::vector<AccountElsewhere> AccountsElsewhere;
  GameSparksEventQueue<InstantReplay> InstantReplayQueue;
  GameSparksEventQueue<ClientLogEvent> ClientLogQueue;
  /// Requests whose gifts the player has already received, but which may still exist on the social network.
  std::vector<std::string> ReadRequests;

  /// Call this when the game continues from a document that others may continue from, too.
  void BeginRun();
  /// Adds changes of the player's goods to this run's share. Call this before each copy that is saved or
  /// sent.
  void UpdateShare(PlayerData& player, const PlayerData& cached);
  /// Includes all changes since the last agreement with the server.
  void MakePendingTransaction(PlayerData& player, std::shared_ptr<const PlayerData> cached);
  /// Returns the entry of this account and creates it if necessary. Valid until the next call.
  AccountElsewhere& GetElsewhere(const std::string& id);
  /// Removes and returns the entry, if any.
  std::optional<AccountElsewhere> TakeElsewhere(const std::string& id);
  /// Call it when the pending transaction belongs to another account than the current one.
  void StashPendingTransaction();
  /// Stores the current player, who is replaced by another one in `nextAccount`. Unsent changes are kept.
  void LeavePlayer(const PlayerData& player, const std::string& nextAccount);
  void Describe(Fields& fields) override;

 private:
  RunShare& GetNextShare(PlayerData& player);
  void SettleOldPayments(PlayerData& player, const PlayerData& cached);

  /// The id of this run's share; empty until something changes.
  std::string _run;
  /// The number of this run's share when it was last changed.
  int32_t _shareNumber = 0;
};
