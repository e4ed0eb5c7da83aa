#pragma once

#include <memory>

#include "level/engine/session/LevelSessionRoutine.h"
#include "level/rules/session/KQGeneralLevelSession.h"

class KQRequiredLevelDataProfile;
class KQSessionProfile;

/// A whole play on the calling thread without a screen: does the presentation's part at once and never buys
/// moves. Somebody else makes the moves, such as a computer player among the session's responders.
class UnattendedPlay {
 public:
  struct Result {
    bool HasWon = false;
    int Stars = 0;
    int Score = 0;
    /// When the last goal was reached.
    int MovesLeft = 0;
  };

  UnattendedPlay(std::shared_ptr<const KQSessionProfile> level,
                 std::shared_ptr<const KQRequiredLevelDataProfile> data, int32_t seed);
  /// To the end of the play; throws when nobody moves.
  Result Run();

  std::shared_ptr<KQGeneralLevelSession> Session;

 private:
  std::shared_ptr<LevelSessionRoutine> _routine = std::make_shared<LevelSessionRoutine>();
  std::shared_ptr<const KQSessionProfile> _level;
  std::shared_ptr<const KQRequiredLevelDataProfile> _data;
};
