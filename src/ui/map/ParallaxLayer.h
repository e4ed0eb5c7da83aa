#pragma once

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"
#include "framework/core/Signal.h"

/// A layer in front of the map (or behind it, with a negative depth) that scrolls at a different speed. The
/// further it is from the centre of the screen, the more it is shifted.
class ParallaxLayer : public Component {
 public:
  static constexpr const char* ClassName = "ParallaxLayer";
  float Depth = 0.2f;

  void Describe(Fields& fields) override { fields("Depth", Depth); }

 protected:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override { _scrolling.Reset(); }

 private:
  void Follow();
  Vec2 _place;
  Subscription _scrolling;
};
