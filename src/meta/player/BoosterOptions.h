#pragma once

#include <string>
#include <vector>

/// Ids of boosters.
struct BoosterOptions {
  static constexpr const char* Moves = "booster_plus-moves";
  static constexpr const char* SnowCone = "booster_color-clear";
  static constexpr const char* FacePop = "booster_color-change";
  static constexpr const char* TilePop = "booster_tile-pop";
  static constexpr const char* Column = "booster_line-clear_vertical";
  static constexpr const char* Row = "booster_line-clear_horizontal";
  /// Only used for analytics: the game never adds this booster to the inventory.
  static constexpr const char* PostGameExtraMoves = "extra_moves";

  static std::vector<std::string> Available() { return {Moves, SnowCone, FacePop, TilePop, Column, Row}; }
  static std::vector<std::string> PreGame() { return {Moves, SnowCone, FacePop}; }
  static std::vector<std::string> MidGame() { return {TilePop, Row, Column}; }
};
