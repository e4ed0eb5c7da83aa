/*
 * Stores the device's own data, parses and filters live-ops messages, and prepares the player's
 * changes for the server. The Describe methods serve both reading and writing, so a field's name
 * is part of the stored format. Changes of goods are first recorded in the share of the current
 * run; then MakePendingTransaction freezes a copy of the player beside the last synchronised
 * document.
 */
#include "meta/account/AccountData.h"

#include <algorithm>

#include "framework/core/Text.h"
#include "framework/values/Guid.h"
#include "meta/player/PlayerData.h"

void GameSparksCredentials::Describe(Fields& fields) {
  fields("Username", Username);
  fields("Password", Password);
  fields("Server", Server);
}

void PlayerDelta::Describe(Fields& fields) {
  fields("Id", Id);
  fields("Cached", Cached);
  fields("Local", Local);
}

// Validity is checked first, because Local may be null. A missing Facebook id and an empty one
// count the same.
bool ReplacedPlayer::IsOwnGame() const {
  return IsValid() && Local->facebookId.value_or("").empty();
}

void ReplacedPlayer::Describe(Fields& fields) {
  fields("Id", Id);
  // Must come before Cached, which is restored from it. The comparison is by pointer: if both are
  // the same object, null is written, and reading null makes Cached share Local again.
  fields("Local", Local);
  // Stored only if it differs.
  std::shared_ptr<const PlayerData> cached = Cached == Local ? nullptr : Cached;
  fields("Cached", cached);
  if (fields.IsReading()) Cached = cached ? std::move(cached) : Local;
  fields("Credentials", Credentials);
}

void ReplacedPlayersData::Describe(Fields& fields) {
  fields("Players", Players);
}

// For example, " B_promo ; 12-31-2030 18:00 Z" gives the key "B_promo" and the end "12-31-2030
// 18:00 Z". Line breaks are removed even inside a part, other white space just at its ends. Parts
// after the second are ignored, and ";12-31-2030" gives nothing, as its key is empty.
std::optional<LiveOpsInputData> LiveOpsInputData::MakeFromRawMessage(const std::string& text) {
  const auto clean = [](std::string part) {
    std::erase(part, '\n');
    constexpr const char* space = " \t\r\v\f";
    const size_t start = part.find_first_not_of(space);
    return start == part.npos ? "" : part.substr(start, part.find_last_not_of(space) + 1 - start);
  };
  const std::vector<std::string> parts = Split(text, ';');
  LiveOpsInputData message{clean(parts[0]), parts.size() > 1 ? clean(parts[1]) : ""};
  if (message.MessageKey.empty()) return std::nullopt;
  return message;
}

std::string LiveOpsInputData::DebugLoggingString() const {
  if (MessageKey.empty() && EventEndTimerOverride.empty()) return "Data Received was null or empty";
  return (MessageKey.empty() ? "" : "Message Key: " + MessageKey) +
         (EventEndTimerOverride.empty() ? "" : " EventTimerOverride: " + EventEndTimerOverride);
}

// Compares keys alone, so a message with a new end also counts as queued unless RemoveOutdated has
// removed the older one.
bool LiveOpsQueueData::IsMessageAlreadyQueued(const LiveOpsInputData& message) const {
  const auto holds = [&](const std::vector<LiveOpsInputData>& messages) {
    return std::any_of(messages.begin(), messages.end(),
                       [&](const auto& other) { return other.MessageKey == message.MessageKey; });
  };
  return holds(QueuedInputMessages) || holds(DelayedInputMessages) || holds(UnclaimedInputMessages);
}

// Ends are compared as text, so a stored message without an end is removed too, while one with the
// identical end stays.
bool LiveOpsQueueData::RemoveOutdated(const LiveOpsInputData& message) {
  if (message.EventEndTimerOverride.empty()) return false;
  size_t count = 0;
  for (auto* messages : {&QueuedInputMessages, &DelayedInputMessages, &UnclaimedInputMessages}) {
    count += std::erase_if(*messages, [&](const LiveOpsInputData& other) {
      return other.MessageKey == message.MessageKey &&
             other.EventEndTimerOverride != message.EventEndTimerOverride;
    });
  }
  return count > 0;
}

void LiveOpsInputData::Describe(Fields& fields) {
  fields("MessageKey", MessageKey);
  fields("EventEndTimerOverride", EventEndTimerOverride);
  fields("Run", Run);
}

void LiveOpsPrizes::Describe(Fields& fields) {
  fields("MessageKey", MessageKey);
  fields("Rewards", Rewards);
}

void LiveOpsQueueData::Describe(Fields& fields) {
  fields("QueuedInputMessages", QueuedInputMessages);
  fields("DelayedInputMessages", DelayedInputMessages);
  fields("UnclaimedInputMessages", UnclaimedInputMessages);
  fields("UnannouncedPrizes", UnannouncedPrizes);
  fields("KnownRuns", KnownRuns);
}

void AccountData::Describe(Fields& fields) {
  PlaythroughData::Describe(fields);
  fields("LiveOpsQueue", LiveOpsQueue);
  fields("Credentials", Credentials);
  fields("DeviceId", DeviceId);
  fields("PendingTransaction", PendingTransaction);
  fields("InstantReplayQueue", InstantReplayQueue);
  fields("ClientLogQueue", ClientLogQueue);
  fields("ReadRequests", ReadRequests);
}

// The id isn't part of Describe, so reading stored data doesn't bring back the share of an earlier
// run.
void AccountData::BeginRun() {
  _run = MakeGuid().substr(0, 13);
}

// Adds just the difference between the goods owned and those recorded: with 120 coins owned and
// 100 recorded, 20 go to this run's share.
void AccountData::UpdateShare(PlayerData& player) {
  const GoodsCount more = GoodsCount::Of(player).Subtract(GoodsCount::Recorded(player));
  if (!more.IsZero() || player.RunShares.empty()) player.RunShares.Change(_run).Goods.Add(more);
}

// Credentials, the pending transaction and the queued messages stay.
void AccountData::ForgetPlayer() {
  BoostersTakenAlong.clear();
  LiveOpsQueue.UnannouncedPrizes.clear();
  InstantReplayQueue.Queue.clear();
  ClientLogQueue.Queue.clear();
}

// The shares are updated before the player is copied, or the copy would lack the latest changes. A
// new id is made at each call, and an earlier pending transaction is replaced. cached is moved
// last, because the comparison still needs it.
void AccountData::MakePendingTransaction(PlayerData& player, std::shared_ptr<const PlayerData> cached) {
  UpdateShare(player);
  // The share's number also increases for changes without goods, so that a server restored from an older
  // backup can be recognised.
  if (!player.IsEqual(cached.get())) player.RunShares.Change(_run);
  PendingTransaction = PlayerDelta(MakeGuid(), std::move(cached), player.Copy());
}
