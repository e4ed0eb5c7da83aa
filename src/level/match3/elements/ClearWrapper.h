/*
 * Declares a wrapper whose reaction test accepts each hit that no blocking tag in its cell stops,
 * adjacent ones included.
 */
#pragma once

#include "level/match3/elements/MatchThreeElement.h"

/// Contains another element, which the first hit frees.
class ClearWrapper : public MatchThreeElement {
 public:
  CELL_ELEMENT(ClearWrapper, MatchThreeElement)
  ClearWrapper() { AppendId("clear-wrapper"); }
  void LoadAllData() override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override {
    // True lets a hit on a neighbouring cell count, not only one that goes through this cell.
    return IsReachedBy(boardEvent, true);
  }
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;
};
