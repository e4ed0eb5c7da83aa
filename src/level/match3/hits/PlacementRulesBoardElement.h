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

/// Where a level's designer would like new elements, such as the boosters' powerups, to appear.
class PlacementRulesBoardElement : public BoardElement {
 public:
  BOARD_ELEMENT(PlacementRulesBoardElement, BoardElement)
  enum class Tiers { Ignored = -1, Guaranteed = 0, Suggested = 1 };

  PlacementRulesBoardElement();
  /// The type is the short id, alone or as part of the whole unique id.
  explicit PlacementRulesBoardElement(std::string type);
  static const std::string& GetElementId();
  virtual std::vector<Tiers> GetTiersAllowed() const {
    return {Tiers::Ignored, Tiers::Guaranteed, Tiers::Suggested};
  }
  size_t GetNumberOfTiers() const { return GetTiersAllowed().size(); }
  /// The cells in the order in which they should be tried; each tier and the rest keep the given order.
  std::vector<Cell*> ArrangeCellsByRules(const std::vector<Cell*>& shuffledCells) const;

  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override;
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;

  /// Never offered.
  std::vector<PositionProfile> Ignored;
  /// The best positions first.
  std::vector<std::vector<PositionProfile>> Rules;
};
