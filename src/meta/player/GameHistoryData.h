#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/ProfileConverter.h"
#include "framework/profiles/RecordMap.h"
#include "meta/player/NodeHistoryData.h"

class NodeProfile;
struct LevelLocation;

/// The player's results in all levels.
class GameHistoryData : public PlayerRecord<GameHistoryData> {
 public:
  int32_t NumberOfLevelWins = 0;
  int32_t NumbersOfTimesRanOutOfMoves = 0;
  int32_t NumberOfLevelLosses = 0;
  int32_t NumberOfLevelQuits = 0;
  int32_t NumberOfLevelStarts = 0;
  int32_t NumberOfOutOfLives = 0;
  /// Number of times that the device's clock was set back.
  int32_t NumberOfSuspiciousLives = 0;
  std::string LastLevelPlayed;
  std::string LastModePlayed;
  /// Levels and gates by exported location.
  RecordMap<NodeHistoryData> LinearHistory;
  /// Shops by exported location.
  RecordMap<NodeHistoryData> NonLinearHistory;

  /// Returns the node's history and creates it if necessary. For a null node, returns one that isn't stored.
  std::shared_ptr<NodeHistoryData> GetNodeHistory(const NodeProfile* node);
  /// Returns the level's history within its node. Never null: if the node is null or has no such level,
  /// returns a record that isn't stored.
  std::shared_ptr<LevelHistoryData> GetLevelHistory(const NodeProfile* node, const LevelLocation& level);

  void Merge(const GameHistoryData& local, const GameHistoryData& cache,
             const GameHistoryData& remote) override;
  bool HasSameValues(const GameHistoryData& other) const;
  /// Selects the classes of node histories.
  static std::shared_ptr<const BaseProfileConverter> NodeHistoryConvertors();
  void Describe(Fields& fields) override;
};
