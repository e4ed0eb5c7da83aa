/*
 * Prepares a starting board that has no matches and at least one valid move. CreateValidBoard
 * first rebuilds and respawns the board until it passes, and only if that fails does it repair the
 * last board by breaking up matches or shuffling tiles. Both ways judge the board with
 * AssertNoMatches and AssertOneValidMove, which return results for the caller to test. Shuffling
 * moves tiles only between the cells that the filter functions select.
 */
#include "level/match3/input/LevelMoveValidationWorker.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/Log.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/matching/MatchCommunicator.h"

namespace {

const Logger logger("LevelMoveValidationWorker");

/// Searches give up when their attempt counter reaches this number.
constexpr int LastAttempt = 300;
}  // namespace

LevelMoveValidationWorker::LevelMoveValidationWorker() {
  AddRequiredCommunicator<MatchCommunicator>();
  AddRequiredCommunicator<BoardCommunicator>();
}

void LevelMoveValidationWorker::CreateValidBoard() {
  if (!RebuildBoardUntilValid()) CorrectInvalidBoardForPlay();
}

bool LevelMoveValidationWorker::IsCurrentBoardValid() {
  // The move search runs only on a board without matches.
  return AssertNoMatches() && !AssertOneValidMove().empty();
}

bool LevelMoveValidationWorker::RebuildBoardUntilValid() {
  auto& board = *GetCommunicator<BoardCommunicator>();
  // The counter is raised before the comparison, so at most 299 boards are built. Both exits reset
  // it, which gives the next call its full number of attempts.
  while (++_rebuidLevelCount < LastAttempt) {
    board.Build();
    std::vector<Cell*> cells = board.CellRelationships().GetAllCells();
    if (ShouldShuffleOrderOfGenerationOnBuild) LevelSessionRandomManager::Shuffle(cells);
    for (const Cell* cell : cells) {
      for (CellElement* element : cell->GetElements()) element->DoSpawn(board);
    }
    // Must come before the check, because replaced items can create matches or remove the only
    // move.
    ReplaceItemsBySets();
    if (IsCurrentBoardValid()) {
      _rebuidLevelCount = 0;
      return true;
    }
  }
  _rebuidLevelCount = 0;
  return false;
}

void LevelMoveValidationWorker::ReplaceItemsBySets() {
  BoardLayout& board = GetCommunicator<BoardCommunicator>()->Layout();
  std::vector<Cell*> chosen;
  for (const ReplacementSet& set : ReplacementSets) {
    // The cells chosen so far are passed along so that the search can take earlier replacements
    // into account.
    const auto [cell, removeEverythingAbove] = set.FindReplacement(board, chosen);
    if (!cell) continue;
    CellElementPtr item = board.MakeFromSet(ElementSet({set.ReplacementItem}));
    if (!item) continue;
    cell->RemoveElement(cell->GetElementOnLayer(*item->AllowedLayer));
    if (removeEverythingAbove) {
      bool isAbove = false;
      for (const auto& layer : board.GetAllLayers()) {
        // Tested before isAbove is updated, so the item's own layer is not cleared here. With four
        // layers and the item on the second, the third and fourth are emptied.
        if (isAbove) cell->RemoveElement(cell->GetElementOnLayer(layer->GetKind()));
        isAbove = isAbove || layer->GetKind() == *item->AllowedLayer;
      }
    }
    cell->AddElement(std::move(item));
    chosen.push_back(cell);
  }
}

void LevelMoveValidationWorker::CorrectInvalidBoardForPlay() {
  if (!AssertNoMatches()) {
    // Breaking up the remaining matches may also move pieces placed by the designer.
    logger.Warn("Level {} can't start without a match: pieces change places", Accessor->GetUniqueLevelId());
    // Shuffling is tried only if the matches can't be broken up, and the exception is thrown only
    // if both fail.
    if (!RemoveMatchesOnInvalidBoard() && ShuffleUntilOneValidMoveFound().empty()) {
      throw std::runtime_error("Unable to create a level without any auto-matches");
    }
  }
  // A board without matches may still lack a move, so the whole condition is checked again.
  if (!IsCurrentBoardValid()) ShuffleUntilOneValidMoveFound();
}

std::vector<Cell*> LevelMoveValidationWorker::ShuffleUntilOneValidMoveFound() {
  // With few colours, hardly any shuffle is free of matches. The second pass therefore breaks up the matches.
  for (const bool takesMatchesApart : {false, true}) {
    for (int attempt = 1; attempt < LastAttempt; ++attempt) {
      ShuffleTileElements();
      // The first pass discards a shuffle that contains matches; the second discards it only if
      // they can't be removed. Together they try at most 598 shuffles.
      if (takesMatchesApart ? !RemoveMatchesOnInvalidBoard() : !AssertNoMatches()) continue;
      std::vector<Cell*> move = AssertOneValidMove();
      if (!move.empty()) return move;
    }
  }
  return {};
}

void LevelMoveValidationWorker::ShuffleTileElements() {
  const std::vector<Cell*> cells = FindAllShuffleAllowedTilesInCells(
      GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells());
  // These shared pointers keep the tiles alive while they are out of their cells.
  std::vector<std::shared_ptr<Tile>> tiles = GetTilesFromCells(cells);
  LevelSessionRandomManager::Shuffle(tiles);
  for (size_t i = 0; i < std::min(cells.size(), tiles.size()); ++i) {
    cells[i]->RemoveElement<Tile>();
    // A tile whose old cell has not had its turn is still in it and must leave before it is added
    // elsewhere. If cells 1, 2, 3 receive the tiles of 2, 3, 1, the first step takes tile 1 out
    // and moves tile 2 from cell 2 to cell 1.
    if (Cell* before = tiles[i]->ParentCell) before->RemoveElement(tiles[i].get());
    cells[i]->AddElement(tiles[i]);
  }
}

std::vector<Cell*> LevelMoveValidationWorker::FindAllShuffleAllowedTilesInCells(
    const std::vector<Cell*>& allCells) const {
  return FindAllTouchableTilesInCells(allCells);
}

std::vector<Cell*> LevelMoveValidationWorker::FindAllTouchableTilesInCells(
    const std::vector<Cell*>& allCells) const {
  std::vector<Cell*> cells;
  for (Cell* cell : allCells) {
    // Both conditions are needed: a tile in a cell without an active TouchableTag keeps its place
    // during a shuffle.
    if (cell->GetElement<Tile>() && cell->HasActiveTag<TouchableTag>()) cells.push_back(cell);
  }
  return cells;
}

std::vector<std::shared_ptr<Tile>> LevelMoveValidationWorker::GetTilesFromCells(
    const std::vector<Cell*>& cells) {
  std::vector<std::shared_ptr<Tile>> tiles;
  for (const Cell* cell : cells) {
    // Cells without a tile are skipped, so the result can be shorter than the input and indexes
    // need not match.
    if (auto* tile = cell->GetElement<Tile>())
      tiles.push_back(std::static_pointer_cast<Tile>(tile->shared_from_this()));
  }
  return tiles;
}
