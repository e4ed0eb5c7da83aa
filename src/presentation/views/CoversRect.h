#pragma once

#include "engine/core/EngineObject.h"

/// Keeps its rectangle aligned with another one, which may move or be on a different canvas.
class CoversRect : public Component {
 public:
  static constexpr const char* ClassName = "CoversRect";

  /// The rectangle can be enlarged by a factor and a margin on all sides.
  void Follow(const RectTransform& target, float sizeFactor = 1, float margin = 0);

 protected:
  void OnLateFrame() override { Fit(); }

 private:
  void Fit();

  Handle<RectTransform> _target;
  float _sizeFactor = 1, _margin = 0;
};
