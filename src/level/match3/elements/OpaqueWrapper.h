#pragma once

#include "level/match3/elements/MatchThreeElement.h"

class GenerationInformation;

/// A coloured piece with hidden contents. When it is cleared, a new element is generated in its cell.
class OpaqueWrapper : public MatchThreeElement {
 public:
  CELL_ELEMENT(OpaqueWrapper, MatchThreeElement)
  OpaqueWrapper() { AppendId("wrapper"); }
  std::vector<CellElementPtr> BuildAllPossibleVariants() const override;
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    return IsReachedBy(boardEvent, false);
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
  /// The caller adds the element to a cell.
  std::shared_ptr<MatchThreeElement> Generate(const GenerationInformation& info) const;
};
