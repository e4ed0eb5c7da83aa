#include "meta/account/AccountData.h"

#include <algorithm>

#include "framework/core/Text.h"
#include "framework/values/Guid.h"
#include "meta/player/PlayerData.h"

namespace {

/// Of the goods, what the earlier changes didn't bring.
void AddChange(std::vector<SavedChange>& changes, const std::string& id, GoodsCount goods) {
  for (const SavedChange& earlier : changes) goods.Add(earlier.Goods, -1);
  const bool isEmpty = std::ranges::all_of(goods, [](const auto& one) { return one.second == 0; });
  if (!id.empty() && !isEmpty) changes.emplace_back(id, std::move(goods));
}

}  // namespace

void GameSparksCredentials::Describe(Fields& fields) {
  fields("Username", Username);
  fields("Password", Password);
}

void PlayerDelta::Describe(Fields& fields) {
  fields("Id", Id);
  fields("Number", Number);
  fields("Parts", Parts);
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
  fields("NumberOfTransactions", NumberOfTransactions);
  fields("LastNumbers", LastNumbers);
  fields("UnsentChanges", UnsentChanges);
  fields("NextChange", NextChange);
  fields("AccountsElsewhere", AccountsElsewhere);
  fields("InstantReplayQueue", InstantReplayQueue);
  fields("ClientLogQueue", ClientLogQueue);
  fields("ReadRequests", ReadRequests);
}

void AccountData::TakeNewDeviceId() {
  DeviceId = MakeGuid();
  LastNumbers.Clear();
}

void AccountData::GoOnFrom(const PlayerData& onServer) {
  // It came back from an older backup while the player was elsewhere.
  if (onServer.DeviceShares.Get(DeviceId).Number < LastNumbers.Get(onServer.gameSparksId.value_or("")))
    TakeNewDeviceId();
}

void AccountData::BeginRun(const PlayerData& player, const PlayerData& cached) {
  constexpr size_t kept = 30;
  const bool isPending = PendingTransaction && PendingTransaction->IsValid();
  if (isPending) KeepPendingTransaction();
  AddChange(UnsentChanges, std::exchange(NextChange, MakeGuid()),
            GoodsCount::Since(isPending ? *PendingTransaction->Local : cached, player));
  if (UnsentChanges.size() <= kept) return;
  UnsentChanges[1].Goods.Add(UnsentChanges[0].Goods);
  UnsentChanges.erase(UnsentChanges.begin());
}

void AccountData::KeepPendingTransaction() {
  if (!PendingTransaction || !PendingTransaction->IsValid()) return;
  PlayerDelta& kept = *PendingTransaction;
  AddChange(kept.Parts, kept.Id, GoodsCount::Since(*kept.Cached, *kept.Local));
}

void AccountData::MakePendingTransaction(std::shared_ptr<const PlayerData> player,
                                         std::shared_ptr<const PlayerData> cached) {
  PlayerDelta& made = PendingTransaction.emplace();
  made.Id = std::exchange(NextChange, MakeGuid());
  if (made.Id.empty()) made.Id = MakeGuid();
  made.Number = ++NumberOfTransactions;
  made.Cached = std::move(cached);
  made.Local = std::move(player);
  made.Parts = std::exchange(UnsentChanges, {});
}

void AccountData::DropPendingTransaction() {
  if (!PendingTransaction) return;
  std::vector<SavedChange>& parts = PendingTransaction->Parts;
  UnsentChanges.insert(UnsentChanges.begin(), parts.begin(), parts.end());
  PendingTransaction.reset();
}

void AccountData::CompletePendingTransaction(const PlayerData& onServer) {
  if (!PendingTransaction) return;
  LastNumbers.Set(onServer.gameSparksId.value_or(""), onServer.DeviceShares.Get(DeviceId).Number);
  // The server would forget the transaction's id with the next one, which names it for good.
  for (const SavedChange& part : PendingTransaction->Parts) {
    if (!onServer.HasSavedChange(part.Id)) UnsentChanges.insert(UnsentChanges.begin(), {part.Id, {}});
  }
  PendingTransaction.reset();
}

AccountElsewhere& AccountData::GetElsewhere(const std::string& id) {
  constexpr size_t kept = 3;
  AccountElsewhere known =
      TakeElsewhere(id).value_or(AccountElsewhere{id, {}, nullptr, nullptr, std::nullopt});
  // Each holds a player's whole document.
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

void AccountData::SetPendingTransactionAside() {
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
  std::erase_if(AccountsElsewhere,
                [&](const AccountElsewhere& one) { return !one.Left || one.Id == nextAccount; });
}
