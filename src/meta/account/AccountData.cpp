#include "meta/account/AccountData.h"

#include <algorithm>

#include "framework/core/Text.h"
#include "framework/values/Guid.h"
#include "meta/player/PlayerData.h"

void GameSparksCredentials::Describe(Fields& fields) {
  fields("Username", Username);
  fields("Password", Password);
}

void PlayerDelta::Describe(Fields& fields) {
  fields("Id", Id);
  fields("Cached", Cached);
  fields("Local", Local);
}

void AccountElsewhere::Describe(Fields& fields) {
  fields("Id", Id);
  fields("Credentials", Credentials);
  fields("Cached", Cached);
  fields("Left", Left);
  fields("PendingTransaction", PendingTransaction);
}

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

bool LiveOpsQueueData::IsMessageAlreadyQueued(const LiveOpsInputData& message) const {
  const auto holds = [&](const std::vector<LiveOpsInputData>& messages) {
    return std::any_of(messages.begin(), messages.end(),
                       [&](const auto& other) { return other.MessageKey == message.MessageKey; });
  };
  return holds(QueuedInputMessages) || holds(DelayedInputMessages) || holds(UnclaimedInputMessages);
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
  fields("UntoldPrizes", UntoldPrizes);
}

void AccountData::Describe(Fields& fields) {
  PlaythroughData::Describe(fields);
  fields("LiveOpsQueue", LiveOpsQueue);
  fields("GameSparksCredentials", GameSparksCredentials);
  fields("DeviceCredentials", DeviceCredentials);
  fields("DeviceId", DeviceId);
  fields("PendingTransaction", PendingTransaction);
  fields("AccountsElsewhere", AccountsElsewhere);
  fields("InstantReplayQueue", InstantReplayQueue);
  fields("ClientLogQueue", ClientLogQueue);
  fields("ReadRequests", ReadRequests);
}

void AccountData::BeginRun() {
  _run = MakeGuid().substr(0, 13);
}

void AccountData::UpdateShare(PlayerData& player) {
  const GoodsCount more = GoodsCount::Of(player).Subtract(GoodsCount::Recorded(player));
  if (!more.IsZero()) player.RunShares.Change(_run).Goods.Add(more);
}

void AccountData::MakePendingTransaction(PlayerData& player, std::shared_ptr<const PlayerData> cached) {
  UpdateShare(player);
  // The share's number also increases for changes without goods, so that a server restored from an older
  // backup can be recognised.
  if (!player.IsEqual(cached.get())) player.RunShares.Change(_run);
  PendingTransaction = PlayerDelta(MakeGuid(), std::move(cached), player.Copy());
}

AccountElsewhere& AccountData::GetElsewhere(const std::string& id) {
  constexpr size_t kept = 3;
  AccountElsewhere known =
      TakeElsewhere(id).value_or(AccountElsewhere{id, {}, nullptr, nullptr, std::nullopt});
  // Limited, because each entry holds complete player documents.
  if (AccountsElsewhere.size() == kept) AccountsElsewhere.erase(AccountsElsewhere.begin());
  return AccountsElsewhere.emplace_back(std::move(known));
}

std::optional<AccountElsewhere> AccountData::TakeElsewhere(const std::string& id) {
  const auto known = std::ranges::find(AccountsElsewhere, id, &AccountElsewhere::Id);
  if (known == AccountsElsewhere.end()) return std::nullopt;
  std::optional<AccountElsewhere> taken(std::move(*known));
  AccountsElsewhere.erase(known);
  return taken;
}

void AccountData::StashPendingTransaction() {
  const std::string account = PendingTransaction->Local->gameSparksId.value_or("");
  GetElsewhere(account).PendingTransaction = std::exchange(PendingTransaction, std::nullopt);
}

void AccountData::LeavePlayer(const PlayerData& player, const std::string& nextAccount) {
  std::shared_ptr<const PlayerData> left;
  for (AccountElsewhere& one : AccountsElsewhere) {
    if (!one.Cached || one.Cached->QuillbayId != player.QuillbayId) continue;
    if (!left) left = player.Copy();
    one.Left = left;
  }
  std::erase_if(AccountsElsewhere, [&](const AccountElsewhere& one) {
    return !one.HasWaitingPlayer() || one.Id == nextAccount;
  });
}
