#pragma once

#include "level/match3/hits/PlacementRulesBoardElement.h"

/// Where a level's designer wants things, for the purposes that its short id names.
class KQPlacementRulesBoardElement : public PlacementRulesBoardElement {
 public:
  BOARD_ELEMENT(KQPlacementRulesBoardElement, PlacementRulesBoardElement)
  KQPlacementRulesBoardElement() = default;
  explicit KQPlacementRulesBoardElement(std::string type) : PlacementRulesBoardElement(std::move(type)) {}
  std::vector<Tiers> GetTiersAllowed() const override;
  bool IsTutorial() const { return HasInId("tutorial"); }
  bool IsNoShuffle() const { return HasInId("shuffle"); }
  bool IsPushPop() const { return HasInId("push-pop"); }

  /// Where obstacles should put new elements: onto plain pieces first, then onto powerups, then into free
  /// cells. Other cells are left out.
  static std::vector<Cell*> ArrangeLocationsByPriority(const std::vector<Cell*>& candidates);

 private:
  bool HasInId(std::string_view text) const { return ShortUniqueId.find(text) != std::string::npos; }
};
