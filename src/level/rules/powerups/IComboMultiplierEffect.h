#pragma once

/// A powerup that affects a whole colour: colour clear and colour changers.
class IComboMultiplierEffect {
 public:
  virtual ~IComboMultiplierEffect() = default;
  /// Returns whether this powerup determines the colour of a combination.
  virtual bool HasColor() const = 0;
};
