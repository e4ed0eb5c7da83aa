#pragma once

#include <deque>

#include "engine/graphics/Renderer.h"

/// A ribbon behind a moving object, which becomes narrower and fades with age.
class Trail : public Renderer {
 public:
  static constexpr const char* ClassName = "Trail";
  /// Lifetime of each part, in seconds.
  float Duration = 0.5f;
  float Width = 0.2f, EndWidth = 0;
  Color StartColor;
  Color EndColor{1, 1, 1, 0};
  bool IsLight = false;
  /// Fades towards its edges and both ends.
  bool IsSoft = false;
  /// The trail grows only while this is set.
  bool IsEmitting = true;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;
  /// Moves the newest point to this position. The other points move less, the closer they are to the oldest
  /// one.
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
  /// Newest first.
  std::deque<Point> _points;
};
