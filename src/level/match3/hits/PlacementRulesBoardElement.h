#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/Cell.h"

class PlacementRulesBoardElementProfile : public BoardElementProfile {
 public:
  KIND(PlacementRulesBoardElementProfile, BoardElementProfile)
  void Describe(Fields& fields) override;

  std::vector<PositionProfile> Ignored;
  std::vector<std::vector<PositionProfile>> Rules;
};

/// Preferred positions for new elements, such as powerups from boosters. Set by the level's designer.
class PlacementRulesBoardElement : public BoardElement {
 public:
  BOARD_ELEMENT(PlacementRulesBoardElement, BoardElement)
  enum class Tiers { Ignored = -1, Guaranteed = 0, Suggested = 1 };

  PlacementRulesBoardElement();
  /// type: the short id, or the whole unique id.
  explicit PlacementRulesBoardElement(std::string type);
  static const std::string& GetElementId();
  virtual std::vector<Tiers> GetTiersAllowed() const {
    return {Tiers::Ignored, Tiers::Guaranteed, Tiers::Suggested};
  }
  size_t GetNumberOfTiers() const { return GetTiersAllowed().size(); }
  /// Removes ignored cells and sorts the others by preference. Cells with equal preference keep their order.
  std::vector<Cell*> ArrangeCellsByRules(const std::vector<Cell*>& shuffledCells) const;

  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override;
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  /// Positions where no new element may be placed.
  std::vector<PositionProfile> Ignored;
  /// Lists of positions by preference, best first.
  std::vector<std::vector<PositionProfile>> Rules;
};
