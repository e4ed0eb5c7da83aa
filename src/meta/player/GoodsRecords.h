#pragma once

#include "framework/economy/RewardGrant.h"
#include "framework/profiles/Dto.h"
#include "framework/profiles/RecordMap.h"
#include "meta/player/GoodsCount.h"

/// Goods that the player won and spent on one occasion.
class GoodsRecord : public PlayerRecord<GoodsRecord> {
 public:
  /// Incremented by each change.
  int32_t Number = 0;
  GoodsCount Goods;

  void Describe(Fields& fields) override {
    fields("Number", Number);
    fields("Goods", Goods);
  }
};

/// All changes of the player's goods, by occasion. There are two kinds:
///
/// - Shares: what the player won and spent in one run of the game. Only this run changes its share, so the
///   version with the highest number includes all others. `AccountData::BeginRun` starts a new run.
/// - Payments: rewards that are granted only once, for a task, an order, an event or an opened box. If two
///   offline devices grant them, the identical id reveals this. Payments never change.
///
/// Records are never removed or combined. Hence documents can be merged in any order and repeatedly, and it
/// doesn't matter what a device or a restored server has missed or forgotten.
class GoodsRecords : public RecordMap<GoodsRecord> {
 public:
  using RecordMap::RecordMap;
  /// Id of the share with the goods that the player had before there were records.
  static constexpr const char* Start = "start";

  bool Contains(const std::string& id) const { return Find(id); }
  /// Returns the record for a change, with its next number. Creates it if necessary.
  GoodsRecord& Change(const std::string& id);
  void AddPayment(const std::string& id, const std::vector<RewardGrant>& rewards);
  /// Adds the records of the other document that are newer or missing here.
  void Merge(const GoodsRecords& other);
  /// Returns whether `Merge` would add anything.
  bool Lacks(const GoodsRecords& other) const;

 private:
  bool Lacks(const std::string& id, const GoodsRecord& record) const;
};

/// Describes payments. Also reads the list in which earlier versions stored them. Their goods are part of the
/// share `GoodsRecords::Start`, so only their ids are kept.
void DescribePayments(Fields& fields, const char* key, GoodsRecords& payments, const char* earlierKey);
