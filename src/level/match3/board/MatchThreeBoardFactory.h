#pragma once

#include <memory>

#include "level/engine/board/BoardFactory.h"

class ElementGenerationRules;

/// A board factory with the generation rules that apply after a level's goals are complete.
class MatchThreeBoardFactory : public BoardFactory {
 public:
  KIND(MatchThreeBoardFactory, BoardFactory)
  virtual std::shared_ptr<ElementGenerationRules> MakeDefaultGenerationOptions(BoardLayout& layout) const = 0;
};

/// Only accepts match-three elements.
class MatchThreeCellElementFactory : public CellElementFactory {
 public:
  KIND(MatchThreeCellElementFactory, CellElementFactory)

 protected:
  void CheckExample(const CellElement& example) const override;
};
