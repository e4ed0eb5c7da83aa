#pragma once

#include "framework/profiles/Dto.h"

/// Results in a level before it was first won.
class LevelHistoryData : public PlayerRecord<LevelHistoryData> {
 public:
  int32_t NumberOfLossesBeforeWinning = 0;

  void Merge(const LevelHistoryData& local, const LevelHistoryData& cache,
             const LevelHistoryData& remote) override;
  bool HasSameValues(const LevelHistoryData& other) const {
    return NumberOfLossesBeforeWinning == other.NumberOfLossesBeforeWinning;
  }
  void Describe(Fields& fields) override;
};

/// Results in the levels of a node.
class NodeHistoryData : public CopiedByValue<NodeHistoryData, ExtendableDto<NodeHistoryData>> {
 public:
  NodeHistoryData();

  /// Returns whether any level of the node was lost before it was first won. Always false for shops.
  virtual bool DidPartiallyFailToAttempt() const { return false; }
  /// Returns the level at this position, starting at 1, or null.
  virtual LevelHistoryData* GetNumber(int place) { return nullptr; }
  /// The arguments have the same class as this object.
  void Merge(const NodeHistoryData&, const NodeHistoryData&, const NodeHistoryData&) override {}

 protected:
  using CopiedByValue::CopiedByValue;
};

class LevelNodeHistoryData : public CopiedByValue<LevelNodeHistoryData, NodeHistoryData> {
 public:
  LevelHistoryData Level;

  LevelNodeHistoryData();

  bool DidPartiallyFailToAttempt() const override { return Level.NumberOfLossesBeforeWinning > 0; }
  LevelHistoryData* GetNumber(int) override { return &Level; }
  void Merge(const NodeHistoryData& local, const NodeHistoryData& cache,
             const NodeHistoryData& remote) override;
  bool HasSameValues(const LevelNodeHistoryData& other) const { return Level.HasSameValues(other.Level); }
  void Describe(Fields& fields) override;
};

/// Results in the levels of a gate or shop.
class LevelGroupHistoryData : public NodeHistoryData {
 public:
  /// In the order of the node's levels.
  std::vector<LevelHistoryData> Levels;

  LevelHistoryData* GetNumber(int place) override {
    return place < 1 || place > static_cast<int>(Levels.size()) ? nullptr : &Levels[place - 1];
  }
  void Merge(const NodeHistoryData& local, const NodeHistoryData& cache,
             const NodeHistoryData& remote) override;
  /// Compares only levels that exist in both.
  bool HasSameValues(const LevelGroupHistoryData& other) const;
  void Describe(Fields& fields) override;

 protected:
  using NodeHistoryData::NodeHistoryData;
};

class GateHistoryData : public CopiedByValue<GateHistoryData, LevelGroupHistoryData> {
 public:
  GateHistoryData();
  /// Creates the history of a gate.
  static std::shared_ptr<GateHistoryData> MakeHistory();

  bool DidPartiallyFailToAttempt() const override;
  bool HasSameValues(const GateHistoryData& other) const {
    return LevelGroupHistoryData::HasSameValues(other);
  }
};

class ShopHistoryData : public CopiedByValue<ShopHistoryData, LevelGroupHistoryData> {
 public:
  ShopHistoryData();
  /// Returns an empty history with an entry for each level of a shop.
  static std::shared_ptr<ShopHistoryData> MakeHistory();

  bool HasSameValues(const ShopHistoryData& other) const {
    return LevelGroupHistoryData::HasSameValues(other);
  }
};
