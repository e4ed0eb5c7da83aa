#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/input/SwapLevelValidationWorker.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"

/// New position of a piece after a shuffle.
struct ElementShufflePackage {
  void Describe(Fields& fields);

  int ShouldMoveToThisPositionElementId = 0;
  PositionProfile PositionTheElementIsMovedTo;
};

/// Marks the start or the end of a shuffle.
class BoardShuffleUpdatePackage : public UpdatePackage {
 public:
  KIND(BoardShuffleUpdatePackage, UpdatePackage)
  using Positions = OrderedMap<const CellElement*, CellPosition>;
  BoardShuffleUpdatePackage() = default;
  BoardShuffleUpdatePackage(const Positions& positions, bool startOfShuffle);
  void Describe(Fields& fields) override;

  bool IsShuffling = false;
  /// Only set at the end.
  std::optional<std::vector<ElementShufflePackage>> NewPositionsAfterTheShuffle;
};

class HintUpdatePackage : public UpdatePackage {
 public:
  KIND(HintUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  /// Cells of a valid move.
  std::vector<PositionProfile> HintCells;
};

/// At the start of each turn, finds a valid move, shuffling the board if there is none, and sends it as a
/// hint. If shuffling doesn't help, ends the play, or throws if the play never had a valid move. The worker T
/// defines valid moves.
template <class T>
class ValidMoveSearchMechanic : public LevelMechanic {
 public:
  KIND(ValidMoveSearchMechanic, LevelMechanic)
  ValidMoveSearchMechanic() {
    AddRequiredCommunicator<BoardCommunicator>();
    AddRequiredWorker<T>();
  }

  bool Act() override {
    auto& validation = *GetWorker<T>();
    std::vector<Cell*> move = validation.AssertOneValidMove();
    if (move.empty()) {
      SendPackage(std::make_shared<BoardShuffleUpdatePackage>(BoardShuffleUpdatePackage::Positions(), true));
      move = validation.ShuffleUntilOneValidMoveFound();
      const auto& cells = GetCommunicator<BoardCommunicator>()->CellRelationships().GetAllCells();
      const auto tiles = GetTilesFromCells(validation.FindAllShuffleAllowedTilesInCells(cells));
      SendPackage(std::make_shared<BoardShuffleUpdatePackage>(GetPositionedElements(tiles), false));
      if (move.empty()) {
        if (!_hasFoundMove)
          throw std::runtime_error("Unable to create a shuffle that results in a valid move.");
        if (auto* end = Accessor->GetCommunicator<QuitGameInputCommunicator>()) end->HasNoMoveLeft = true;
        ForceGamePlaySequenceEnd();
        return true;
      }
    }
    _hasFoundMove = true;
    auto hint = std::make_shared<HintUpdatePackage>();
    for (const Cell* cell : move) hint->HintCells.push_back(cell->GetPosition());
    SendPackage(std::move(hint));
    return true;
  }

  static std::vector<CellElement*> GetTilesFromCells(const std::vector<Cell*>& cells) {
    std::vector<CellElement*> tiles;
    for (const Cell* cell : cells) {
      if (Tile* tile = cell->GetElement<Tile>()) tiles.push_back(tile);
    }
    return tiles;
  }
  static BoardShuffleUpdatePackage::Positions GetPositionedElements(
      const std::vector<CellElement*>& elements) {
    BoardShuffleUpdatePackage::Positions positions;
    for (const CellElement* element : elements) {
      if (element->ParentCell) positions.Set(element, element->ParentCell->GetPosition());
    }
    return positions;
  }

 private:
  bool _hasFoundMove = false;
};

class ValidSwapMoveSearchMechanic : public ValidMoveSearchMechanic<SwapLevelValidationWorker> {
 public:
  KIND(ValidSwapMoveSearchMechanic, ValidMoveSearchMechanic)
};
