#pragma once

#include <memory>

#include "engine/core/Component.h"

class ObjectTemplate;

/// Fills windows that are larger than the picture. Side scenery is created only when it becomes visible; if
/// `Height` is set, the picture is enlarged in narrow windows.
class SideScenery : public Component {
 public:
  static constexpr const char* ClassName = "SideScenery";
  /// Width of the picture on a screen with a height of 960. Wider windows show the side scenery.
  float Width = 760;
  /// Height of the picture on a screen with a width of 540. Taller windows enlarge it. 0: never enlarged,
  /// because other pictures continue it above and below.
  float Height = 0;
  std::shared_ptr<ObjectTemplate> Sides;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { FollowWindow(); }
  void OnFrame() override { FollowWindow(); }

 private:
  void FollowWindow();
  Handle<EngineObject> _made;
};
