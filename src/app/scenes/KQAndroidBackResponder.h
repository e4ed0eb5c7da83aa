#pragma once

/// Decides what the back key does in the game.
class KQAndroidBackResponder {
 public:
  /// True: nothing here, the system may have the key.
  static bool RespondToBackButton();
  static bool ShouldDisableBackFunctionality();
};
