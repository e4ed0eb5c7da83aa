#include "meta/player/GoodsRecords.h"

#include "framework/profiles/JsonHelper.h"

GoodsRecord& GoodsRecords::Change(const std::string& id) {
  if (!Contains(id)) Set(id, std::make_shared<GoodsRecord>());
  GoodsRecord& record = *Get(id);
  // Only a damaged number is that high.
  if (record.Number < INT32_MAX) ++record.Number;
  return record;
}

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

bool GoodsRecords::Lacks(const std::string& id, const GoodsRecord& record) const {
  const GoodsRecord* known = Find(id);
  return !known || known->Number < record.Number;
}

void PaymentRecords::KeepLatest(size_t most) {
  const std::vector<std::string> ids = Keys();
  for (size_t i = 0; i + most < ids.size(); ++i) {
    if (Find(ids[i])->Goods.IsZero()) Remove(ids[i]);
  }
}

void PaymentRecords::VisitAsData(Fields& fields) {
  // By the goods as JSON text, then by id: the record's number.
  OrderedMap<std::string, OrderedMap<std::string, int32_t>> payments;
  if (!fields.IsReading()) {
    for (const auto& [id, record] : *this) payments[WriteJson(record.Goods)].Set(id, record.Number);
  }
  fields.Visit(payments);
  if (!fields.IsReading()) return;
  Records all;
  for (const auto& [goods, numbers] : payments) {
    auto record = std::make_shared<GoodsRecord>();
    if (const auto known = JsonHelper::DeserializeObject<GoodsCount>(goods)) record->Goods = *known;
    for (const auto& [id, number] : numbers) {
      // The ids share the record, which saves memory.
      if (record->Number != number) record = record->Copy();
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
