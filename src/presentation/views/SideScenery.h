#pragma once

#include <memory>

#include "engine/core/Component.h"

class ObjectTemplate;

/// What lies beside a picture that is as broad as most windows: made only when the window shows more.
class SideScenery : public Component {
 public:
  static constexpr const char* ClassName = "SideScenery";
  /// Where it is cut off on a screen 960 high.
  float Width = 760;
  std::shared_ptr<ObjectTemplate> Sides;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { FollowWindow(); }
  void OnFrame() override { FollowWindow(); }

 private:
  void FollowWindow();
  Handle<EngineObject> _made;
};
