#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"
#include "framework/values/PlacementOffset.h"

/// Scales and moves its object as one of its options says for the shape of the screen, also when that
/// changes.
class AspectRatioScaledTransformView : public Component {
 public:
  static constexpr const char* ClassName = "AspectRatioScaledTransformView";
  struct Option {
    /// By the names of `DeviceSize`.
    std::string AspectRatio;
    /// `Width` and `Height` are factors here; 0 leaves the scale alone.
    PlacementOffset Offset;
    void Describe(Fields& fields);
  };
  std::vector<Option> Options;

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;

 private:
  /// As the template has them.
  Vec3 _scale, _position;
  /// The one that is applied.
  std::string _ratio;
};
