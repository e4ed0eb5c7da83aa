#pragma once

#include <memory>

#include "engine/core/Component.h"

class ObjectTemplate;

/// Fills windows that show more than a picture: what lies beside it is made only when it is seen, and for a
/// slim one the picture grows.
class SideScenery : public Component {
 public:
  static constexpr const char* ClassName = "SideScenery";
  /// Where it is cut off on a screen 960 high.
  float Width = 760;
  /// Where it ends in windows that are slimmer than 9 to 16. 0: others follow above and below.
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
