#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

class Label;

/// Debug display of the game's version and frame rate.
class FPSDisplay : public Component {
 public:
  static constexpr const char* ClassName = "FPSDisplay";
  Handle<Label> TextArea;

  void Describe(Fields& fields) override;

 protected:
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  std::string _versionNumber;
  /// Smoothed duration of a frame in seconds.
  float _deltaTime = 0;
};
