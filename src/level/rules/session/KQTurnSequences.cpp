// Tree of sequences of a play, from start to end.
#include "level/engine/session/GoalCheckMechanic.h"
#include "level/engine/session/ReactToEventMechanic.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/cascade/AfterCascadeSettleEventMechanic.h"
#include "level/match3/hits/CustomMechanic.h"
#include "level/match3/hits/FormElementMechanic.h"
#include "level/match3/input/MoveSearchMatchMechanic.h"
#include "level/match3/input/PlayerInputBeginMechanic.h"
#include "level/match3/lifecycle/EndTurnEvent.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"
#include "level/match3/lifecycle/SinglePostEventsOnBoardMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/match3/matching/MatchLoopingEvent.h"
#include "level/rules/obstacles/ColorEnergizer.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/FrostController.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/powerups/RelaunchPowerupMechanic.h"
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/rules/session/KQLevelSession.h"

namespace {

using Exit = SequenceExitCondition;
using Export = SequencePackageExportMode;

// T has to be a sequence type that can be made without arguments. The id matters for sequences
// that are left by command, because CommandSequenceToExit finds its target by id.
template <class T>
std::shared_ptr<T> Make(const char* id, Exit exit) {
  auto sequence = std::make_shared<T>();
  sequence->SetId(id);
  sequence->ExitCondition = exit;
  sequence->DebuggingShouldTimeSequence = KQLevelSession::ShouldDebugSequences;
  return sequence;
}

std::shared_ptr<LevelSequenceContainer> MakeContainer(const char* id = "",
                                                      Exit exit = Exit::OnSingleIteration) {
  return Make<LevelSequenceContainer>(id, exit);
}

/// Repeated as long as any of its steps does something.
std::shared_ptr<LevelSequenceContainer> MakeLoop(const char* id = "", Exit exit = Exit::OnSingleIteration) {
  auto loop = MakeContainer(id, exit);
  loop->WillLoopAfterIteration = true;
  return loop;
}

// The fold adds the mechanics from left to right, so the order of the template arguments is the
// order of the steps. MakeSteps<>() gives an empty sequence, which callers fill with mechanics
// that come from a method or need settings.
template <class... Mechanics>
std::shared_ptr<LevelMechanicSequence> MakeSteps(const char* id = "", Exit exit = Exit::OnSingleIteration,
                                                 Export packages = Export::Immediate) {
  auto steps = Make<LevelMechanicSequence>(id, exit);
  steps->PackageExportMode = packages;
  (steps->template AddMechanic<Mechanics>(), ...);
  return steps;
}

// The actions passed in this file capture the session as a plain pointer, so the session has to
// outlive the mechanic.
std::shared_ptr<CustomMechanic> MakeCustom(std::function<bool()> action) {
  auto mechanic = std::make_shared<CustomMechanic>();
  mechanic->RequiredAction = std::move(action);
  return mechanic;
}

}  // namespace

// The order of the calls is the order of a play. The turn sequence is a loop that is left only by
// command, so the sequences after it are reached when something such as ForceGameTurnSequenceEnd
// stops it.
void KQLevelSession::SetupSequences() {
  AddSequence(GameStartSequence());
  AddSequence(GameTurnSequence());
  AddSequence(PostGameSequence());
  // Waits until the view closes the session.
  AddSequence(Make<LevelSequence>(SequenceComplete, Exit::OnManualExitCommand));
}

// ---- The start

KQLevelSession::Container KQLevelSession::GameStartSequence() {
  auto start = MakeContainer(SequenceGameStart);
  // Ended when the view shows the level.
  start->AddSequence(MakeContainer(SequenceGameDelay, Exit::OnManualExitCommand));
  start->AddSequence(
      MakeSteps<PreGameEventMechanic>("", Exit::OnSingleIteration, Export::AfterSingleIteration));
  start->AddSequence(StartingGameFlowSequence());
  return start;
}

KQLevelSession::Steps KQLevelSession::StartingGameFlowSequence() {
  auto steps = MakeSteps<GameEndLoadMechanic>();
  // Keeps a plain pointer that doesn't own the mechanic, so it is valid only as long as the
  // sequence holds the mechanic.
  _gameStartMechanic = steps->AddMechanic<KQGameStartMechanic>().get();
  return steps;
}

// ---- A turn

KQLevelSession::Container KQLevelSession::GameTurnSequence() {
  // One iteration is one turn. The responses to a move come before the end-of-game determination,
  // so goals that are reached by a late cascade still count before the limit is looked at.
  auto turn = MakeLoop(SequencePlayerTurn, Exit::OnManualExitCommand);
  turn->CleanSessionInformationOnStart = true;
  turn->CleanSessionInformationOnEnd = true;
  turn->AddSequence(GetBeginningOfTurnSequence());
  turn->AddSequence(GetValidateMovesCheckSequence());
  turn->AddSequence(GetInputSequence());
  turn->AddSequence(MakeSteps<MoveLimitUpdateMechanic>());
  turn->AddSequence(SpecialMovePlayerResponseSequence());
  turn->AddSequence(PlayerResponseSequence());
  turn->AddSequence(PostResponseSequence());
  turn->AddSequence(GetPreGameDeterminationSequence());
  turn->AddSequence(GetEndOfGameDeterminationSequence());
  turn->AddSequence(EndOfTurnSequence());
  turn->AddSequence(FinalEndTurnSequence());
  return turn;
}

// Adds no steps and only holds a place at the head of the turn.
KQLevelSession::Sequence KQLevelSession::GetBeginningOfTurnSequence() {
  return MakeContainer();
}

KQLevelSession::Sequence KQLevelSession::GetValidateMovesCheckSequence() {
  auto steps = MakeSteps<>(SequenceValidMoves);
  // The mechanic comes from a factory method and not from a template argument, so this sequence
  // doesn't fix its type.
  steps->AddMechanic(MakeInputValidationMechanic());
  return steps;
}

// The block comes first, so the hint timer and the input begin only after the view has caught up
// with the session.
KQLevelSession::Sequence KQLevelSession::GetInputSequence() {
  auto input = MakeContainer("Input Starter");
  input->AddSequence(BlockInputSequence());
  input->AddSequence(PreInputSequence());
  input->AddSequence(PlayerInputSequence());
  return input;
}

/// Ended when the view has played all packages.
KQLevelSession::Sequence KQLevelSession::BlockInputSequence() {
  return Make<LevelSequence>(SequenceBlockInput, Exit::OnManualExitCommand);
}

KQLevelSession::Sequence KQLevelSession::PreInputSequence() {
  return MakeSteps<HintTimerBeginMechanic, PlayerInputBeginMechanic>(SequencePrePlayerInput);
}

KQLevelSession::Sequence KQLevelSession::PlayerInputSequence() {
  auto input = MakeSteps<QuitGameInputMechanic, LevelCheatInputMechanic, MidGameBoosterInputMechanic>(
      SequencePlayerInput, Exit::OnManualExitCommand);
  // Makes the order a priority: quitting is tried before cheats, boosters and the regular input
  // mechanic, which is added last. The first one that succeeds ends the pass, so one pass doesn't
  // handle two inputs.
  input->IterationMode = SequenceIterationMode::BreakOnFirstSuccess;
  input->AddMechanic(MakeInputMechanic());
  return input;
}

// Runs the search for the move itself once, followed by its own full cascade. The container isn't
// a loop; repeated searching is left to PlayerResponseSequence, which comes next in the turn.
KQLevelSession::Container KQLevelSession::SpecialMovePlayerResponseSequence() {
  auto response = MakeContainer(SequencePreMatchResponse);
  response->CleanSessionInformationOnEnd = true;
  response->AddSequence(MakeSteps<MoveSearchMatchMechanic>());
  response->AddSequence(FullCascadeSequence());
  return response;
}

// Alternates between searching and cascading until a pass changes nothing. For example, pass 1
// clears a match, the fallen pieces form another one that pass 2 clears, and pass 3 finds nothing
// and ends the loop.
KQLevelSession::Container KQLevelSession::PlayerResponseSequence() {
  auto calculation = MakeLoop(SequenceGameCalculation, Exit::OnUnsuccessfulLoop);
  calculation->AddSequence(AutoMatchSequence());
  calculation->AddSequence(FullCascadeSequence());
  return calculation;
}

KQLevelSession::Container KQLevelSession::AutoMatchSequence() {
  auto search = MakeContainer(SequenceAutoMatchClear, Exit::OnUnsuccessfulLoop);
  search->AddSequence(MakeSteps<AutoSearchMatchMechanic>());
  return search;
}

// Responding and falling feed each other: a response can open gaps, and settled pieces can raise
// new events. The loop therefore ends only after a pass in which neither part did anything.
KQLevelSession::Container KQLevelSession::FullCascadeSequence() {
  auto cascade = MakeLoop(SequenceOther, Exit::OnUnsuccessfulLoop);
  cascade->AddSequence(RespondToCascadeAndMatchEventsSequence());
  cascade->AddSequence(CascadeSequence());
  return cascade;
}

KQLevelSession::Container KQLevelSession::RespondToCascadeAndMatchEventsSequence() {
  auto response = MakeContainer(SequenceMatchResponseLoop);
  // The three children delegate their packages to this container, which exports them together
  // after its pass. A child with the default Immediate mode would send its packages separately
  // from the others.
  response->PackageExportMode = Export::AfterSingleIteration;
  response->AddSequence(MakeSteps<AfterCascadeSettleEventMechanic>(
      SequenceAfterCascadeSettle, Exit::OnSingleIteration, Export::DelegateToParentSequence));
  response->AddSequence(
      MakeSteps<RelaunchPowerupMechanic>("", Exit::OnSingleIteration, Export::DelegateToParentSequence));
  response->AddSequence(MatchEventLoopingResponseSequence());
  return response;
}

KQLevelSession::Steps KQLevelSession::MatchEventLoopingResponseSequence() {
  auto response = MakeSteps<KQCrushMechanic, MatchLoopingEventTriggerMechanic, ReactToEventMechanic,
                            CreatePowerupAttemptMechanic, FormElementMechanic>(
      "", Exit::OnUnsuccessfulLoop, Export::DelegateToParentSequence);
  // After a success the pass stops and starts again with the first mechanic, so a later mechanic
  // gets its turn only when the earlier ones have nothing to do. The goal check, added last, runs
  // when none of them acted.
  response->IterationMode = SequenceIterationMode::BreakOnFirstSuccess;
  // Detects a win immediately, because generators and obstacles depend on it. The turn still continues.
  auto goals = GetGoalCompletedCheckMechanic();
  if (!goals) goals = std::make_shared<GoalCheckMechanic>();
  response->AddMechanic(goals);
  goals->DoesSendGoalSuccessUpdate = false;
  // A reached goal stays reached. If the check counted as a success, this sequence, which ends on
  // an unsuccessful loop, would keep repeating after a win.
  goals->OverrideActionCheckAsAlwaysFalse = true;
  return response;
}

KQLevelSession::Sequence KQLevelSession::CascadeSequence() {
  auto cascade = MakeSteps<>(SequenceCascade, Exit::OnUnsuccessfulLoop);
  cascade->AddMechanic(MakeCascadeMechanic());
  return cascade;
}

/// Lets the obstacles act after a move, one kind at a time.
KQLevelSession::Container KQLevelSession::PostResponseSequence() {
  auto options = MakeContainer();
  options->PackageExportMode = Export::AfterSingleIteration;
  // Comes before the obstacles, so once the goals are met the whole post response is left and no
  // obstacle acts any more.
  options->AddSequence(MakeGoalCheckSequence([this] { CommandSequenceToExit(SequencePostResponse); }));
  options->AddSequence(PostResponseEventOptionsSequence(SequencePostResponse));
  // Each pass lets one option act and then resolves the matches and cascades it caused. For
  // example, if an obstacle acts in pass 1 and nothing is left to do in pass 2, the last option of
  // pass 2 commands the exit.
  auto loop = MakeLoop();
  loop->AddSequence(options);
  loop->AddSequence(PlayerResponseSequence());
  auto response = MakeContainer(SequencePostResponse, Exit::OnManualExitCommand);
  response->AddSequence(loop);
  // The cleaning is set on a container around the one that is left by command, so it belongs to a
  // sequence that ends in the regular way.
  auto outer = MakeContainer();
  outer->CleanSessionInformationOnStart = true;
  outer->CleanSessionInformationOnEnd = true;
  outer->AddSequence(response);
  return outer;
}

KQLevelSession::Steps KQLevelSession::PostResponseEventOptionsSequence(const std::string& endFullSequence) {
  auto options = MakeSteps<BigMatchFeedbackMechanic>("post options", Exit::OnSingleIteration,
                                                     Export::DelegateToParentSequence);
  options->IterationMode = SequenceIterationMode::BreakOnFirstSuccess;
  const auto events = options->AddMechanic<SinglePostEventsOnBoardMechanic>();
  // The order is the priority, with FrostController first and ColorEnergizer last. These two
  // aren't in the list of ignored kinds below, so they can also act after a booster move.
  events->PriorityQueueOfObjects = {&FrostController::ClassKind, &FlipperObstacle::ClassKind,
                                    &ConveyorBeltController::ClassKind, &ColorEnergizer::ClassKind};
  events->ObjectsThatAreIgnoredDuringBoosterMoves = {&FlipperObstacle::ClassKind,
                                                     &ConveyorBeltController::ClassKind};
  options->AddMechanic<BigMatchFeedbackMechanic>();
  // Reached only when no option before it succeeded, which means that nothing is left to do. The
  // id is captured by value, because the action runs long after the parameter is gone.
  options->AddMechanic(MakeCustom([this, endFullSequence] {
    CommandSequenceToExit(endFullSequence);
    return true;
  }));
  return options;
}

KQLevelSession::Container KQLevelSession::GetPreGameDeterminationSequence() {
  return MakeContainer();
}

// The steps are ordered by outcome: met goals end the turn loop, an unmet limit ends only this
// determination so that play goes on, and otherwise the player is asked whether to continue. When
// the last move also completes the goals, the goal check comes first and the question isn't asked.
KQLevelSession::Container KQLevelSession::GetEndOfGameDeterminationSequence() {
  auto determination = MakeContainer(SequenceEndGameDetermination, Exit::OnManualExitCommand);
  determination->AddSequence(MakeGoalCheckSequence([this] { ForceGameTurnSequenceEnd(); }));
  auto limits = MakeSteps<>();
  const auto limit = limits->AddMechanic<KQCharacterLimitCheckMechanic>();
  // Reads the session's field when the mechanic asks, so a value set after the sequences were
  // built still counts.
  limit->IsLastLevelInShop = [this] { return IsLastLevelInShop; };
  limit->RespondToLimitResultAction = [this](bool isLimitMet) {
    if (!isLimitMet) ForceEndGameDeterminationSequenceEnd();
  };
  determination->AddSequence(limits);

  auto question = MakeContainer();
  // Waits for the view again, so the question doesn't appear while the last move is still playing.
  question->AddSequence(BlockInputSequence());
  auto answer = MakeSteps<>(SequenceInsertCoinOrLose, Exit::OnManualExitCommand);
  answer->IterationMode = SequenceIterationMode::BreakOnFirstSuccess;
  answer->AddMechanic(GetContinueGameMechanic());
  question->AddSequence(answer);
  determination->AddSequence(question);

  auto goOn = MakeSteps<>();
  // This determination is left only by command. Without this last step, the turn would stay here
  // after the answer and never reach its closing sequences.
  goOn->AddMechanic(MakeCustom([this] {
    ForceEndGameDeterminationSequenceEnd();
    return true;
  }));
  determination->AddSequence(goOn);
  return determination;
}

// Writes the action into the mechanic it gets, so each caller needs an object of its own; with a
// shared one, the last action would replace the others. A session without a goal mechanic gets an
// empty sequence, and onGoalMet is never called.
KQLevelSession::Steps KQLevelSession::MakeGoalCheckSequence(std::function<void()> onGoalMet) {
  auto steps = MakeSteps<>();
  const auto goals = GetGoalCompletedCheckMechanic();
  if (!goals) return steps;
  goals->RespondToGoalResultAction = [onGoalMet = std::move(onGoalMet)](bool isGoalMet) {
    if (isGoalMet) onGoalMet();
  };
  steps->AddMechanic(goals);
  return steps;
}

std::shared_ptr<ContinueGameMechanic> KQLevelSession::GetContinueGameMechanic() {
  return std::make_shared<ContinueGameMechanic>();
}

KQLevelSession::Container KQLevelSession::EndOfTurnSequence() {
  return MakeContainer();
}

// The event is sent before the cleanup mechanic runs, while the data of the turn is still there.
KQLevelSession::Steps KQLevelSession::FinalEndTurnSequence() {
  return MakeSteps<EndTurnEventMechanic, EndTurnCleanupMechanic>();
}

// ---- The end

KQLevelSession::Container KQLevelSession::PostGameSequence() {
  auto cleanup = MakeContainer(SequencePostGameCleanup, Exit::OnManualExitCommand);
  cleanup->CleanSessionInformationOnStart = true;
  cleanup->CleanSessionInformationOnEnd = true;
  cleanup->AddSequence(MakeSteps<PostGameGoalCheckMechanic>());
  cleanup->AddSequence(MakeSteps<GameWonEventMechanic>());
  cleanup->AddSequence(HandleLeftoverMovesSequence());
  cleanup->AddSequence(MakeSteps<BigMatchFeedbackMechanic>());
  cleanup->AddSequence(MakeSteps<AutomaticOneStarAwardMechanic>());
  // Kept outside the cleanup container, so a command that leaves the cleanup early doesn't skip
  // the summary.
  auto score = MakeContainer(SequencePostGameScore);
  score->AddSequence(MakeSteps<GameOverSummaryMechanic>());
  auto end = MakeContainer(SequencePostGame);
  end->AddSequence(cleanup);
  end->AddSequence(score);
  return end;
}

// The inner loop launches powerups and resolves the results until the board is quiet; only then
// are moves transformed. For example, pass 1 launches the powerups already on the board and
// transforms moves, pass 2 launches the new ones, and a pass in which neither part acts ends the
// outer loop.
KQLevelSession::Container KQLevelSession::HandleLeftoverMovesSequence() {
  auto launches = MakeLoop(SequenceLaunchAndCascade, Exit::OnUnsuccessfulLoop);
  launches->AddSequence(MakeSteps<EndGameLaunchAllPowerupsMechanic>());
  launches->AddSequence(PlayerResponseSequence());
  auto transformation = MakeSteps<>("", Exit::OnSingleIteration, Export::AfterSingleIteration);
  // The set has a single option, so leftover moves become line-clear powerups only.
  transformation->AddMechanic<TransformMovesIntoPowerupsMechanic>()->AllowedPowerups =
      ElementSet({ElementOption("element_cell_powerup_line-clear", {})});
  auto leftOver = MakeLoop(SequenceLeftOverMoves, Exit::OnUnsuccessfulLoop);
  leftOver->AddSequence(launches);
  leftOver->AddSequence(transformation);
  return leftOver;
}
