#pragma once

#include "level/match3/elements/MatchThreeElement.h"

class GenerationInformation;

/// A coloured piece that hides what is inside: clearing it brings out something new from the level's
/// generators.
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
  /// The caller puts the element into a cell.
  std::shared_ptr<MatchThreeElement> Generate(const GenerationInformation& info) const;
};
