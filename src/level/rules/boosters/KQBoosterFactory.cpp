/*
 * Registers the boosters of the game and turns the two creator boosters into powerups on request.
 * Each of these asks the element creator for a fixed element id, so that id has to match a
 * registered element.
 */
#include "level/rules/boosters/KQBoosterFactory.h"

#include "framework/core/SharedKind.h"
#include "level/engine/board/IElementCreator.h"
#include "level/match3/boosters/LineClearBooster.h"
#include "level/match3/boosters/PlusMoveBooster.h"

namespace {

// The creator returns a general cell element, hence the cast to the type that the boosters
// promise.
std::shared_ptr<Powerup> MakePowerup(IElementCreator& creator, const std::string& elementId) {
  return AsShared<Powerup>(creator.Make(elementId));
}

}  // namespace

std::shared_ptr<Powerup> ColorClearCreatorBooster::CreatePowerup(IElementCreator& creator) const {
  return MakePowerup(creator, "element_cell_powerup_color-clear");
}

std::shared_ptr<Powerup> ColorChangerCreatorBooster::CreatePowerup(IElementCreator& creator) const {
  return MakePowerup(creator, "element_cell_powerup_color-changer_pell");
}

KQBoosterFactory::KQBoosterFactory() {
  Add<PlusMoveBooster>();
  Add<ColorClearCreatorBooster>();
  Add<ColorChangerCreatorBooster>();
  Add<TilePopBooster>();
  Add<VerticalLineClearBooster>();
  Add<HorizontalLineClearBooster>();
}

std::vector<std::string> KQBoosterFactory::GetIdsByTime(Booster::Time time) const {
  std::vector<std::string> ids;
  // The ids come out in the order of EligibleComponents; the result is empty if no booster uses
  // the time.
  for (const auto& [id, booster] : EligibleComponents) {
    if (booster->UsesTime(time)) ids.push_back(id);
  }
  return ids;
}
