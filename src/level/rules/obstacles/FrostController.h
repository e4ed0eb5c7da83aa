#pragma once

#include "level/engine/board/BoardElement.h"
#include "level/engine/board/BoardProfile.h"

class BoardLayout;
class Cell;
class FrostHint;
class ICellRelationships;

class FrostControllerProfile : public BoardElementProfile {
 public:
  KIND(FrostControllerProfile, BoardElementProfile)
  void Describe(Fields& fields) override;

  int SpreadPerTurn = 2;
};

/// Lets the board's frost spread. At the end of a turn it marks cells next to the frost. The pieces in them
/// freeze in the next turn, unless frost is cleared first.
class FrostController : public BoardElement {
 public:
  BOARD_ELEMENT(FrostController, BoardElement)
  FrostController() { AppendId("frost-controller"); }
  /// Returns the board's first controller, or adds one with default settings.
  static std::shared_ptr<FrostController> FindOrAdd(BoardLayout& board);
  static void RemoveHints(const ICellRelationships& board, const std::string& parentId, LevelSequence& seq);

  std::shared_ptr<BoardElement> Copy() const override;
  void ImportProfile(const BoardElementProfile& profile, IElementCreator& creator) override;
  std::shared_ptr<BoardElementProfile> MakeProfile() const override {
    return std::make_shared<FrostControllerProfile>();
  }
  std::shared_ptr<BoardElementProfile> ExportProfile() const override;
  bool CanReactToMechanicEvent(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm,
                               LevelSequence* seq) override;
  void ReactToMechanicEvent(const std::shared_ptr<BoardEvent>& boardEvent, LevelCommunicationAccessor& comm,
                            LevelSequence* seq) override;

  /// Maximum number of cells marked in one turn.
  int NumberOfFrostSpreadPerTurn = 0;
  bool WillSpreadNextTurn = false;
};
