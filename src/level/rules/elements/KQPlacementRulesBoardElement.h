#pragma once

#include "level/match3/hits/PlacementRulesBoardElement.h"

/// Positions that the level's designer prefers or excludes. The short id names the purpose, for example
/// "tutorial".
class KQPlacementRulesBoardElement : public PlacementRulesBoardElement {
 public:
  BOARD_ELEMENT(KQPlacementRulesBoardElement, PlacementRulesBoardElement)
  KQPlacementRulesBoardElement() = default;
  explicit KQPlacementRulesBoardElement(std::string type) : PlacementRulesBoardElement(std::move(type)) {}
  std::vector<Tiers> GetTiersAllowed() const override;
  bool IsTutorial() const { return HasInId("tutorial"); }
  bool IsNoShuffle() const { return HasInId("shuffle"); }
  bool IsPushPop() const { return HasInId("push-pop"); }

  /// Sorts candidate cells for new elements: plain pieces first, then powerups, then free cells. Leaves out
  /// other cells.
  static std::vector<Cell*> ArrangeLocationsByPriority(const std::vector<Cell*>& candidates);

 private:
  bool HasInId(std::string_view text) const { return ShortUniqueId.find(text) != std::string::npos; }
};
