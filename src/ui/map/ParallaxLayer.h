#pragma once

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"
#include "framework/core/Signal.h"

/// Lies nearer to the eye than the map, or farther when its depth is negative, and so scrolls faster or
/// slower. In the middle of the screen it stands where its template put it.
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
