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

/// A live-ops message: which event it is about, and perhaps when that ends.
class LiveOpsInputData {
 public:
  /// As it arrived; `LiveOpsEventIdentifier` reads it.
  std::string MessageKey;
  /// A date as "12-31-2030 18:00 Z"; "IGNORE" takes an earlier one back.
  std::string EventEndTimerOverride;

  /// From a text such as "B_summer_promo;12-31-2030 18:00 Z". Nothing when it has no key.
  static std::optional<LiveOpsInputData> MakeFromRawMessage(const std::string& text);
  /// For the log.
  std::string DebugLoggingString() const;
  void Describe(Fields& fields);
};

/// What an event gave when it ended. The player has it already, but doesn't know.
class LiveOpsPrizes {
 public:
  /// Of the message that would have given it.
  std::string MessageKey;
  std::vector<RewardGrant> Rewards;
  void Describe(Fields& fields);
};

/// Live-ops messages that wait for being handled, or for content that is still to be downloaded.
class LiveOpsQueueData {
 public:
  std::vector<LiveOpsInputData> QueuedInputMessages;
  /// Their events aren't known on this device yet.
  std::vector<LiveOpsInputData> DelayedInputMessages;
  /// Their rewards are on offer, and not taken yet.
  std::vector<LiveOpsInputData> UnclaimedInputMessages;
  std::vector<LiveOpsPrizes> UntoldPrizes;

  /// One with the same key waits, whatever end it names.
  bool IsMessageAlreadyQueued(const LiveOpsInputData& message) const;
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
  /// The chain of this device's runs: see `RunShare`.
  std::string Chain;
  /// The one that was left last comes last.
  std::vector<AccountElsewhere> AccountsElsewhere;
  GameSparksEventQueue<InstantReplay> InstantReplayQueue;
  GameSparksEventQueue<ClientLogEvent> ClientLogQueue;
  /// Requests of friends whose gifts the player has got, but which the social network may still hold.
  std::vector<std::string> ReadRequests;

  /// Call this when the game continues from a document that others may continue from, too.
  void BeginRun();
  /// Adds changes of the player's goods to this run's share. Call this before each copy that is saved or
  /// sent.
  void UpdateShare(PlayerData& player, const PlayerData& cached);
  /// With everything that the device did since it last agreed with the server.
  void MakePendingTransaction(PlayerData& player, std::shared_ptr<const PlayerData> cached);
  /// What is known of this account, to be filled in. Good until the next call.
  AccountElsewhere& GetElsewhere(const std::string& id);
  /// None when the player wasn't there. Forgets it.
  std::optional<AccountElsewhere> TakeElsewhere(const std::string& id);
  /// The account in use isn't the one that it is for.
  void SetPendingTransactionAside();
  /// Somebody else is played with from now on, in that account. What this player did waits wherever it is
  /// still missing.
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
