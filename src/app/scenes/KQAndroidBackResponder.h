#pragma once

/// Defines the effect of the back key, such as closing the topmost popup or pausing a level.
class KQAndroidBackResponder {
 public:
  /// Returns false if the key had no effect.
  static bool RespondToBackButton();
  static bool ShouldDisableBackFunctionality();
};
