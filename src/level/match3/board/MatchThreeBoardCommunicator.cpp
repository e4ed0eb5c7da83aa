/*
 * Collects the clears and formations of the board and answers questions about the colors on it.
 * Each record goes into a full list and into a queue, and `Clean` empties all four containers.
 */
#include "level/match3/board/MatchThreeBoardCommunicator.h"

#include <algorithm>

#include "level/match3/board/MatchThreeBoardFactory.h"
#include "level/match3/elements/MatchableTag.h"

void MatchThreeBoardCommunicator::Create(std::shared_ptr<BoardLayout> layout, BoardFactory& factory) {
  BoardCommunicator::Create(std::move(layout), factory);
  auto* rules = As<MatchThreeBoardFactory>(&factory);
  if (!rules) throw std::invalid_argument("Missing Required MatchThreeBoardFactory");
  // Must follow the base call, which receives the layout that `Layout()` is expected to return
  // here.
  DefaultGenerationRules = rules->MakeDefaultGenerationOptions(Layout());
}

void MatchThreeBoardCommunicator::Clean() {
  BoardCommunicator::Clean();
  AllClears.clear();
  ClearQueue.clear();
  AllFormations.clear();
  FormationQueue.clear();
}

void MatchThreeBoardCommunicator::AddFormation(std::shared_ptr<ElementFormation> formation) {
  AllFormations.push_back(formation);
  FormationQueue.push_back(std::move(formation));
}

void MatchThreeBoardCommunicator::AddClear(std::shared_ptr<ElementClear> clear) {
  // The list and the queue share the same object, so taking a clear from the queue leaves it in
  // `AllClears`.
  AllClears.push_back(clear);
  ClearQueue.push_back(std::move(clear));
}

std::vector<Cell*> MatchThreeBoardCommunicator::FindMatchableCellsOfColors(
    const std::vector<std::string>& colors) const {
  std::vector<Cell*> found;
  for (Cell* cell : Layout().GetAllCells()) {
    const auto* matchable = cell->GetActiveTag<MatchableTag>();
    if (matchable && std::find(colors.begin(), colors.end(), matchable->MatchIdentifier) != colors.end()) {
      found.push_back(cell);
    }
  }
  return found;
}

std::string MatchThreeBoardCommunicator::GetMostCommonMatchIdOnBoard(const std::string& matchableIdToExclude,
                                                                     bool countBlockedItems,
                                                                     bool countContainedItems) const {
  // Remains the result if nothing else is counted, so callers can get back the very id they
  // excluded.
  std::string mostCommon = matchableIdToExclude;
  int best = 0;
  OrderedMap<std::string, int> counts;
  const auto count = [&](const CellElement& element) {
    const auto* matchable = element.GetTag<MatchableTag>();
    if (!matchable || matchable->MatchIdentifier == matchableIdToExclude) return;
    // Only a strictly higher count takes the lead, so on a tie the id that got there first wins.
    // For red, blue, blue, red, blue reaches 2 first and stays the result.
    if (const int amount = ++counts[matchable->MatchIdentifier]; amount > best) {
      best = amount;
      mostCommon = matchable->MatchIdentifier;
    }
  };
  for (const Cell* cell : Layout().GetAllCells()) {
    for (const CellElement* element : cell->GetElements()) {
      // Contained elements need both flags: with `countBlockedItems` false, `countContainedItems`
      // has no effect.
      if (countBlockedItems && countContainedItems) {
        for (const CellElement* contained : element->GetContainedElements()) count(*contained);
      }
      if (countBlockedItems || !cell->IsBlockingTagForElement<ClearableTag>(*element)) count(*element);
    }
  }
  return mostCommon;
}
