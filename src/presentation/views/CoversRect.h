#pragma once

#include "engine/core/EngineObject.h"

/// Keeps its rectangle over another one, on whatever canvas that lies, also while that moves or the window
/// gets another shape.
class CoversRect : public Component {
 public:
  static constexpr const char* ClassName = "CoversRect";

  /// Larger by a factor, and by a margin of its own units all around.
  void Follow(const RectTransform& target, float sizeFactor = 1, float margin = 0);

 protected:
  void OnLateFrame() override { Fit(); }

 private:
  void Fit();

  Handle<RectTransform> _target;
  float _sizeFactor = 1, _margin = 0;
};
