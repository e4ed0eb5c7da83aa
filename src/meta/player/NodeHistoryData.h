#pragma once

#include "framework/profiles/Dto.h"

/// How a level went before it was won.
class LevelHistoryData : public PlayerRecord<LevelHistoryData> {
 public:
  int32_t NumberOfLossesBeforeWinning = 0;

  void Describe(Fields& fields) override {
    fields("NumberOfLossesBeforeWinning", NumberOfLossesBeforeWinning);
  }
};

/// How the levels of one node of the map went.
class NodeHistoryData : public CopiedByValue<NodeHistoryData, ExtendableDto<NodeHistoryData>> {
 public:
  NodeHistoryData() : CopiedByValue("NodeHistoryData") {}

 protected:
  using CopiedByValue::CopiedByValue;
};

class LevelNodeHistoryData : public CopiedByValue<LevelNodeHistoryData, NodeHistoryData> {
 public:
  LevelHistoryData Level;

  LevelNodeHistoryData() : CopiedByValue("LevelNodeHistoryData") {}
  void Describe(Fields& fields) override {
    NodeHistoryData::Describe(fields);
    fields("Level", Level);
  }
};

class GateHistoryData : public CopiedByValue<GateHistoryData, NodeHistoryData> {
 public:
  /// In the order of the gate.
  std::vector<LevelHistoryData> Levels;

  GateHistoryData() : CopiedByValue("GateHistoryData") {}
  void Describe(Fields& fields) override {
    NodeHistoryData::Describe(fields);
    fields("Levels", Levels);
  }
};

class ShopHistoryData : public CopiedByValue<ShopHistoryData, NodeHistoryData> {
 public:
  /// In the order of the shop.
  std::vector<LevelHistoryData> Levels;

  ShopHistoryData() : CopiedByValue("ShopHistoryData") {}
  void Describe(Fields& fields) override {
    NodeHistoryData::Describe(fields);
    fields("Levels", Levels);
  }
};
