#pragma once

#include <memory>

#include "engine/core/Component.h"

class ObjectTemplate;

/// Fills windows that are larger than the picture. Side scenery is created only when it becomes visible; in
/// narrow windows the picture is enlarged.
class SideScenery : public Component {
 public:
  static constexpr const char* ClassName = "SideScenery";
  /// Visible width on a screen with a height of 960.
  float Width = 760;
  /// Height in windows narrower than 9:16. 0: other pictures follow above and below.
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
