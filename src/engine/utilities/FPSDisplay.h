#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"

class Label;

/// Shows the game's version and how fast its frames come; for developers.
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
  /// Smoothed, in seconds.
  float _deltaTime = 0;
};
