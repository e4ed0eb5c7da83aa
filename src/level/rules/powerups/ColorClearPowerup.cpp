/*
 * Decides which colour to clear and leaves the reports and hits to a new ColorClearEffect.
 */
#include "level/rules/powerups/ColorClearPowerup.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/rules/powerups/ColorClearEffect.h"

bool ColorClearPowerup::CanReactToMechanicEvent(const BoardEvent& boardEvent,
                                                LevelCommunicationAccessor& comm, LevelSequence* seq) {
  return Powerup::CanReactToMechanicEvent(boardEvent, comm, seq) && IsTriggeredBy(boardEvent, comm);
}

void ColorClearPowerup::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                       LevelCommunicationAccessor& comm) {
  std::string color = static_cast<AreaEvent&>(*launchInfo.OriginEvent).GetRelevantMatchIdentifier();
  // A trigger without a colour falls back to the most common one on the board.
  if (color.empty()) {
    color =
        comm.GetCommunicator<MatchThreeBoardCommunicator>()->GetMostCommonMatchIdOnBoard("", false, false);
  }
  // The effect calls shared_from_this on itself, so it has to be created with make_shared, not as
  // a local object.
  std::make_shared<ColorClearEffect>()->DoLaunchEffect(color, launchInfo, *seq, comm);
}
