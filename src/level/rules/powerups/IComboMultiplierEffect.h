#pragma once

/// A powerup that works on a whole colour: the colour clear and the colour changers.
class IComboMultiplierEffect {
 public:
  virtual ~IComboMultiplierEffect() = default;
  /// It brings a colour of its own into a combination.
  virtual bool HasColor() const = 0;
};
