/*
 * Judges and performs swaps of the touchable pieces in two cells. `GetValidSwapMove` looks for a
 * special effect first; otherwise `IsSwapAMatch` asks `ForeseeSwap` for a prediction, and only an
 * unsure answer leads to `GetMatchesForSwap`, which tries the swap on the board and takes it back,
 * or uses a copy. `DoSwapMove` is the path that changes the board for good. Whether the cells are
 * neighbours is left to the caller.
 */
#include "level/match3/input/SwapInputWorker.h"

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/MatchThreeElement.h"

namespace {

CellElement* FindTouchablePiece(const Cell& cell) {
  const auto* tag = cell.GetActiveTag<TouchableTag>();
  return tag ? tag->Element : nullptr;
}

// Takes both pieces out before putting either back, so neither cell holds both at once. The local
// pointers hold the pieces in between.
void Exchange(Cell& initial, CellElement& initialPiece, Cell& swap, CellElement& swapPiece) {
  CellElementPtr second = swap.RemoveElement(&swapPiece);
  CellElementPtr first = initial.RemoveElement(&initialPiece);
  swap.AddElement(std::move(first));
  initial.AddElement(std::move(second));
}

}  // namespace

void SwapUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("FirstCell", FirstCell);
  fields("IsSuccessfulSwap", IsSuccessfulSwap);
  fields("SecondCell", SecondCell);
}

SwapInputWorker::SwapInputWorker() {
  AddRequiredCommunicator<MatchThreeBoardCommunicator>();
}

void SwapInputWorker::DoSwapMove(Cell& initial, Cell& swap) {
  MoveCells(initial, swap);
  SwapCells(initial, swap, GetCommunicator<MatchThreeBoardCommunicator>()->CellRelationships(), true);
}

bool SwapInputWorker::IsAllowedToSwap(const Cell& initial, const Cell& swap,
                                      const ICellRelationships& relations) const {
  const CellElement* first = FindTouchablePiece(initial);
  const CellElement* second = FindTouchablePiece(swap);
  // Checked crosswise: each piece must be allowed on the cell of the other.
  return first && second && swap.IsElementAllowedOnCell(relations, *first, true) &&
         initial.IsElementAllowedOnCell(relations, *second, true);
}

std::shared_ptr<SwapEvent> SwapInputWorker::GetSwapEffectForSwap(Cell& initial, Cell& swap) const {
  auto* first = As<MatchThreeElement>(FindTouchablePiece(initial));
  auto* second = As<MatchThreeElement>(FindTouchablePiece(swap));
  if (!first || !second) return nullptr;
  // If both pieces would control an effect, the one in `initial` wins, so the order of the cells
  // matters. The second call gets the cells and pieces the other way round.
  if (auto effect = first->DoesControlSwapEffectWithElement(&swap, second)) return effect;
  return second->DoesControlSwapEffectWithElement(&initial, first);
}

std::vector<std::shared_ptr<MatchEvent>> SwapInputWorker::GetMatchesForSwap(Cell& initial, Cell& swap,
                                                                            bool allowDirectEditing,
                                                                            bool checkCanSwap,
                                                                            bool earlyExit) {
  const auto& board = *GetCommunicator<MatchThreeBoardCommunicator>();
  auto& matches = *GetCommunicator<MatchCommunicator>();
  SearchOptions options;
  options.ExitOnFirstMatchDiscovery = earlyExit;

  if (allowDirectEditing) {
    CellElement* first = FindTouchablePiece(initial);
    CellElement* second = FindTouchablePiece(swap);
    if (!first || !second) return {};
    if (checkCanSwap && !IsAllowedToSwap(initial, swap, board.CellRelationships())) return {};
    // Ends early when a match is ruled out, which saves the trial swap and the search.
    if (matches.ForeseeSwap(board.CellRelationships(), *first, *second) == MatchModule::Outlook::Nothing)
      return {};
    // Remembered because the trial moves both pieces twice; restoring the values afterwards leaves
    // no trace of it.
    const auto firstCameFrom = first->LastPosition;
    const auto secondCameFrom = second->LastPosition;
    Exchange(initial, *first, swap, *second);
    options.SpecifiedCells = {&initial, &swap};
    auto found = matches.SearchForMatches(board.CellRelationships(), options);
    // The pieces are now in each other's cells, so they are passed crosswise. Passing them as
    // before would ask each cell to remove a piece it doesn't hold.
    Exchange(initial, *second, swap, *first);
    first->LastPosition = firstCameFrom;
    second->LastPosition = secondCameFrom;
    // By now the pieces are back in their old places, so the cells no longer show the arrangement
    // in which the matches were found.
    return found;
  }

  const std::shared_ptr<BoardModule> copy = board.Module->Copy();
  const ICellRelationships& relations = *copy->GetLayout();
  // The copy has cells of its own, which are found through the positions of the originals.
  Cell& initialCopy = *relations.GetCellForPosition(initial.GetPosition());
  Cell& swapCopy = *relations.GetCellForPosition(swap.GetPosition());
  if (!SwapCells(initialCopy, swapCopy, relations, checkCanSwap)) return {};
  options.SpecifiedCells = {&initialCopy, &swapCopy};
  auto found = matches.SearchForMatches(relations, options);
  // The matches refer to cells of the copied board, so each match keeps that board alive.
  for (auto& match : found) {
    auto kept =
        std::make_shared<std::pair<std::shared_ptr<BoardModule>, std::shared_ptr<MatchEvent>>>(copy, match);
    // This pointer refers to the match but shares ownership of the pair. When the last such
    // pointer goes, the pair destroys the match first and then releases the board.
    match = std::shared_ptr<MatchEvent>(std::move(kept), match.get());
  }
  return found;
}

bool SwapInputWorker::IsSwapAMatch(Cell& initial, Cell& swap, bool allowDirectEditing, bool checkCanSwap,
                                   bool earlyExit) {
  const CellElement* first = FindTouchablePiece(initial);
  const CellElement* second = FindTouchablePiece(swap);
  const ICellRelationships& board = GetCommunicator<MatchThreeBoardCommunicator>()->CellRelationships();
  if (!first || !second || (checkCanSwap && !IsAllowedToSwap(initial, swap, board))) return false;
  const auto outlook = GetCommunicator<MatchCommunicator>()->ForeseeSwap(board, *first, *second);
  // `Match` and `Nothing` are final answers, so the search below runs only for `Unsure`.
  if (outlook != MatchModule::Outlook::Unsure) return outlook == MatchModule::Outlook::Match;
  // Passes false for `checkCanSwap`, because the permission has been checked above if the caller
  // wanted it.
  return !GetMatchesForSwap(initial, swap, allowDirectEditing, false, earlyExit).empty();
}

std::vector<Cell*> SwapInputWorker::GetValidSwapMove(Cell& initial, Cell& swap,
                                                     const ICellRelationships& relations,
                                                     bool allowDirectEditing, bool earlyExit) {
  // `IsAllowedToSwap` is checked last, because few swaps create a match or have a special effect.
  if (!HasSwapEffect(initial, swap) && !IsSwapAMatch(initial, swap, allowDirectEditing, false, earlyExit))
    return {};
  if (!IsAllowedToSwap(initial, swap, relations)) return {};
  return {&initial, &swap};
}

// Returns false, with both cells untouched, if a piece is missing or the requested check forbids
// the swap.
bool SwapInputWorker::SwapCells(Cell& initial, Cell& swap, const ICellRelationships& relations,
                                bool checkCanSwap) const {
  CellElement* first = FindTouchablePiece(initial);
  CellElement* second = FindTouchablePiece(swap);
  if (!first || !second || (checkCanSwap && !IsAllowedToSwap(initial, swap, relations))) return false;
  Exchange(initial, *first, swap, *second);
  return true;
}

// Undoes `SwapCells` when given the same two cells, since a second exchange brings the pieces
// back. No permission is checked, and `LastPosition` isn't restored here.
void SwapInputWorker::ReverseSwap(Cell& initial, Cell& swap) const {
  CellElement* first = FindTouchablePiece(initial);
  CellElement* second = FindTouchablePiece(swap);
  if (first && second) Exchange(initial, *first, swap, *second);
}

// Moves nothing: it stamps both pieces with one new tick. If the counter stands at 7, both get 8,
// which marks them as moved together and later than pieces stamped 7.
void SwapInputWorker::MoveCells(Cell& initial, Cell& swap) {
  const int tick = ++GetCommunicator<MatchThreeBoardCommunicator>()->MovementTick;
  for (const Cell* cell : {&initial, &swap}) {
    if (auto* piece = As<MatchThreeElement>(FindTouchablePiece(*cell))) piece->MovementTick = tick;
  }
}

void SwapInputWorker::DoMove(const std::vector<Cell*>& cells) {
  if (cells.size() >= 2) DoSwapMove(*cells[0], *cells[1]);
}

// Returns the special effect of the swap, or null; no matches are searched. The list must hold at
// least two cells, as it must for `MakeMovePackage`.
std::shared_ptr<SwapEvent> SwapInputWorker::MakeResultingMatch(const std::vector<Cell*>& cells) const {
  return GetSwapEffectForSwap(*cells[0], *cells[1]);
}

std::shared_ptr<SwapUpdatePackage> SwapInputWorker::MakeMovePackage(const std::vector<Cell*>& cells,
                                                                    bool success) const {
  auto package = std::make_shared<SwapUpdatePackage>();
  package->FirstCell = cells[0]->GetPosition();
  package->SecondCell = cells[1]->GetPosition();
  package->IsSuccessfulSwap = success;
  return package;
}
