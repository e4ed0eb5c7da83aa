#pragma once

#include <memory>

#include "level/engine/board/BoardFactory.h"

class ElementGenerationRules;

/// A board factory that also knows what generators draw from once a level's goals are complete.
class MatchThreeBoardFactory : public BoardFactory {
 public:
  KIND(MatchThreeBoardFactory, BoardFactory)
  virtual std::shared_ptr<ElementGenerationRules> MakeDefaultGenerationOptions(BoardLayout& layout) const = 0;
};

/// Takes match-three elements only.
class MatchThreeCellElementFactory : public CellElementFactory {
 public:
  KIND(MatchThreeCellElementFactory, CellElementFactory)

 protected:
  void CheckExample(const CellElement& example) const override;
};
