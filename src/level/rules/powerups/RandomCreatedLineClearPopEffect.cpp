/*
 * Picks random tiles and replaces each with a new line clear powerup, favoring tiles in the color
 * of the match that caused the launch. StartLaunchEffect reads that color, asks FindAffectedCells
 * for the targets, then swaps and reports them one at a time. The choice runs in up to two passes:
 * the first leaves out the cells listed in the board's placement rules, the second ignores those
 * rules and only fills up what is lacking.
 */
#include "level/rules/powerups/RandomCreatedLineClearPopEffect.h"

#include <algorithm>

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/LevelSessionRandomManager.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/hits/PlacementRulesBoardElement.h"
#include "level/match3/matching/MatchEvent.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/rules/powerups/EffectReport.h"
#include "level/rules/powerups/LineClearPowerup.h"

namespace {

bool ContainsCell(const std::vector<Cell*>& cells, const Cell* cell) {
  return std::ranges::find(cells, cell) != cells.end();
}

}  // namespace

// The link is built on the first call instead of at program start, so it does not depend on the
// order in which static objects are set up. The returned reference stays valid for later calls.
const std::string& RandomCreatedLineClearPopEffect::PushPopBoardElementLink() {
  static const std::string link = PlacementRulesBoardElement::GetElementId() + "!push-pop";
  return link;
}

void RandomCreatedLineClearPopEffect::StartLaunchEffect(const LaunchableItemInformation& launchInfo,
                                                        LevelSequence& seq,
                                                        LevelCommunicationAccessor& comm) const {
  EffectReport report(launchInfo, seq, comm, nullptr);
  const auto* match = As<MatchEvent>(launchInfo.OriginEvent.get());
  const std::string color = match ? match->GetOverallMatchableId() : "";
  const auto& powerups = *comm.GetCommunicator<PowerupCommunicator>();
  // All targets are chosen before the first tile is replaced, so a line clear created here cannot
  // influence the choice.
  for (Cell* target : FindAffectedCells(report.Board.Layout(), report.LaunchCell(), color)) {
    const std::vector<Cell*> affected = {target};
    auto package = std::make_shared<RandomLineClearPopEffectPackage>();
    package->ColorOfItemToSendFlying = color;
    report.SendLaunch(std::move(package), &affected);
    Tile* tile = target->GetElement<Tile>();
    // The new powerup takes the tile's color, so it has to be created while the tile is still in
    // its cell.
    const auto lineClear = powerups.CreateNewPowerup<LineClearPowerup>(GetColor(tile), -1);
    report.AnnounceFormation(lineClear);
    // Holding the removed tile keeps it available for the transform report, which needs both the
    // old and the new element.
    const CellElementPtr removed = target->RemoveElement(tile);
    target->AddElement(lineClear);
    report.Send(std::make_shared<GlowingTransformElement>(*removed, *lineClear, target->GetPosition()),
                report.LaunchId());
  }
}

std::vector<Cell*> RandomCreatedLineClearPopEffect::FindAffectedCells(const BoardLayout& board,
                                                                      const Cell& launchCell,
                                                                      const std::string& color) const {
  const auto count = static_cast<size_t>(NumberOfLineClearsToCreate);
  std::vector<Cell*> chosen;
  const auto rules = board.BoardElementAccess.GetElement(PushPopBoardElementLink());
  if (const auto* placement = As<PlacementRulesBoardElement>(rules.get())) {
    chosen = FindAffectedCellsWithRules(board, launchCell, color, {}, placement);
  }
  // A second pass without rules may use ignored cells, so rules never reduce the number of line
  // clears while other tiles exist. Cells already chosen are passed along to prevent duplicates.
  if (chosen.size() < count) {
    const auto others = FindAffectedCellsWithRules(board, launchCell, color, chosen, nullptr);
    chosen.insert(chosen.end(), others.begin(), others.end());
  }
  // The second pass can return a full count again. With a count of 3, two cells from the first
  // pass and three from the second make five; the cut keeps the first two and one more.
  if (chosen.size() > count) chosen.resize(count);
  return chosen;
}

std::vector<Cell*> RandomCreatedLineClearPopEffect::FindAffectedCellsWithRules(
    const BoardLayout& board, const Cell& launchCell, const std::string& color,
    const std::vector<Cell*>& chosen, const PlacementRulesBoardElement* rules) const {
  const auto count = static_cast<size_t>(NumberOfLineClearsToCreate);
  std::vector<Cell*> cells = board.GetAllCells();
  LevelSessionRandomManager::Shuffle(cells);
  std::vector<Cell*> preferred;
  std::vector<Cell*> others;
  for (Cell* cell : cells) {
    if (cell == &launchCell || ContainsCell(chosen, cell)) continue;
    if (rules && std::ranges::find(rules->Ignored, cell->GetPosition()) != rules->Ignored.end()) continue;
    const Tile* tile = cell->GetElement<Tile>();
    if (!tile || cell->IsBlockingTagForElement<ClearableTag>(*tile)) continue;
    // An empty color gives no preference, so every usable tile then lands in the second list.
    if (!color.empty() && GetColor(tile) == color) {
      preferred.push_back(cell);
      if (preferred.size() == count) return preferred;
    } else if (others.size() < count) {
      others.push_back(cell);
    }
  }
  // Other colors only fill the gap. With a count of 3 and two preferred cells, up to three others
  // were collected and one is kept.
  others.resize(std::min(others.size(), count - preferred.size()));
  preferred.insert(preferred.end(), others.begin(), others.end());
  return preferred;
}
