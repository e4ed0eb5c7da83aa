/*
 * Plays a level by sending input to the session whenever it waits for some. PrepareForStart takes
 * the AI level, the strength and the allowance of extra moves from the session's additions. Act
 * then looks for two sequences: during player input it makes a move of its own or follows the
 * tutorial steps in AiAutomation, and at the continue prompt it accepts or declines more moves.
 */
#include "level/rules/ai/KQPlayerAiResponder.h"

#include "framework/core/Log.h"
#include "framework/threading/TaskQueue.h"
#include "level/engine/board/BoardCommunicator.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/Ping.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/rules/ai/AiAverageMoveScorer.h"
#include "level/rules/session/KQLevelAdditions.h"

const Logger logger("KQPlayerAiResponder");

void TapAiMove::DoMove(ILevelSessionAccessor& accessor) {
  if (!TapCell) throw std::runtime_error(NoMovesExceptionMessage);
  // A tap consists of both events at the same position, in this order.
  for (const TouchState state : {TouchState::Began, TouchState::End}) {
    accessor.GetCallbacks().Ping(
        std::make_shared<InputPing>(CellPositionInputEvent::Make(TapCell->GetPosition(), state, Point())));
  }
}

// The scorer of the base class takes precedence. For a level that neither knows, the result is
// null.
std::shared_ptr<IAiMoveScorer> KQPlayerAiResponder::GetMoveScorer(const std::string& level) {
  if (auto scorer = SwapAiResponder::GetMoveScorer(level)) return scorer;
  return level == AiLevelAverage ? std::make_shared<AiAverageMoveScorer>() : nullptr;
}

void KQPlayerAiResponder::PrepareForStart() {
  SwapAiResponder::PrepareForStart();
  const auto* additions = dynamic_cast<const KQLevelAdditions*>(SessionCallbacks->GetAdditions().get());
  // Without AI settings, the level, strength and allowance set before stay in force.
  if (!additions || !additions->Ai) return;
  if (!additions->Ai->AiLevel.empty()) AiLevel = additions->Ai->AiLevel;
  Strength = std::min(MaxStrength, additions->Ai->Strength);
  NumberOfExtraMovesTaken = 0;
  MaxAmountOfExtraMovesToTake = additions->Ai->NumberOfBoostersAllowed.Get(ExtraMoves);
}

bool KQPlayerAiResponder::IsWaitingIn(const std::string& sequence) const {
  ILevelSessionCallbacks& session = SessionCallbacks->GetCallbacks();
  // A pending ping means that earlier input is still to be handled, so no further input is given
  // until then.
  if (session.HasPing()) return false;
  const std::vector<std::string> active = session.GetAllActiveSequenceIDs();
  return std::ranges::find(active, sequence) != active.end();
}

void KQPlayerAiResponder::Act() {
  if (IsWaitingIn(SequencePlayerInput)) {
    if (AiAutomation::Instance().MayPlay()) {
      logger.Debug("Auto player is making a move");
      DoMoveAi();
    } else {
      DoMoveOfTutorial();
    }
  }
  if (IsWaitingIn(SequenceContinueGame)) AnswerContinuePrompt();
}

void KQPlayerAiResponder::DoMoveOfTutorial() {
  AiAutomation& automation = AiAutomation::Instance();
  // Selecting a booster takes up the whole step; a touch on the board can follow in a later Act.
  if (auto selectBooster = automation.TakeSelectBoosterAction()) {
    logger.Debug("Select Booster Action set to run on Main Thread next");
    TaskQueue::AddTask(std::move(selectBooster));
    return;
  }
  const auto locations = automation.GetTouchableLocations();
  if (!locations || locations->empty()) return;
  logger.Debug("Do Board swap/tap");
  // Marked only once the move was made, so a tap that still waits for its booster can be tried
  // again.
  if (HandleBoardTutorialLazyLevelAi(*locations)) automation.MarkTouched(*locations);
}

// Exactly two locations make a swap; any other number is a tap on the first. The caller has to
// rule out an empty list.
bool KQPlayerAiResponder::HandleBoardTutorialLazyLevelAi(const AiAutomation::Locations& locations) {
  const ICellRelationships& board =
      SessionCallbacks->GetCommunicator<BoardCommunicator>()->CellRelationships();
  Cell* first = board.GetCellForPosition(locations[0]);
  if (locations.size() != 2) return DoLazyAiTap(first);
  Cell* second = board.GetCellForPosition(locations[1]);
  if (!first || !second) throw std::runtime_error(AiMove::NoMovesExceptionMessage);
  SwapAiMove({first, second}).DoMove(*SessionCallbacks);
  return true;
}

bool KQPlayerAiResponder::DoLazyAiTap(Cell* cell) {
  const MidGameBoosterInputMechanic* boosters = nullptr;
  for (const auto& mechanic : SessionCallbacks->GetAllMechanics()) {
    if (const auto* found = As<MidGameBoosterInputMechanic>(mechanic.get())) boosters = found;
  }
  // Until a booster is selected no tap is sent, and a null cell goes unnoticed. After that,
  // TapAiMove throws on a null cell.
  if (!boosters || !boosters->IsBoosterSelected()) {
    logger.Debug("Booster is NOT Selected");
    return false;
  }
  TapAiMove(cell).DoMove(*SessionCallbacks);
  return true;
}

// With an allowance of 2, the first two offers are accepted and the third gets the default event,
// which declines.
void KQPlayerAiResponder::AnswerContinuePrompt() {
  auto answer = std::make_shared<ContinueGameEvent>();
  if (NumberOfExtraMovesTaken < MaxAmountOfExtraMovesToTake) {
    logger.Debug("Auto player is adding extra moves");
    ++NumberOfExtraMovesTaken;
    answer = std::make_shared<ContinueGameEvent>(true, std::vector<std::string>{"booster_plus-moves"});
  } else {
    logger.Debug("Auto player is did not choose to continue");
  }
  SessionCallbacks->GetCallbacks().Ping(std::make_shared<InputPing>(std::move(answer)));
}
