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

/// Contents of the out-of-moves popup.
struct ContinueGameInput {
  /// Null if no moves are offered.
  std::shared_ptr<const Product> Plus5MovesProduct;
  /// Missing pieces for each goal: a picture, which may be null, and the number.
  std::vector<std::pair<std::shared_ptr<::Sprite>, int>> Leftover;
  /// After a loss, levels already won in this shop are lost, too.
  bool NeedsShopWarning = false;
  /// Mission progress in this level, which is lost, too. Null if there is none.
  std::shared_ptr<const MissionsLevelProgressSummary> MissionsSummary;
  /// Optional. Pauses its effects while the popup is open.
  Handle<IBoosterAttentionEffectsController> Controller;
  /// Optional. Area of the customers, which isn't dimmed.
  Handle<RectTransform> Stage;
  /// Number of times that the moves ran out in this play. Determines the price.
  int NumberOfOutOfMovesAttempts = 0;
  OrderedMap<std::string, float> PricingConsiderations;
};
