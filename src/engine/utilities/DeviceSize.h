#pragma once

/// Sorts screens by their shape, from slim phones to broad tablets, all upright.
class DeviceSize {
 public:
  enum AspectRatio { None = -1, Ratio1959 = 0, Ratio189 = 1, Ratio169 = 2, Ratio32 = 3, Ratio43 = 4 };

  /// Width to height of what the main camera shows.
  static float GetAspectValue();
  /// Of the screen as it is now.
  static AspectRatio GetAspectRatio();
  static AspectRatio Classify(float aspect);
  /// As data names it: "Ratio169".
  static const char* NameOf(AspectRatio ratio);
};
