/*
 * Builds the match module with its pattern groups in a fixed order, from the large shapes down to
 * the plain line of three. Callers that pass no criteria get every pattern without a condition.
 */
#pragma once

#include "level/match3/matching/PatternMatchModule.h"

/// The match tiers of the game. The criteria apply to all patterns except the simple square and the line of
/// three.
inline std::shared_ptr<PatternMatchModule> MakeGameTiers(const ICellRelationships& board,
                                                         PatternGroup::Criteria criteria = nullptr) {
  auto module = std::make_shared<PatternMatchModule>();
  module->AddPattern(std::make_unique<FootPatternGroup>(board, criteria));
  module->AddPattern(std::make_unique<LinePatternGroup>(board, 5, criteria));
  module->AddPattern(std::make_unique<TPatternGroup>(board, criteria));
  module->AddPattern(std::make_unique<AnglePatternGroup>(board, criteria));
  module->AddPattern(std::make_unique<RectanglePatternGroup>(board, criteria));
  module->AddPattern(std::make_unique<SquarePatternGroup>(board, criteria));
  module->AddPattern(std::make_unique<LinePatternGroup>(board, 4, criteria));
  // The second square never gets the criteria. The appended id tells it apart from the square
  // above, which can be restricted.
  auto simpleSquare = std::make_unique<SquarePatternGroup>(board);
  simpleSquare->AppendId("simple");
  module->AddPattern(std::move(simpleSquare));
  module->AddPattern(std::make_unique<LinePatternGroup>(board, 3));
  return module;
}
