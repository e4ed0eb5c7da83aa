#pragma once

#include "engine/core/EngineObject.h"

/// A box that can be found by position; see `Input::ColliderAt`. Uses its object's layer.
class BoxCollider : public Component {
 public:
  static constexpr const char* ClassName = "BoxCollider";
  Vec2 Size{1, 1};
  Vec2 Offset;

  void Describe(Fields& fields) override;
  bool Contains(Vec2 world) const;

 protected:
  void OnEnable() override;
  void OnDisable() override;
};
