/*
 * Decides what sets off powerups that affect a whole color. A swap with a tile yields a power swap
 * event, while a hit counts only under the conditions in IsTriggeredBy.
 */
#include "level/rules/powerups/WholeColorPowerup.h"

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/engine/session/ScoreModule.h"
#include "level/match3/boosters/Booster.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/hits/HitEvent.h"

std::shared_ptr<SwapEvent> WholeColorPowerup::DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                                               CellElement* element) {
  // Anything but a tile, such as another powerup, is left to the base class.
  if (!As<Tile>(element)) return Powerup::DoesControlSwapEffectWithElement(cellOfOtherElement, element);
  auto swap = std::make_shared<PowerSwapEvent>();
  swap->TouchedElement = Share(GetTag<TouchableTag>());
  swap->SecondaryElement = Share(cellOfOtherElement->GetActiveTag<TouchableTag>());
  return swap;
}

bool WholeColorPowerup::IsTriggeredBy(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm) const {
  const auto* hit = As<HitEvent>(&boardEvent);
  // An event that is not a hit always passes. Once the goals are complete, every hit passes too,
  // whatever caused it.
  return !hit || As<Booster>(hit->HitByOther.get()) ||
         comm.GetCommunicator<ScoreCommunicator>()->HaveGoalsBeenCompleted();
}
