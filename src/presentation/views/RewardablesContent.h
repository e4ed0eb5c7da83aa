#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/utilities/SerializedDictionary.h"

/// Icons of rewards by reward id. Part of a content pack.
class RewardablesContent : public Component {
 public:
  static constexpr const char* ClassName = "RewardablesContent";
  SerializedSpriteDictionary Icons;

  void Describe(Fields& fields) override;
  /// Returns null if there is none.
  std::shared_ptr<Sprite> GetIconForRewardable(const std::string& key) const { return Icons.Get(key); }
  /// In the player's language. The amount chooses between singular and plural.
  static std::string GetRewardName(const std::string& rewardId, int amount);
};

/// Icons of store products by product id. Not used by the game.
class StoreContent : public Component {
 public:
  static constexpr const char* ClassName = "StoreContent";
  SerializedSpriteDictionary Icons;

  void Describe(Fields& fields) override;
  /// Returns null if there is none.
  std::shared_ptr<Sprite> GetIconForProduct(const std::string& key) const { return Icons.Get(key); }
};
