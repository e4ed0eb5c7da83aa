#pragma once

#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/IComboMultiplierEffect.h"

/// The base of the powerups that work on a whole colour. They launch when swapped with any piece.
class WholeColorPowerup : public Powerup, public IComboMultiplierEffect {
 public:
  KIND(WholeColorPowerup, Powerup)
  std::shared_ptr<SwapEvent> DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                              CellElement* element) override;

 protected:
  /// For those too strong to be set off by other powerups: until the goals are complete, only boosters do.
  bool IsSetOffBy(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm) const;
};
