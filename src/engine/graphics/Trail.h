#pragma once

#include <deque>

#include "engine/graphics/Renderer.h"

/// A ribbon that a moving object draws behind it, narrowing and fading with age.
class Trail : public Renderer {
 public:
  static constexpr const char* ClassName = "Trail";
  /// Seconds until a part of the ribbon is gone.
  float Duration = 0.5f;
  float Width = 0.2f, EndWidth = 0;
  Color StartColor;
  Color EndColor{1, 1, 1, 0};
  bool IsLight = false;
  /// Fades towards its edges and both ends.
  bool IsSoft = false;
  /// New parts come only while it emits.
  bool IsEmitting = true;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  /// Moves its newest end there, and all of the ribbon with it, less towards the oldest one.
  void StretchTo(Vec2 end);
  void Clear() { _points.clear(); }

 protected:
  void OnDisable() override;
  void OnLateFrame() override;

 private:
  struct Point {
    Vec2 Position;
    float Age;
  };
  /// The newest first.
  std::deque<Point> _points;
};
