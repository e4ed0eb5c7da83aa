#pragma once

/// Interface of colour clears and colour changers.
class IComboMultiplierEffect {
 public:
  virtual ~IComboMultiplierEffect() = default;
  /// Returns whether this powerup determines the colour of a combination.
  virtual bool HasColor() const = 0;
};
