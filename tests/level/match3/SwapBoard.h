/*
 * Joins a board written as text with a session that plays on that same board, so a test can send
 * touches and then inspect cells, events and workers. MakeSession registers the communicators, the
 * workers and a single input sequence; further mechanics run only when a test calls Act. The
 * accessors look their object up in the session on each call.
 */
#pragma once

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/GameTiers.h"
#include "level/match3/input/MoveSearchMatchMechanic.h"
#include "level/match3/input/SwapInputProcessorMechanic.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/input/SwapLevelValidationWorker.h"

/// A board in text form in a session that only processes touches.
class SwapBoard : public TextBoard {
 public:
  explicit SwapBoard(const std::vector<std::string>& rows,
                     std::shared_ptr<MatchThreeBoardFactory> factory = std::make_shared<TextBoardFactory>())
      : TextBoard(rows, std::move(factory)), Play(MakeSession()) {}

  MatchThreeBoardCommunicator& Rules() const {
    return *Play.Session->GetCommunicator<MatchThreeBoardCommunicator>();
  }
  EventCommunicator& Events() const { return *Play.Session->GetCommunicator<EventCommunicator>(); }
  SwapInputWorker& Swaps() const { return *Play.Session->GetWorker<SwapInputWorker>(); }
  SwapLevelValidationWorker& Validation() const {
    return *Play.Session->GetWorker<SwapLevelValidationWorker>();
  }
  // The cell must hold a MatchThreeElement on the main layer, as neither its presence nor its type
  // is checked. Rocks qualify too.
  MatchThreeElement& Piece(int row, int column) const {
    return static_cast<MatchThreeElement&>(*At(row, column).GetElementOnLayer<MainLayer>());
  }
  /// Runs a new mechanic of type T once, outside the session's sequence.
  template <class T>
  bool Act() {
    // Declared before the mechanic, so the scope lasts until the mechanic is destroyed.
    const LevelSessionRandomManager::Scope random(Play.Session->GetRandom());
    T mechanic;
    mechanic.AddToSession(*Play.Session);
    mechanic.AddToSequence(*_sequence);
    return mechanic.Act();
  }

 private:
  std::shared_ptr<LevelSession> MakeSession() {
    return TestSession::Make([this](TestSession& session) {
      // The session receives the board's own module, so moves made in the session show up in Rows
      // and At.
      session.AddCommunicator<MatchThreeBoardCommunicator>()->ReplaceModule(Board.GetModule());
      session.AddCommunicator<MatchCommunicator>()->AddMatchModule(MakeGameTiers(Board.Layout()));
      session.AddCommunicator<EventCommunicator>();
      session.AddCommunicator<CellPositionInputCommunicator>();
      session.AddCommunicator<InitialCellTouchInputCommunicator>();
      session.AddInputReceiver<CellPositionLevelInputReceiver>();
      session.AddWorker<SwapInputWorker>();
      session.AddWorker<SwapLevelValidationWorker>();
      _sequence = std::make_shared<LevelMechanicSequence>();
      _sequence->SetId("Input");
      _sequence->ExitCondition = SequenceExitCondition::OnManualExitCommand;
      _sequence->AddMechanic<SwapInputProcessorMechanic>()->OptionalClosestCell.emplace();
      session.AddSequence(_sequence);
    });
  }

  // Must stay declared before Play. Members are initialised in the order of declaration, and
  // MakeSession, which runs while Play is initialised, assigns this pointer.
  std::shared_ptr<LevelMechanicSequence> _sequence;

 public:
  PlayLevel Play;
};
