#pragma once

/// Decides what the back key does in the game: it closes what lies on top, leads a chat on, and pauses a
/// level.
class KQAndroidBackResponder {
 public:
  /// False when there was nothing to do.
  static bool RespondToBackButton();
  static bool ShouldDisableBackFunctionality();
};
