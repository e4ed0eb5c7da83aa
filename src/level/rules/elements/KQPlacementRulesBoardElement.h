#pragma once

#include "level/match3/hits/PlacementRulesBoardElement.h"

/// Positions preferred by the level's designer, for the purpose named by the short id.
class KQPlacementRulesBoardElement : public PlacementRulesBoardElement {
 public:
  BOARD_ELEMENT(KQPlacementRulesBoardElement, PlacementRulesBoardElement)
  KQPlacementRulesBoardElement() = default;
  explicit KQPlacementRulesBoardElement(std::string type) : PlacementRulesBoardElement(std::move(type)) {}
  std::vector<Tiers> GetTiersAllowed() const override;
  bool IsTutorial() const { return HasInId("tutorial"); }
  bool IsNoShuffle() const { return HasInId("shuffle"); }
  bool IsPushPop() const { return HasInId("push-pop"); }

  /// Sorts cells for new elements of obstacles: plain pieces first, then powerups, then free cells. Leaves
  /// out other cells.
  static std::vector<Cell*> ArrangeLocationsByPriority(const std::vector<Cell*>& candidates);

 private:
  bool HasInId(std::string_view text) const { return ShortUniqueId.find(text) != std::string::npos; }
};
