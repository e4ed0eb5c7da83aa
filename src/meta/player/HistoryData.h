#pragma once

#include "framework/profiles/Dto.h"
#include "meta/player/GameHistoryData.h"
#include "meta/player/PurchaseHistoryData.h"
#include "meta/player/RatingHistoryData.h"
#include "meta/player/SocialHistoryData.h"
#include "meta/player/SpendingHistoryData.h"

/// History of the player since the first start.
class HistoryData : public PlayerRecord<HistoryData> {
 public:
  /// Version of the game at the first start. Only read, never set.
  std::string OriginalVersion;
  /// The player's previous id on the server. Only read, never set.
  std::string PreviousGamesparksId;
  SocialHistoryData Social;
  GameHistoryData Game;
  SpendingHistoryData Spend;
  PurchaseHistoryData Purchase;
  RatingHistoryData AppRating;

  bool HasSameValues(const HistoryData& other) const;
  void Merge(const HistoryData& local, const HistoryData& cache, const HistoryData& remote) override;
  void Describe(Fields& fields) override;
};
