#pragma once

/// The reminders of the boosters beside the board, for those who want the player's eyes elsewhere.
class IBoosterAttentionEffectsController {
 public:
  virtual ~IBoosterAttentionEffectsController() = default;
  virtual void DeselectAll() = 0;
  // Of no effect before they are enabled.
  virtual void StartAllBoosterAttentionEffectsForLevel() = 0;
  virtual void StopAllBoosterAttentionEffectsForLevel() = 0;
  /// From now on the player is reminded.
  virtual void EnableBoosterAttentionEffects() = 0;
  /// No button waits for the level's answer any more.
  virtual void ClearSends() = 0;
};
