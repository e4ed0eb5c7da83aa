#pragma once

#include "engine/graphics/Camera.h"

/// Names the sides of a screen that a device may cover. Nothing is moved for them: the layout stays as it is.
class SafeAreaAdjuster : public Component {
 public:
  static constexpr const char* ClassName = "SafeAreaAdjuster";
  bool Top = false, Bottom = false, Left = false, Right = false;

  void Describe(Fields& fields) override {
    fields("Top", Top);
    fields("Bottom", Bottom);
    fields("Left", Left);
    fields("Right", Right);
  }
};

/// Names the camera of a screen with covered sides. It shows as much as without this component.
class SafeAreaBoxer : public Component {
 public:
  static constexpr const char* ClassName = "SafeAreaBoxer";
  Handle<Camera> Cam;

  void Describe(Fields& fields) override { fields("Cam", Cam); }
};
