#pragma once

#include "level/view/board/BoardView.h"

class KQCellElementView;

/// Draws the cells of a zone as one surface: the sides on which the zone ends choose each cell's shape.
class ZoneViewExtension : public BoardViewExtension {
 public:
  ZoneViewExtension();

  /// What the rigs call the shape with these borders. Diagonal ones don't count.
  static std::string GetLocationString(const std::vector<int>& borders);
  /// The corners, "TR" and so on, in which two sides go on but not the cell between them.
  static std::vector<std::string> GetInnerCorners(const std::vector<int>& borders);

 private:
  void Display(int elementId, const std::string& prefix, const std::vector<int>& borders);
  /// Holds the shape until the next one.
  static void PlayDirectPauseAnimation(const std::string& name, KQCellElementView& view,
                                       const std::vector<int>& borders);
};
