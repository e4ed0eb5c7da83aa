#pragma once

/// Lets other views pause the effects that draw attention to boosters.
class IBoosterAttentionEffectsController {
 public:
  virtual ~IBoosterAttentionEffectsController() = default;
  virtual void DeselectAll() = 0;
  // No effect until enabled.
  virtual void StartAllBoosterAttentionEffectsForLevel() = 0;
  virtual void StopAllBoosterAttentionEffectsForLevel() = 0;
  /// Enables the effects.
  virtual void EnableBoosterAttentionEffects() = 0;
  /// Buttons stop waiting for the level's answer.
  virtual void ClearSends() = 0;
};
