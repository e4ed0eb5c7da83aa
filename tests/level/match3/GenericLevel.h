/*
 * Provides a complete small game for tests: a profile made from text, a session that plays it, and
 * a player that follows the hints. The profile adds generators and one controller to the text
 * board, and the session loads it and builds the order of a turn. A turn looks for a valid move,
 * waits for a swap, resolves it, and repeats matches and cascades until the board rests.
 * GenericLevel starts the session in its constructor, and each SwapByHint then plays one turn.
 */
#pragma once

#include "level/PlayLevel.h"
#include "level/TextBoard.h"
#include "level/engine/session/EventCommunicator.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LimitCheckMechanic.h"
#include "level/engine/session/ReactToEventMechanic.h"
#include "level/match3/GameTiers.h"
#include "level/match3/NoScore.h"
#include "level/match3/cascade/CascadeCellPullExtension.h"
#include "level/match3/cascade/CascadeMechanic.h"
#include "level/match3/cascade/CascadingElementGenerator.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/hits/FormElementMechanic.h"
#include "level/match3/input/MoveSearchMatchMechanic.h"
#include "level/match3/input/PlayerInputBeginMechanic.h"
#include "level/match3/input/SwapInputProcessorMechanic.h"
#include "level/match3/input/SwapInputWorker.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/match3/matching/MatchLoopingEvent.h"

/// A level without special rules: swap, match, fall and refill.
class GenericLevelProfile : public LevelProfile {
 public:
  /// '?' is a random piece, chosen when the level starts; `MakeTextBoardProfile` describes the other
  /// characters. Generators are placed in the given cells.
  GenericLevelProfile(const std::vector<std::string>& rows, const std::vector<std::string>& colours,
                      const std::vector<CellPosition>& generators)
      : _board(MakeTextBoardProfile(rows)), _size(0, static_cast<double>(rows.size())) {
    // The longest row sets the width, so rows may differ in length.
    for (const std::string& row : rows) _size.X = std::max(_size.X, static_cast<double>(row.size()));
    for (const auto& cell : _board->Cells) {
      // A generator position that isn't a cell of the board is skipped without an error. The
      // positions of the cells themselves must be set, as they are dereferenced here.
      if (std::find(generators.begin(), generators.end(), *cell->Position) == generators.end()) continue;
      cell->ElementExports.push_back(std::make_shared<CellElementProfile>());
      // The id is read from a temporary element, so the profile always names the id that the class
      // itself uses.
      cell->ElementExports.back()->ClassId = CascadingElementGenerator().ElementId;
    }
    auto controller = std::make_shared<GeneratorControllerProfile>();
    controller->ClassId = GeneratorController().ElementId;
    // The generators added above name no controller of their own, and this one is stored under the
    // id "default".
    controller->ShortUniqueId = "default";
    for (const std::string& colour : colours) {
      // No weight is set here, so every colour keeps the initial weight of the profile.
      GenerationSetProfile& option = controller->WeightedOptions[colour];
      option.Profile = std::make_shared<CellElementProfile>();
      option.Profile->ClassId = Tile().ElementId;
      option.Profile->VariantObjects.Set("match", colour);
    }
    _board->BoardElements.push_back(std::move(controller));
  }

  std::shared_ptr<BoardProfile> GetBoardProfile() const override { return _board; }
  // The board is fixed at construction, so a replacement is ignored.
  void SetBoardProfile(std::shared_ptr<BoardProfile>) override {}
  Point GetBoardSize() const override { return _size; }
  std::shared_ptr<const SessionSetup> GetSetup() const override { return nullptr; }
  void AttachSetup(std::shared_ptr<const SessionSetup>) override {}
  // Gives access to the stored profile itself, not to a copy. Changes have to be made before a
  // GenericLevel is created, because its constructor loads the board.
  MatchThreeBoardProfile& Board() { return *_board; }

 private:
  std::shared_ptr<MatchThreeBoardProfile> _board;
  Point _size;
};

class GenericBoardFactory : public TextBoardFactory {
 public:
  GenericBoardFactory() {
    ElementFactory->Add<CascadingElementGenerator>();
    ElementFactory->Add<RandomPhysicalElementGenerator>();
    ElementFactory->Build();
    ElementBoardFactory->Add<GeneratorController>();
  }
};

/// A plain match-three game: each turn is one swap, followed by matches and cascades until the board rests.
class GenericSession : public LevelSession {
 public:
  GenericSession() : LevelSession(std::make_shared<GenericBoardFactory>()) {}
  void BuildSession(const LevelProfile&, const RequiredLevelDataProfile&) override {
    // Needs the worker that SetupHelpers adds and the board that LoadCommunicatorsWithLevelProfile
    // loads.
    GetWorker<SwapLevelValidationWorker>()->CreateValidBoard();
  }
  // The name must match the id given in SetupSequences. The input sequence ends only on a manual
  // exit command.
  void ForcePlayerInputEnded() override { CommandSequenceToExit("PLAYER_INPUT"); }
  void ForceGameTurnSequenceEnd() override { CommandSequenceToExit("PLAYER_TURN"); }
  void ForcePostGameCleanupEnded() override {}

 protected:
  void SetupResponders() override {}
  void SetupInputReceivers() override { AddInputReceiver<CellPositionLevelInputReceiver>(); }
  void SetupCommunicators() override {
    AddCommunicator<MatchThreeBoardCommunicator>();
    AddCommunicator<MatchCommunicator>();
    AddCommunicator<EventCommunicator>();
    AddCommunicator<ScoreCommunicator>()->AddModule(std::make_shared<NoScore>());
    AddCommunicator<MoveLimitCommunicator>()->AddModule(std::make_shared<MoveLimitationModule>());
    AddCommunicator<CellPositionInputCommunicator>();
    AddCommunicator<InitialCellTouchInputCommunicator>();
  }
  void SetupHelpers() override {
    AddWorker<SwapInputWorker>();
    AddWorker<SwapLevelValidationWorker>();
  }
  void LoadCommunicators() override {}
  void LoadCommunicatorsWithLevelProfile(const LevelProfile& profile,
                                         const RequiredLevelDataProfile&) override {
    auto& board = *GetCommunicator<MatchThreeBoardCommunicator>();
    // The board has to be created before it is loaded, and the match patterns below need its
    // layout.
    board.Create(Factory->MakeBaseBoardLayout(profile.GetBoardSize()), *Factory);
    board.Load(profile.GetBoardProfile());
    GetCommunicator<MatchCommunicator>()->AddMatchModule(MakeGameTiers(board.Layout()));
    // The limit is large enough that a test game doesn't end for lack of moves.
    GetCommunicator<MoveLimitCommunicator>()->GetMoveModule()->LoadMoves(1000000);
  }

  void SetupSequences() override {
    // The outer container starts a new turn after each one and stops only on a manual exit
    // command.
    auto turn = MakeContainer(SequenceExitCondition::OnManualExitCommand, true);
    turn->SetId("PLAYER_TURN");
    turn->CleanSessionInformationOnStart = turn->CleanSessionInformationOnEnd = true;
    // Valid moves are searched before input begins, while the board is at rest.
    turn->AddSequence(MakeSteps<ValidSwapMoveSearchMechanic>());
    turn->AddSequence(MakeSteps<PlayerInputBeginMechanic>());
    auto input = std::make_shared<LevelMechanicSequence>();
    input->SetId("PLAYER_INPUT");
    input->ExitCondition = SequenceExitCondition::OnManualExitCommand;
    input->AddMechanic<SwapInputProcessorMechanic>()->OptionalClosestCell.emplace();
    turn->AddSequence(input);
    turn->AddSequence(MakeSteps<MoveLimitUpdateMechanic>());
    // The first response runs once, for the matches that the swap itself made. It is kept apart
    // from the later matches, which come from falling pieces and have their own search.
    auto firstResponse = MakeContainer(SequenceExitCondition::OnSingleIteration, false);
    firstResponse->CleanSessionInformationOnEnd = true;
    firstResponse->AddSequence(MakeSteps<MoveSearchMatchMechanic>());
    firstResponse->AddSequence(MakeCascadeLoop());
    turn->AddSequence(firstResponse);
    // Pieces that fall can form new matches, so the search and the cascade repeat until a pass
    // changes nothing.
    auto calculation = MakeContainer(SequenceExitCondition::OnUnsuccessfulLoop, true);
    calculation->AddSequence(MakeSteps<AutoSearchMatchMechanic>());
    calculation->AddSequence(MakeCascadeLoop());
    turn->AddSequence(calculation);
    // Stands after the loop, so the feedback comes once per turn, when the board has come to rest.
    turn->AddSequence(MakeSteps<BigMatchFeedbackMechanic>());
    AddSequence(turn);
  }

 private:
  static std::shared_ptr<LevelSequenceContainer> MakeContainer(SequenceExitCondition exit, bool willLoop) {
    auto container = std::make_shared<LevelSequenceContainer>();
    container->ExitCondition = exit;
    container->WillLoopAfterIteration = willLoop;
    return container;
  }
  // Adds the mechanics in the order in which the template arguments list them, which is also their
  // order in the sequence.
  template <class... Mechanics>
  static std::shared_ptr<LevelMechanicSequence> MakeSteps() {
    auto steps = std::make_shared<LevelMechanicSequence>();
    (steps->AddMechanic<Mechanics>(), ...);
    return steps;
  }
  /// Creates a sequence that repeats all reactions and the cascade until nothing changes.
  static std::shared_ptr<LevelSequence> MakeCascadeLoop() {
    auto loop = MakeContainer(SequenceExitCondition::OnUnsuccessfulLoop, true);
    auto response = MakeContainer(SequenceExitCondition::OnSingleIteration, false);
    response->PackageExportMode = SequencePackageExportMode::AfterSingleIteration;
    // The order is a priority. A pass stops at the first mechanic that succeeds and the next pass
    // starts again from the first one, until a whole pass does nothing.
    auto reactions = MakeSteps<CrushMechanic, MatchLoopingEventTriggerMechanic, ReactToEventMechanic,
                               FormElementMechanic>();
    reactions->ExitCondition = SequenceExitCondition::OnUnsuccessfulLoop;
    reactions->IterationMode = SequenceIterationMode::BreakOnFirstSuccess;
    // The packages go to the parent, which exports after its single iteration. The reactions are
    // therefore sent before the fall begins.
    reactions->PackageExportMode = SequencePackageExportMode::DelegateToParentSequence;
    response->AddSequence(reactions);
    loop->AddSequence(response);
    auto cascade = std::make_shared<CascadeMechanic>();
    cascade->AddExtension<CascadeCellPullExtension>();
    auto fall = std::make_shared<LevelMechanicSequence>();
    fall->ExitCondition = SequenceExitCondition::OnUnsuccessfulLoop;
    fall->AddMechanic(cascade);
    // The fall comes after the reactions, so it fills the cells that they have just emptied.
    // Pieces that land can cause new reactions in the next pass of the loop.
    loop->AddSequence(fall);
    return loop;
  }
};

/// Plays a generic level with its own hints, which are random valid moves.
class GenericLevel : public PlayLevel {
 public:
  GenericLevel(std::shared_ptr<const GenericLevelProfile> profile, int32_t seed)
      : PlayLevel(MakeSession(seed)) {
    // Loading and starting happen here, so the first hint is already waiting when the constructor
    // returns.
    Load(nullptr, std::move(profile), std::make_shared<RequiredLevelDataProfile>());
    Start();
  }
  /// Plays the hint and waits until the board is at rest. Returns the packages sent since the last call,
  /// without those of this swap.
  std::vector<std::shared_ptr<BaseUpdatePackage>> SwapByHint() {
    // The packages are taken before the swap because they contain the hint for it. Those caused by
    // the swap are returned by the next call.
    auto packages = TakePackages();
    for (const auto& package : packages) {
      // If there are several hints, the last one counts.
      if (const auto* hint = As<HintUpdatePackage>(package.get())) _hint = hint->HintCells;
    }
    // Throws if no hint with two cells has ever arrived.
    Swap(_hint.at(0), _hint.at(1));
    return packages;
  }
  BoardLayout& Layout() const { return Session->GetCommunicator<BoardCommunicator>()->Layout(); }

 private:
  // Static, because it runs for the base class before the members of this class exist.
  static std::shared_ptr<LevelSession> MakeSession(int32_t seed) {
    auto session = std::make_shared<GenericSession>();
    session->Create(nullptr, nullptr, seed);
    return session;
  }
  // Keeps its value between calls, so a call without a new hint would play the old one again.
  std::vector<PositionProfile> _hint;
};
