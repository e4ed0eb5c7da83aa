/*
 * Declares the two boosters that bring a powerup into play and the factory that registers them
 * with the other boosters. Each booster names itself in its constructor and leaves the choice of
 * the element to CreatePowerup.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "level/match3/powerups/PowerupCreatorBooster.h"

/// Adds a colour clear to the board.
class ColorClearCreatorBooster : public PowerupCreatorBooster {
 public:
  KIND(ColorClearCreatorBooster, PowerupCreatorBooster)
  ColorClearCreatorBooster() { AppendId("color-clear"); }
  // Runs the constructor again, so the new booster gets its id the same way and shares no state
  // with this one.
  std::shared_ptr<Booster> Make() const override { return std::make_shared<ColorClearCreatorBooster>(); }
  std::shared_ptr<Powerup> CreatePowerup(IElementCreator& creator) const override;
};

/// Adds a rainbow changer to the board.
class ColorChangerCreatorBooster : public PowerupCreatorBooster {
 public:
  KIND(ColorChangerCreatorBooster, PowerupCreatorBooster)
  ColorChangerCreatorBooster() { AppendId("color-change"); }
  std::shared_ptr<Booster> Make() const override { return std::make_shared<ColorChangerCreatorBooster>(); }
  std::shared_ptr<Powerup> CreatePowerup(IElementCreator& creator) const override;
};

/// The boosters of this game.
class KQBoosterFactory : public BoosterFactory {
 public:
  KQBoosterFactory();
  std::vector<std::string> GetIdsByTime(Booster::Time time) const;
};
