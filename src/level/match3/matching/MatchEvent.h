#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/engine/board/Cell.h"
#include "level/engine/session/BoardEvent.h"
#include "level/match3/elements/MatchableTag.h"

class BoardCommunicator;

/// A match. First its elements can react; then hits on the matched cells and their neighbours are queued.
class MatchEvent : public AreaEvent {
 public:
  KIND(MatchEvent, AreaEvent)
  using Tags = std::vector<std::shared_ptr<MatchableTag>>;

  explicit MatchEvent(Tags elements);
  void HandleEvent(LevelCommunicationAccessor& accessor, LevelSequence* sequence) override;
  std::string GetRelevantMatchIdentifier() const override { return GetOverallMatchableId(); }
  std::string GetOverallMatchableId() const;
  void AddAdditionalMatchablesToEvent(const Tags& matchables);
  static std::vector<Cell*> GetUniqueAdjacentNeighborsFromCells(const std::vector<Cell*>& cells,
                                                                const BoardCommunicator& board);

  /// Id of the shape, for example "pattern_line-5". For a traced path: the number of elements.
  std::string CreationId;
  /// Cell in which the match's powerup is formed: the cell of the last moved element in the first matched
  /// shape, or the end of a traced path.
  Cell* CriticalCell = nullptr;
  int CriticalDirection = 0;
  int MatchComboNumber = 1;
  /// Each tag keeps its element alive.
  Tags Elements;
  Tags OriginalElements;
};
