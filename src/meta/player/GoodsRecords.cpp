#include "meta/player/GoodsRecords.h"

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

void GoodsRecord::Describe(Fields& fields) {
  fields("Number", Number);
  fields("Goods", Goods);
}
