#pragma once

#include <memory>

#include "level/engine/session/LevelSessionRoutine.h"
#include "level/rules/session/KQGeneralLevelSession.h"

class KQRequiredLevelDataProfile;
class KQSessionProfile;

/// Runs a whole play on the calling thread without a view: ends the sequences that wait for the view, and
/// never buys moves. The moves must come from a responder, such as a computer player.
class UnattendedPlay {
 public:
  struct Result {
    bool HasWon = false;
    /// The board ran out of legal moves.
    bool HasNoMoveLeft = false;
    int Stars = 0;
    int Score = 0;
    /// Remaining moves when the last goal was reached.
    int MovesLeft = 0;
  };

  UnattendedPlay(std::shared_ptr<const KQSessionProfile> level,
                 std::shared_ptr<const KQRequiredLevelDataProfile> data, int32_t seed);
  /// Runs until the end of the play. Throws if no responder makes a move, or if a turn never ends.
  Result Run();

  std::shared_ptr<KQGeneralLevelSession> Session;

 private:
  std::shared_ptr<LevelSessionRoutine> _routine = std::make_shared<LevelSessionRoutine>();
  std::shared_ptr<const KQSessionProfile> _level;
  std::shared_ptr<const KQRequiredLevelDataProfile> _data;
};
