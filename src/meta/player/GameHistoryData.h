#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/ProfileConverter.h"
#include "framework/profiles/RecordMap.h"
#include "meta/player/NodeHistoryData.h"

class NodeProfile;
struct LevelLocation;

/// How the player's levels went.
class GameHistoryData : public PlayerRecord<GameHistoryData> {
 public:
  int32_t NumberOfLevelWins = 0;
  int32_t NumbersOfTimesRanOutOfMoves = 0;
  int32_t NumberOfLevelLosses = 0;
  int32_t NumberOfLevelQuits = 0;
  int32_t NumberOfLevelStarts = 0;
  int32_t NumberOfOutOfLives = 0;
  /// How often the device's clock went backwards.
  int32_t NumberOfSuspiciousLives = 0;
  std::string LastLevelPlayed;
  std::string LastModePlayed;
  /// Levels and gates, by their exported location.
  RecordMap<NodeHistoryData> LinearHistory;
  /// Shops.
  RecordMap<NodeHistoryData> NonLinearHistory;

  /// The node's history, which is made at the first question. For no node, one that isn't kept.
  std::shared_ptr<NodeHistoryData> GetNodeHistory(const NodeProfile* node);
  /// The level's history within its node's. Never null: what is written to one of a place that the node
  /// doesn't have is lost.
  std::shared_ptr<LevelHistoryData> GetLevelHistory(const NodeProfile* node, const LevelLocation& level);

  void Merge(const GameHistoryData& local, const GameHistoryData& cache,
             const GameHistoryData& remote) override;
  bool HasSameValues(const GameHistoryData& other) const;
  /// Chooses the kinds of node histories.
  static std::shared_ptr<const BaseProfileConverter> NodeHistoryConvertors();
  void Describe(Fields& fields) override {
    fields("NumberOfLevelWins", NumberOfLevelWins);
    fields("NumbersOfTimesRanOutOfMoves", NumbersOfTimesRanOutOfMoves);
    fields("NumberOfLevelLosses", NumberOfLevelLosses);
    fields("NumberOfLevelQuits", NumberOfLevelQuits);
    fields("NumberOfLevelStarts", NumberOfLevelStarts);
    fields("NumberOfOutOfLives", NumberOfOutOfLives);
    fields("NumberOfSuspiciousLives", NumberOfSuspiciousLives);
    fields("LastLevelPlayed", LastLevelPlayed);
    fields("LastModePlayed", LastModePlayed);
    fields("LinearHistory", LinearHistory);
    fields("NonLinearHistory", NonLinearHistory);
  }
};
