/*
 * Builds a small board from text rows and runs nothing but the cascade on it, so that a test can
 * read the falls as short strings. The constructor picks the generator classes, gives the text
 * board to a test session, adds the extensions that the chosen movement needs, and places one
 * default controller. Settle runs Act once and turns the resulting package into lines. After a
 * direct call to Act the package is still there for TakeJson. The raw pointers are handles to
 * parts owned elsewhere and must not be deleted or used after the session.
 */
#pragma once

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/TestSession.h"
#include "level/match3/NoScore.h"
#include "level/match3/cascade/CascadeCellPullExtension.h"
#include "level/match3/cascade/CascadeMechanic.h"
#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/ElementDropExtension.h"
#include "level/match3/cascade/ElementQueueExtension.h"

class CascadeBoardFactory : public TextBoardFactory {
 public:
  explicit CascadeBoardFactory(bool isPush) {
    // AddGenerator asks for the same element id in both modes, so this choice decides which class
    // it gets back. The push tests cast the result to the push class and depend on it.
    if (isPush) {
      ElementFactory->Add<PushCascadingElementGenerator>();
    } else {
      ElementFactory->Add<CascadingElementGenerator>();
    }
    ElementFactory->Add<RandomPhysicalElementGenerator>();
    ElementFactory->Build();
    ElementBoardFactory->Add<GeneratorController>();
    ElementBoardFactory->Add<DropLimiterController>();
  }
};

/// A board in text form whose session contains only the cascade. All generators use one controller, which
/// creates red, green and blue pieces in equal shares.
class CascadeBoard : public TextBoard {
 public:
  // Pull adds the pull extension and Push adds both the pull and the push extension. BuiltIn adds
  // neither, so the mechanic moves pieces by itself.
  enum class Movement { Pull, BuiltIn, Push };

  explicit CascadeBoard(const std::vector<std::string>& rows, Movement movement = Movement::Pull,
                        int32_t seed = 1)
      : TextBoard(rows, std::make_shared<CascadeBoardFactory>(movement == Movement::Push)) {
    auto cascade = std::make_shared<CascadeMechanic>();
    Cascade = cascade.get();
    if (movement != Movement::BuiltIn) Pull = cascade->AddExtension<CascadeCellPullExtension>().get();
    if (movement == Movement::Push)
      cascade->AddExtension<CascadePushExtension>()->Gravity = SquareDirection::Bottom;
    Session = TestSession::Make(
        [&](TestSession& session) {
          Communicator = session.AddCommunicator<MatchThreeBoardCommunicator>();
          // The communicator takes over the module of the text board, so the cascade works on the
          // same cells that At and Rows read.
          Communicator->ReplaceModule(Board.Module);
          Score = session.AddCommunicator<ScoreCommunicator>();
          Score->AddModule(std::make_shared<NoScore>());
          if (movement == Movement::Push) Push = session.AddCommunicator<PushCommunicator>();
          auto sequence = std::make_shared<LevelMechanicSequence>();
          sequence->AddMechanic(cascade);
          session.AddSequence(sequence);
        },
        seed);
    _play = std::make_unique<PlayLevel>(Session);
    BoardLayout& layout = Board.Layout();
    Controller = layout.BoardElementAccess.Make<GeneratorController>();
    Controller->MakeDefault();
    // The colour is also the key of the entry, which lets a test change one share through
    // Weights.At("R").
    for (const char* colour : {"R", "G", "B"}) Controller->Weights.Set(colour, {MakeTile(colour), 0});
    layout.AddBoardElement(Controller);
    // The cascade reads its directions from the board, so an empty level is sufficient.
    class NoLevel : public LevelProfile {
      std::shared_ptr<BoardProfile> GetBoardProfile() const override { return nullptr; }
      void SetBoardProfile(std::shared_ptr<BoardProfile>) override {}
      Point GetBoardSize() const override { return {}; }
      std::shared_ptr<const SessionSetup> GetSetup() const override { return nullptr; }
      void AttachSetup(std::shared_ptr<const SessionSetup>) override {}
    };
    cascade->LoadLevelProfile(NoLevel());
  }

  // Returns a piece that is on no cell yet. The ids are rebuilt after the colour is loaded so that
  // they include it.
  CellElementPtr MakeTile(const std::string& colour) const {
    CellElementPtr tile = Board.Layout().Make("element_cell_tile");
    tile->LoadVariants({{"match", colour}});
    tile->RebuildVariantIds();
    return tile;
  }
  // Each character becomes one waiting piece, and the first one comes out first: "BY" gives B,
  // then Y. Once the queue is used up, pieces come from the controller.
  CascadingElementGenerator& AddGenerator(int row, int column, const std::string& queue = "") const {
    auto& generator =
        static_cast<CascadingElementGenerator&>(Put(row, column, "element_cell_cascade-generator"));
    for (char colour : queue) {
      generator.GetExtension<ElementQueueExtension>()->Queue.push_back(MakeTile(std::string(1, colour)));
    }
    return generator;
  }
  // Replaces the whole rule object, so edges from an earlier call are lost.
  void FallAcross(std::vector<EdgeRules::FallThrough> edges) const {
    auto rules = std::make_shared<EdgeRules>();
    rules->FallThroughEdges = std::move(edges);
    static_cast<MatchThreeSquareLayout&>(Board.Layout()).Edges = std::move(rules);
  }

  /// Runs the cascade once. Returns a line for each tick: moves as "10>00:2" (from row 1, column 0 to row 0,
  /// column 0, with flow number 2), new pieces as "+10:3".
  std::vector<std::string> Settle() {
    std::vector<std::string> ticks;
    if (!Act()) return ticks;
    // Act returned true, so a package is expected here, and at() throws if there is none.
    const auto package = _play->Take<CascadeUpdatePackage>().at(0);
    for (const CascadeTick& tick : package->Instructions) {
      std::string& line = ticks.emplace_back();
      for (const auto& step : tick) {
        if (!line.empty()) line += ' ';
        if (step->Type == CascadeStepType::Generate) {
          line += '+';
        } else {
          line += fmt::format("{}{}>", step->FromPosition.A, step->FromPosition.B);
        }
        // Row and column have no separator, so the text is unambiguous only for indices up to 9.
        line +=
            fmt::format("{}{}:{}", step->ToPosition.A, step->ToPosition.B, step->OptionalCascadeFlowNumber);
      }
    }
    return ticks;
  }
  bool Act() {
    // The scope must stay alive during the run, because new pieces are drawn from the session's
    // seeded random source.
    const LevelSessionRandomManager::Scope random(Session->GetRandom());
    return Cascade->Act();
  }

  /// The packages sent since they were last taken, as text.
  std::string TakeJson() { return _play->TakeJson(); }

  std::shared_ptr<TestSession> Session;
  MatchThreeBoardCommunicator* Communicator = nullptr;
  ScoreCommunicator* Score = nullptr;
  // Null unless the movement is Push.
  PushCommunicator* Push = nullptr;
  CascadeMechanic* Cascade = nullptr;
  // Null when the movement is BuiltIn.
  CascadeCellPullExtension* Pull = nullptr;
  std::shared_ptr<GeneratorController> Controller;

 private:
  std::unique_ptr<PlayLevel> _play;
};
