#pragma once

#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/Mesh.h"
#include "engine/resources/ObjectTemplate.h"
#include "framework/core/OrderedMap.h"
#include "level/view/board/CellContainer.h"

class EdgeRules;
class ICellRelationships;
class MeshRenderer;

/// Builds the ground below the pieces: one mesh with a tile for every cell and a border along the board's
/// outline, assembled from the named parts of a template.
class BorderedGridCreationSetup : public Describable {
 public:
  /// A mesh and its transform in the template. Without a mesh nothing is drawn.
  struct Piece {
    std::shared_ptr<::Mesh> Mesh;
    Affine Place;
  };
  using Pieces = std::vector<Piece>;
  using Directions = std::vector<int>;
  /// Input for choosing a cell's pieces. `Existing` holds the positions of this board's cells.
  struct Board {
    const ICellRelationships& Grid;
    std::unordered_set<CellPosition> Existing;
    const EdgeRules* Edges = nullptr;
  };

  void Describe(Fields& fields) override;
  /// Creates an object "Grid" as a child of the parent. Its mesh contains the cells in the given order, layer
  /// by layer.
  EngineObject& CreateGrid(const Board& board, const std::vector<CellContainerPtr>& cells, Transform& parent);

  virtual Piece GetMeshCornerForDirection(int direction) const = 0;
  virtual Piece GetMeshBorderForDirection(int direction) const = 0;
  virtual Piece GetMeshMiddle(CellPosition cell) const = 0;
  virtual int GetNumberOfLayers() const { return 2; }
  virtual Pieces GetMeshesForCell(CellPosition cell, const Board& board, int layerNumber) const;

  Directions GetMissingDirectionsForCell(CellPosition cell, const Board& board) const;
  Directions GetMissingCornerDirectionsForCell(CellPosition cell, const Board& board) const;
  void MakeBorderMeshes();

  /// Template whose children are the pieces. They are found by name.
  std::shared_ptr<ObjectTemplate> Borders;
  /// Scale of every cell.
  float AspectRatioMultiplier = 1;
  /// If set, cells have no border on sides through which pieces fall.
  bool HideBordersOnFallThrough = false;
  OrderedMap<std::string, Piece> BorderOptions;

 protected:
  /// Returns a piece without a mesh if the template has none of this name.
  Piece FindPiece(const std::string& name) const { return BorderOptions.Get(name); }
};

/// Builds grids of square cells, with funnel pieces at the concave corners of the outline. A funnel is named
/// after its corner, beginning with the side without a neighbour: "TopLeft" for the top, "LeftTop" for the
/// left.
class SquareBorderedGridCreationSetup : public BorderedGridCreationSetup {
 public:
  Piece GetMeshCornerForDirection(int direction) const override;
  Piece GetMeshBorderForDirection(int direction) const override;
  Piece GetMeshMiddle(CellPosition cell) const override;
  int GetNumberOfLayers() const override { return 3; }
  Pieces GetMeshesForCell(CellPosition cell, const Board& board, int layerNumber) const override;

 private:
  Pieces GetMeshesForFunnels(const Directions& missing, const Directions& all) const;
};
