#pragma once

#include <memory>
#include <vector>

#include "level/engine/board/BoardProfile.h"

/// Edges of gaps in the board through which elements fall. Each is a pair of adjacent positions, of which
/// only one has a cell.
class EdgeRules : public Describable {
 public:
  using FallThrough = std::vector<PositionProfile>;

  void Describe(Fields& fields) override;
  /// The order of the positions doesn't matter.
  bool DoesFallBetween(CellPosition one, CellPosition two) const;

  std::vector<FallThrough> FallThroughEdges;
};

/// Implemented by layouts in which elements can fall across gaps.
class IEdgeRulesLayout {
 public:
  virtual ~IEdgeRulesLayout() = default;
  virtual const EdgeRules& GetEdges() const = 0;
};

/// The board of a match-three level file.
class MatchThreeBoardProfile : public BoardProfile {
 public:
  KIND(MatchThreeBoardProfile, BoardProfile)
  void Describe(Fields& fields) override;
  std::shared_ptr<BoardProfile> Make() const override;
  std::shared_ptr<BoardProfile> Copy() const override;

  std::shared_ptr<const EdgeRules> Edges;
};
