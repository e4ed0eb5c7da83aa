#pragma once

/// Classifies portrait screens by aspect ratio, from narrow phones to wide tablets.
class DeviceSize {
 public:
  enum AspectRatio { None = -1, Ratio1959 = 0, Ratio189 = 1, Ratio169 = 2, Ratio32 = 3, Ratio43 = 4 };

  /// Returns the screen's width divided by its height.
  static float GetAspectValue();
  /// Returns the class of the current screen. Screens narrower than 9:16 count as `Ratio169`.
  static AspectRatio GetAspectRatio();
  static AspectRatio Classify(float aspect);
  /// Returns the name used in data, for example "Ratio169".
  static const char* NameOf(AspectRatio ratio);
};
