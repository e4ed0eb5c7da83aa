#pragma once

#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/IComboMultiplierEffect.h"

/// Base of colour clears and colour changers. Also triggered by a swap with a plain piece.
class WholeColorPowerup : public Powerup, public IComboMultiplierEffect {
 public:
  KIND(WholeColorPowerup, Powerup)
  std::shared_ptr<SwapEvent> DoesControlSwapEffectWithElement(Cell* cellOfOtherElement,
                                                              CellElement* element) override;

 protected:
  /// For powerups that only swaps and boosters can trigger until the goals are complete.
  bool IsTriggeredBy(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm) const;
};
