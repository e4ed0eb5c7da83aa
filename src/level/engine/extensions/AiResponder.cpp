/*
 * Plays for the computer when the session's active sequences include the one for player input.
 * `Act` leads to `DoMoveAi`, which finds a scorer for the skill level. The scorer lists the
 * possible moves, and `Strength` decides how far down the ranking the chosen one may lie.
 */
#include "level/engine/extensions/AiResponder.h"

#include <algorithm>
#include <map>

#include "level/engine/session/LevelSessionRandomManager.h"

void AiResponder::Act() {
  ILevelSessionCallbacks& session = SessionCallbacks->GetCallbacks();
  if (session.HasPing()) return;
  const std::vector<std::string> active = session.GetAllActiveSequenceIDs();
  if (std::ranges::find(active, SequencePlayerInput) != active.end()) DoMoveAi();
}

bool AiResponder::DoMoveAi() {
  const std::shared_ptr<IAiMoveScorer> scorer = GetMoveScorer(AiLevel);
  if (!scorer) return false;
  DoScoringAi(*scorer);
  return true;
}

void AiResponder::DoScoringAi(IAiMoveScorer& scorer) {
  const IAiMoveScorer::Moves moves = scorer.ComputeAllPossibleMoves(*SessionCallbacks);
  if (moves.empty()) throw std::runtime_error(AiMove::NoMovesExceptionMessage);
  ChooseMoveBasedOnStrength(moves)->DoMove(*SessionCallbacks);
}

std::shared_ptr<AiMove> AiResponder::ChooseMoveBasedOnStrength(const IAiMoveScorer::Moves& moves) const {
  if (moves.size() == 1) return moves.front();
  // Descending keys put the best scores first. Shuffling only within equal scores keeps the
  // ranking but removes the influence of the scorer's order.
  std::map<int, IAiMoveScorer::Moves, std::greater<>> byScore;
  for (const auto& move : moves) byScore[move->Score].push_back(move);
  IAiMoveScorer::Moves bestFirst;
  for (auto& [score, equals] : byScore) {
    LevelSessionRandomManager::Shuffle(equals);
    bestFirst.insert(bestFirst.end(), equals.begin(), equals.end());
  }

  if (Strength == 0) return bestFirst.back();
  if (Strength == MaxStrength) return bestFirst.front();
  if (Strength >= LevelSessionRandomManager::RandNumber(0, MaxStrength + 1)) return bestFirst.front();
  // The weaker the player, the deeper the choice can reach. With strength 60 and 11 moves the
  // share is at most 0.4, so the index is at most 4 and the six worst moves are out of reach here.
  const double share =
      LevelSessionRandomManager::RandDouble(0, (MaxStrength - Strength) / double{MaxStrength});
  const int last = static_cast<int>(bestFirst.size()) - 1;
  return bestFirst[std::clamp(static_cast<int>(share * last), 0, last)];
}
