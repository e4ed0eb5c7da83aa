#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/LaunchEvent.h"

class BoardLayout;
class PlacementRulesBoardElement;

/// Turns pieces somewhere on the board into line clears, which wait there for later turns.
class RandomCreatedLineClearPopEffect : public LaunchEffectItem {
 public:
  KIND(RandomCreatedLineClearPopEffect, LaunchEffectItem)
  explicit RandomCreatedLineClearPopEffect(int numberOfLineClears)
      : NumberOfLineClearsToCreate(numberOfLineClears) {}
  std::shared_ptr<LaunchEffectItem> Make() const override {
    return std::make_shared<RandomCreatedLineClearPopEffect>(NumberOfLineClearsToCreate);
  }
  void StartLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence& seq,
                         LevelCommunicationAccessor& comm) const;

  /// The placement rules that say where no line clear should appear as long as there are other places.
  static const std::string& PushPopBoardElementLink();
  std::vector<Cell*> FindAffectedCells(const BoardLayout& board, const Cell& launchCell,
                                       const std::string& color) const;

 private:
  std::vector<Cell*> FindAffectedCellsWithRules(const BoardLayout& board, const Cell& launchCell,
                                                const std::string& color, const std::vector<Cell*>& chosen,
                                                const PlacementRulesBoardElement* rules) const;

  int NumberOfLineClearsToCreate;
};
