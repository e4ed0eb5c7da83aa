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

  bool HasSameValues(const GoodsRecord& other) const { return Number == other.Number; }
  void Describe(Fields& fields) override;
};

template <>
struct RecordSum<GoodsRecord> {
  GoodsCount Goods;
  void Add(const GoodsRecord& record) { Goods.Add(record.Goods); }
  void Subtract(const GoodsRecord& record) { Goods.Subtract(record.Goods); }
};

/// Changes of the player's goods (see `GoodsCount`), as records that are never removed. The player
/// has the sum of all records.
///
/// A record is either a share or a payment. A share is what one run of the game has won and spent. Only this
/// run changes it, and increments its number each time. A payment is a reward that may be granted only once:
/// for a task, an order, an event or an opened box. Its id is the same on all devices.
///
/// Merging two documents means taking the records of both. Of a share with two versions, the higher number
/// wins, because that version includes the other. If two offline devices have granted the same payment, they
/// have the same record, which counts once. Documents can therefore be merged repeatedly and in any order,
/// and a server that was restored from a backup gets back what it lost.
class GoodsRecords : public RecordMap<GoodsRecord> {
 public:
  using RecordMap::RecordMap;

  bool Contains(const std::string& id) const { return Find(id); }
  /// Returns the record for a change, with its next number. Creates it if necessary.
  GoodsRecord& Change(const std::string& id);
  void AddPayment(const std::string& id, const std::vector<RewardGrant>& rewards);
  /// Adds the records of the other document that are newer or missing here.
  void Merge(const GoodsRecords& other);
  /// Returns whether `Merge` would add anything.
  bool Lacks(const GoodsRecords& other) const;
  /// Documents contain thousands of shares, and therefore store them as short lists: the number, the coins,
  /// and the names and amounts of other goods, such as `{"id": [7, 120, "booster_tile-pop", -1]}`.
  void VisitAsData(Fields& fields) override;

 private:
  bool Lacks(const std::string& id, const GoodsRecord& record) const;
};

/// Payments only. Players get the same few rewards thousands of times. Documents therefore store each reward
/// once, with the ids and numbers of its payments: `{"{\"coin\":25}": {"first id": 1, "second id": 1}}`.
class PaymentRecords : public GoodsRecords {
 public:
  using GoodsRecords::GoodsRecords;

  /// Removes the oldest records without goods if there are more. The others stay, since the player's goods
  /// are their sum.
  void KeepLatest(size_t most);
  void VisitAsData(Fields& fields) override;
};
