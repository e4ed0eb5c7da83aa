#pragma once

#include "engine/graphics/Camera.h"

/// Sides of the screen where a notch may cover the content. Has no effect, and isn't used by the game.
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

/// Camera of a screen with a notch. Has no effect, and isn't used by the game.
class SafeAreaBoxer : public Component {
 public:
  static constexpr const char* ClassName = "SafeAreaBoxer";
  Handle<Camera> Cam;

  void Describe(Fields& fields) override { fields("Cam", Cam); }
};
