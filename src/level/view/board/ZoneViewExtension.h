#pragma once

#include "level/view/board/BoardView.h"

class KQCellElementView;

/// Draws the cells of a zone as one surface. The shape of each cell depends on the sides where the zone ends.
class ZoneViewExtension : public BoardViewExtension {
 public:
  ZoneViewExtension();

  /// The rigs' name for the shape with these borders. Diagonal borders are ignored.
  static std::string GetLocationString(const std::vector<int>& borders);
  /// Names of the concave corners, such as "TR": the zone continues on both sides of the corner but not in
  /// the diagonal cell.
  static std::vector<std::string> GetInnerCorners(const std::vector<int>& borders);

 private:
  void Display(int elementId, const std::string& prefix, const std::vector<int>& borders);
  /// Holds the last pose until the next animation.
  static void PlayDirectPauseAnimation(const std::string& name, KQCellElementView& view,
                                       const std::vector<int>& borders);
};
