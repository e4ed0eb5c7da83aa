#pragma once

#include "engine/graphics/Camera.h"

/// Marks the sides of the screen where a notch may cover the content. Doesn't change the layout.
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

/// Marks the camera of a screen with a notch. Doesn't change the visible area.
class SafeAreaBoxer : public Component {
 public:
  static constexpr const char* ClassName = "SafeAreaBoxer";
  Handle<Camera> Cam;

  void Describe(Fields& fields) override { fields("Cam", Cam); }
};
