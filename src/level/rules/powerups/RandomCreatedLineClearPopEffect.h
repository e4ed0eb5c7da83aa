/*
 * Declares a launch effect whose only own state is the number of line clears to create. The launch
 * and the search for cells are const, so one instance can be launched repeatedly without carrying
 * anything over.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/LaunchEvent.h"

class BoardLayout;
class PlacementRulesBoardElement;

/// Turns random pieces into line clears, which stay on the board.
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

  /// Unique id of the placement rules that define cells to avoid.
  static const std::string& PushPopBoardElementLink();
  // Returns at most NumberOfLineClearsToCreate different cells, never the launch cell, and fewer
  // if the board lacks usable tiles.
  std::vector<Cell*> FindAffectedCells(const BoardLayout& board, const Cell& launchCell,
                                       const std::string& color) const;

 private:
  std::vector<Cell*> FindAffectedCellsWithRules(const BoardLayout& board, const Cell& launchCell,
                                                const std::string& color, const std::vector<Cell*>& chosen,
                                                const PlacementRulesBoardElement* rules) const;

  // Must not be negative: the search converts it to size_t, where -1 would become a huge count.
  int NumberOfLineClearsToCreate;
};
