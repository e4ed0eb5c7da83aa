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

/// Builds what lies under the pieces: one mesh with a ground for every cell and a border along the board's
/// outline, put together from the named pieces of a template. A setting of the board view.
class BorderedGridCreationSetup : public Describable {
 public:
  /// A mesh with its place in the template. Without a mesh there is nothing to draw.
  struct Piece {
    std::shared_ptr<::Mesh> Mesh;
    Affine Place;
  };
  using Pieces = std::vector<Piece>;
  using Directions = std::vector<int>;
  /// What decides the pieces of a cell. `Existing` are the positions that are cells of this board.
  struct Board {
    const ICellRelationships& Grid;
    std::unordered_set<CellPosition> Existing;
    const EdgeRules* Edges = nullptr;
  };

  void Describe(Fields& fields) override;
  /// A new object "Grid" under the parent. Cells are drawn in their order, layer after layer.
  EngineObject& CreateGrid(const Board& board, const std::vector<CellContainerPtr>& cells, Transform& parent);

  virtual Piece GetMeshCornerForDirection(int direction) const = 0;
  virtual Piece GetMeshBorderForDirection(int direction) const = 0;
  virtual Piece GetMeshMiddle(CellPosition cell) const = 0;
  virtual int GetNumberOfLayers() const { return 2; }
  virtual Pieces GetMeshesForCell(CellPosition cell, const Board& board, int layerNumber) const;

  Directions GetMissingDirectionsForCell(CellPosition cell, const Board& board) const;
  Directions GetMissingCornerDirectionsForCell(CellPosition cell, const Board& board) const;
  void MakeBorderMeshes();

  /// Its children's meshes are the pieces, by the names of the children.
  std::shared_ptr<ObjectTemplate> Borders;
  /// The scale of every cell.
  float AspectRatioMultiplier = 1;
  /// No border where pieces fall across a gap.
  bool HideBordersOnFallThrough = false;
  OrderedMap<std::string, Piece> BorderOptions;

 protected:
  /// Without a mesh when the template has no such piece.
  Piece FindPiece(const std::string& name) const { return BorderOptions.Get(name); }
};

/// For boards of squares. Where the outline turns inwards it adds a funnel; a funnel's name starts with the
/// open side and ends with the other side of its corner.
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
