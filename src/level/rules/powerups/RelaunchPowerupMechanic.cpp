/*
 * Three mechanics that set off or create powerups outside of normal player moves. Two of them scan
 * the main layer for powerups and send Through hits to their cells, leaving the launch itself to
 * whatever handles those hits. The third spends remaining moves by replacing matchable tiles with
 * powerups, and reports the change, the score and the new move count. Each Act returns true only
 * if it did something, and handles just what qualifies at the time of the call.
 */
#include "level/rules/powerups/RelaunchPowerupMechanic.h"

#include <algorithm>

#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/hits/HitEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/rules/scoring/KQScoringRulesProfile.h"

RelaunchPowerupMechanic::RelaunchPowerupMechanic() {
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<PowerupCommunicator>();
}

bool RelaunchPowerupMechanic::Act() {
  bool hasRelaunched = false;
  const std::vector<Cell*>& cells = GetCommunicator<BoardCommunicator>()->Layout().GetAllCells();
  for (size_t i = 0; i < cells.size(); ++i) {
    auto* powerup = As<Powerup>(cells[i]->GetElementOnLayer<MainLayer>());
    // A powerup qualifies only if it is held back for a second launch and still has launches left.
    if (!powerup || !powerup->IsBlockedForSecondaryLaunch || powerup->NumberOfLaunchesLeft <= 0) continue;
    // Clearing the flag before the hit is sent keeps a later Act from picking the same powerup
    // again, unless the flag is set anew.
    powerup->IsBlockedForSecondaryLaunch = false;
    // The cell's index makes the id unique within one call: the third cell gets "relaunch_2".
    HitEvent::SendThroughHitEvent(*GetCommunicator<EventCommunicator>(), cells[i], nullptr, nullptr,
                                  "relaunch_" + std::to_string(i));
    hasRelaunched = true;
  }
  return hasRelaunched;
}

EndGameLaunchAllPowerupsMechanic::EndGameLaunchAllPowerupsMechanic() {
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<PowerupCommunicator>();
  AddRequiredCommunicator<EventCommunicator>();
}

bool EndGameLaunchAllPowerupsMechanic::Act() {
  std::vector<Cell*> cells = GetCommunicator<BoardCommunicator>()->Layout().GetAllCells();
  // Shuffling before the cut below makes the launched powerups a random selection, not the first
  // ones in board order.
  LevelSessionRandomManager::Shuffle(cells);
  std::erase_if(cells, [](const Cell* cell) {
    const auto* powerup = As<Powerup>(cell->GetElementOnLayer<MainLayer>());
    return !powerup || cell->IsBlockingTagForElement<ClearableTag>(*powerup);
  });
  if (cells.empty()) return false;
  // With eight clearable powerups, five are hit now and three stay on the board for a later call.
  if (cells.size() > MaxConcurrentLaunches) cells.resize(MaxConcurrentLaunches);
  HitEvent::SendHitEvents(*GetCommunicator<EventCommunicator>(), HitType::Through, cells, nullptr, nullptr,
                          "");
  return true;
}

void TransformedMoves::Describe(Fields& fields) {
  fields("CellPosition", CellPosition);
  fields("DeletedElement", DeletedElement);
  fields("PowerupToAdd", PowerupToAdd);
}

// Lets the score module score this record through IScoredObject. Every converted move earns the
// same amount, whichever powerup it became.
int TransformedMoves::CalculateScore(const KQScoringRulesProfile& rules) const {
  return rules.ScorePerExtraMoveLeft;
}

void TransformMovesIntoPowerupsUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("TransformedMoves", TransformedMoves);
}

TransformMovesIntoPowerupsMechanic::TransformMovesIntoPowerupsMechanic() {
  AddRequiredCommunicator<BoardCommunicator>();
  AddRequiredCommunicator<MoveLimitCommunicator>();
  AddRequiredCommunicator<PowerupCommunicator>();
  AddRequiredCommunicator<EventCommunicator>();
  AddRequiredCommunicator<ScoreCommunicator>();
}

// Converts as many moves as possible in one call, in two steps: first all cells are changed and
// reported in a single package, then each record is paid for with a move and scored.
bool TransformMovesIntoPowerupsMechanic::Act() {
  auto& moves = *GetCommunicator<MoveLimitCommunicator>();
  if (moves.GetMoves() <= 0) return false;
  BoardLayout& board = GetCommunicator<BoardCommunicator>()->Layout();
  std::vector<Cell*> cells = board.GetAllCells();
  LevelSessionRandomManager::Shuffle(cells);
  // Only plain tiles that can currently be matched are replaced, so powerups and other main layer
  // elements stay.
  std::erase_if(cells, [](const Cell* cell) {
    return !As<Tile>(cell->GetElementOnLayer<MainLayer>()) || !cell->HasActiveTag<MatchableTag>();
  });
  if (cells.empty()) return false;
  // The smaller number wins. Three moves and forty tiles give three powerups; twelve moves and ten
  // tiles give ten, and the other two moves are not used in this call.
  cells.resize(std::min(cells.size(), static_cast<size_t>(moves.GetMoves())));

  auto package = std::make_shared<TransformMovesIntoPowerupsUpdatePackage>();
  for (Cell* cell : cells) {
    // The old tile leaves the cell before the powerup enters it, and is held here because its
    // profile is exported afterwards.
    const CellElementPtr tile = cell->RemoveElement(cell->GetElementOnLayer<MainLayer>());
    const CellElementPtr powerup = board.MakeFromSet(AllowedPowerups);
    cell->AddElement(powerup);
    auto record = std::make_shared<TransformedMoves>();
    record->CellPosition = cell->GetPosition();
    record->DeletedElement = tile->ExportProfile();
    record->PowerupToAdd = powerup->ExportProfile();
    package->TransformedMoves.push_back(std::move(record));
  }
  // This package has to go out first, since its id ties the score and move updates below to it.
  const std::string packageId = SendPackage(package);
  for (const auto& record : package->TransformedMoves) {
    moves.AttemptMoveRemoval();
    GetCommunicator<ScoreCommunicator>()->WriteModule().AddScore(record, packageId, this, GetCommunication(),
                                                                 AssociatedSequence);
    auto update = std::make_shared<MoveUpdate>();
    // Read after the removal, so that each update carries the count as it stands after that move.
    update->Moves = moves.GetMoves();
    SendPackage(std::move(update), packageId);
  }
  return true;
}
