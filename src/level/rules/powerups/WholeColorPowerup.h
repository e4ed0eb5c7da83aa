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
  /// Until the goals are complete, returns true only for swaps and boosters.
  bool IsTriggeredBy(const BoardEvent& boardEvent, LevelCommunicationAccessor& comm) const;
};
