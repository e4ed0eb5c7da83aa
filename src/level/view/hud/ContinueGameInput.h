#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Handle.h"
#include "meta/store/PricingConsiderations.h"

class IBoosterAttentionEffectsController;
class Product;
class RectTransform;
class Sprite;
class MissionsLevelProgressSummary;

/// Contents of the out-of-moves popup.
struct ContinueGameInput {
  /// Null if no moves are offered.
  std::shared_ptr<const Product> Plus5MovesProduct;
  /// Open goals: a picture, which may be null, and the number of missing pieces or the boss's health.
  std::vector<std::pair<std::shared_ptr<::Sprite>, int>> Leftover;
  /// Warns that a loss also resets the levels already won in this shop.
  bool NeedsShopWarning = false;
  /// Mission progress made in this level, which a loss would delete. Null if there is none.
  std::shared_ptr<const MissionsLevelProgressSummary> MissionsSummary;
  /// Optional. Its effects pause while the popup is open.
  Handle<IBoosterAttentionEffectsController> Controller;
  /// Optional. Area of the customers or the boss, which isn't dimmed.
  Handle<RectTransform> Stage;
  /// Number of times that the moves ran out in this play. Affects the price.
  int NumberOfOutOfMovesAttempts = 0;
  ::PricingConsiderations PricingConsiderations;
};
