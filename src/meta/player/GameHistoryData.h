#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/ProfileConverter.h"
#include "meta/player/NodeHistoryData.h"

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
  OrderedMap<std::string, std::shared_ptr<NodeHistoryData>> LinearHistory;
  /// Shops.
  OrderedMap<std::string, std::shared_ptr<NodeHistoryData>> NonLinearHistory;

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
