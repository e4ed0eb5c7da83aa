#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/BoardCommunicator.h"
#include "level/match3/board/ElementClear.h"

class ElementFormation;
class ElementGenerationRules;

/// The match-three board, the clears and formations since the last `Clean`, and the tick counter of
/// movements.
class MatchThreeBoardCommunicator : public BoardCommunicator {
 public:
  KIND(MatchThreeBoardCommunicator, BoardCommunicator)
  std::shared_ptr<LevelCommunicator> Make() const override {
    return std::make_shared<MatchThreeBoardCommunicator>();
  }
  /// Throws if the factory isn't for match-three boards.
  void Create(std::shared_ptr<BoardLayout> layout, BoardFactory& factory) override;
  void Clean() override;

  void AddFormation(std::shared_ptr<ElementFormation> formation);
  void AddClear(std::shared_ptr<ElementClear> clear);
  /// In the order of `GetAllCells`.
  std::vector<Cell*> FindMatchableCellsOfColors(const std::vector<std::string>& colors) const;
  std::string GetMostCommonMatchIdOnBoard(const std::string& matchableIdToExclude, bool countBlockedItems,
                                          bool countContainedItems) const;

  std::deque<std::shared_ptr<ElementFormation>> FormationQueue;
  std::vector<std::shared_ptr<ElementFormation>> AllFormations;
  std::vector<std::shared_ptr<ElementClear>> AllClears;
  std::deque<std::shared_ptr<ElementClear>> ClearQueue;
  int MovementTick = -1;
  /// Default rules for generators once the level's goals are complete.
  std::shared_ptr<ElementGenerationRules> DefaultGenerationRules;
};
