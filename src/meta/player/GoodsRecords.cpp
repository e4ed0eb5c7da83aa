/*
 * Keeps the goods that a player won and spent as numbered records, merges the records of two
 * documents and converts them to compact stored forms. A change first raises the record's number
 * and then edits its goods. Merging compares only the numbers, so goods that are edited without
 * `Change` would go unnoticed. Reading either stored form replaces all records.
 */
#include "meta/player/GoodsRecords.h"

#include "framework/profiles/JsonHelper.h"
#include "meta/rewards/RewardIds.h"

GoodsRecord& GoodsRecords::Change(const std::string& id) {
  if (!Contains(id)) Set(id, std::make_shared<GoodsRecord>());
  GoodsRecord& record = *Get(id);
  // Only a damaged number is that high.
  if (record.Number < INT32_MAX) ++record.Number;
  return record;
}

// Adds up rewards with the same id. A second call for the same payment would add them again, so
// check `Contains` first, as `LivesModule::AddLives` does.
void GoodsRecords::AddPayment(const std::string& id, const std::vector<RewardGrant>& rewards) {
  GoodsCount& goods = Change(id).Goods;
  for (const RewardGrant& reward : rewards) goods[reward.Id] += reward.Amount;
}

void GoodsRecords::Merge(const GoodsRecords& other) {
  for (const auto& [id, record] : other) {
    if (Lacks(id, record)) Set(id, record.Copy());
  }
}

bool GoodsRecords::Lacks(const GoodsRecords& other) const {
  for (const auto& [id, record] : other) {
    if (Lacks(id, record)) return true;
  }
  return false;
}

// With equal numbers, the record here stays, so repeating a merge changes nothing.
bool GoodsRecords::Lacks(const std::string& id, const GoodsRecord& record) const {
  const GoodsRecord* known = Find(id);
  return !known || known->Number < record.Number;
}

void GoodsRecords::VisitAsData(Fields& fields) {
  OrderedMap<std::string, AnyValue::List> shares;
  if (!fields.IsReading()) {
    for (const auto& [id, record] : *this) {
      AnyValue::List share = {record.Number, record.Goods.Get(RewardIds::Coin)};
      for (const auto& [name, amount] : record.Goods) {
        if (name != RewardIds::Coin && amount != 0) share.insert(share.end(), {name, amount});
      }
      shares.Set(id, std::move(share));
    }
  }
  fields.Visit(shares);
  if (!fields.IsReading()) return;
  Records all;
  for (const auto& [id, share] : shares) {
    // Returns 0 if the entry is missing or has another type, so that a damaged list still gives a
    // record.
    const auto numberAt = [&share = share](size_t place) {
      const auto* number = place < share.size() ? share[place].As<int64_t>() : nullptr;
      return number ? *number : 0;
    };
    auto record = std::make_shared<GoodsRecord>();
    record->Number = static_cast<int32_t>(std::clamp<int64_t>(numberAt(0), 0, INT32_MAX));
    record->Goods.Set(RewardIds::Coin, numberAt(1));
    // Names and amounts alternate from here on. A pair whose name isn't text is skipped.
    for (size_t i = 2; i < share.size(); i += 2) {
      if (const auto* name = share[i].As<std::string>()) record->Goods.Set(*name, numberAt(i + 1));
    }
    all.Set(id, std::move(record));
  }
  *this = GoodsRecords(std::move(all));
}

void PaymentRecords::KeepLatest(size_t most) {
  std::vector<std::string> ids;
  for (const auto& [id, record] : *this) {
    if (record.Goods.IsZero()) ids.push_back(id);
  }
  // With 5 such records and a limit of 3, removes the first 2. The limit is added to `i` because
  // subtracting it from the unsigned size would underflow if there are fewer records.
  for (size_t i = 0; i + most < ids.size(); ++i) Remove(ids[i]);
}

void PaymentRecords::VisitAsData(Fields& fields) {
  // Goods as JSON text -> payment's id -> record's number.
  OrderedMap<std::string, OrderedMap<std::string, int32_t>> payments;
  if (!fields.IsReading()) {
    for (const auto& [id, record] : *this) payments[WriteJson(record.Goods)].Set(id, record.Number);
  }
  fields.Visit(payments);
  if (!fields.IsReading()) return;
  Records all;
  for (const auto& [goods, numbers] : payments) {
    auto record = std::make_shared<GoodsRecord>();
    const auto readGoods = JsonHelper::DeserializeObject<GoodsCount>(goods);
    if (readGoods) record->Goods = *readGoods;
    for (const auto& [id, stored] : numbers) {
      // If the goods are damaged, a merge takes the payment from the other document.
      const int32_t number = readGoods ? stored : 0;
      // The ids share the record, which saves memory.
      if (record->Number != number) record = record->Copy();
      // For the numbers 1, 1 and 2, the first two ids share a record and the third gets a copy.
      // Without the copy, this line would also change the records that are already in the map.
      record->Number = number;
      all.Set(id, record);
    }
  }
  *this = PaymentRecords(std::move(all));
}

void GoodsRecord::Describe(Fields& fields) {
  fields("Number", Number);
  fields("Goods", Goods);
}
