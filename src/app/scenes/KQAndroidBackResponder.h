#pragma once

/// Defines the effect of the back key: closes the topmost popup, continues a chat, or pauses a level.
class KQAndroidBackResponder {
 public:
  /// Returns false if there was nothing to do.
  static bool RespondToBackButton();
  static bool ShouldDisableBackFunctionality();
};
