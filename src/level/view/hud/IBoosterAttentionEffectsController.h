#pragma once

/// Lets other views pause the effects that draw attention to boosters.
class IBoosterAttentionEffectsController {
 public:
  virtual ~IBoosterAttentionEffectsController() = default;
  virtual void DeselectAll() = 0;
  // No effect before `EnableBoosterAttentionEffects`.
  virtual void StartAllBoosterAttentionEffectsForLevel() = 0;
  virtual void StopAllBoosterAttentionEffectsForLevel() = 0;
  /// Enables the effects and starts them.
  virtual void EnableBoosterAttentionEffects() = 0;
  /// Lets all buttons forget their selection requests.
  virtual void ClearSends() = 0;
};
