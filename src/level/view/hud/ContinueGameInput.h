#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Handle.h"
#include "framework/core/OrderedMap.h"

class IBoosterAttentionEffectsController;
class Product;
class RectTransform;
class Sprite;
class MissionsLevelProgressSummary;

/// What the player is told and offered when the moves have run out.
struct ContinueGameInput {
  /// Null when nothing is offered.
  std::shared_ptr<const Product> Plus5MovesProduct;
  /// What the level's goals still lack: a picture, which may be null, and how many.
  std::vector<std::pair<std::shared_ptr<::Sprite>, int>> Leftover;
  /// A loss also takes the levels that were won in this shop.
  bool NeedsShopWarning = false;
  /// A loss also takes what missions gained in the level; null when there is nothing.
  std::shared_ptr<const MissionsLevelProgressSummary> MissionsSummary;
  /// To be quiet while the player decides; may be empty.
  Handle<IBoosterAttentionEffectsController> Controller;
  /// Stays bright behind the popup, where the customers wait; may be empty.
  Handle<RectTransform> Stage;
  /// In this play; the price follows it.
  int NumberOfOutOfMovesAttempts = 0;
  OrderedMap<std::string, float> PricingConsiderations;
};
