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
  fields("Chain", Chain);
  fields("PendingTransaction", PendingTransaction);
  fields("AccountsElsewhere", AccountsElsewhere);
  fields("InstantReplayQueue", InstantReplayQueue);
  fields("ClientLogQueue", ClientLogQueue);
  fields("ReadRequests", ReadRequests);
}

void AccountData::BeginRun() {
  _run.clear();
  _shareNumber = 0;
}

RunShare& AccountData::GetNextShare(PlayerData& player) {
  // If the numbers differ, the player's document was replaced or lacks the share. A new run then starts,
  // because a lower number would make this share look outdated to other devices.
  if (_run.empty() || player.RunShares.Get(_run).Number != _shareNumber || _shareNumber == INT32_MAX) {
    _run = RunId::MakeNext(player.RunShares, Chain);
    _shareNumber = 0;
  }
  RunShare& share = player.RunShares[_run];
  _shareNumber = ++share.Number;
  return share;
}

// Settles payments above `PlayerData::MaxPayments`, oldest first: removes them and adds their goods to this
// run's share. Each device settles only its own payments, once the server has received them.
void AccountData::SettleOldPayments(PlayerData& player, const PlayerData& cached) {
  const int32_t payer = PaidRewards::CodeOf(DeviceId);
  const auto lists = player.PaidOnce();
  const auto known = std::as_const(cached).PaidOnce();
  for (size_t i = 0; i < lists.size(); ++i) {
    for (PaidRewards& payment : *lists[i]) {
      if (payment.Payer == 0 && !PaidRewards::Has(*known[i], payment.Id)) payment.Payer = payer;
    }
  }
  const auto isLong = [](const PaidRewards::List* list) { return list->size() > PlayerData::MaxPayments; };
  if (std::ranges::none_of(lists, isLong)) return;

  const GoodsCount before = GoodsCount::Paid(player, {});
  const size_t settled = player.SettledPayments.size();
  for (size_t i = 0; i < lists.size(); ++i) {
    size_t surplus = lists[i]->size() - std::min(lists[i]->size(), PlayerData::MaxPayments);
    std::erase_if(*lists[i], [&](const PaidRewards& payment) {
      if (surplus == 0) return false;
      --surplus;
      const PaidRewards* sent = PaidRewards::Find(*known[i], payment.Id);
      if (!sent || sent->Payer != payer) return false;
      player.SettledPayments.push_back(PaidRewards::CodeOf(payment.Id));
      return true;
    });
  }
  if (player.SettledPayments.size() == settled) return;
  GetNextShare(player).Goods.Add(before).Subtract(GoodsCount::Paid(player, {}));
  // With a later `SharesSince`, `PlayerDeltaMerge` prefers these sums to those of a restored backup.
  for (const auto& [run, share] : cached.RunShares)
    player.SharesSince = std::max(player.SharesSince, share.Time);
}

void AccountData::UpdateShare(PlayerData& player, const PlayerData& cached) {
  const bool isPending = PendingTransaction && PendingTransaction->IsValid() &&
                         PendingTransaction->Local->gameSparksId == player.gameSparksId;
  // Changes in the pending transaction must not be counted again. If an older version of the game created it,
  // they have no share.
  const GoodsCount more = GoodsCount::Uncounted(isPending ? *PendingTransaction->Local : cached, player);
  if (!more.IsZero()) GetNextShare(player).Goods.Add(more);
}

void AccountData::MakePendingTransaction(PlayerData& player, std::shared_ptr<const PlayerData> cached) {
  UpdateShare(player, *cached);
  SettleOldPayments(player, *cached);
  // The share's number also increases for changes without goods, so that a server restored from an older
  // backup can be recognised.
  if (!player.IsEqual(cached.get())) GetNextShare(player);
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
