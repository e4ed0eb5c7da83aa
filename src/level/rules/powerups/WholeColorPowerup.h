#pragma once

#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/IComboMultiplierEffect.h"

/// Base of powerups that affect a whole colour. Also triggered by a swap with a plain piece.
class WholeColorPowerup : public Powerup, public IComboMultiplierEffect {
 public:
  KIND(WholeColorPowerup, Powerup)
  std::shared_ptr<SwapEvent> DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                              CellElement* element) override;

 protected:
  /// For powerups that are too strong to be triggered by other powerups: until the goals are complete, only
  /// swaps and boosters trigger them.
  bool IsTriggeredBy(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm) const;
};
