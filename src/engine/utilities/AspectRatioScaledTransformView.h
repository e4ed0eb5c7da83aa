#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"
#include "framework/values/PlacementOffset.h"

/// Scales and moves its object depending on the screen's aspect ratio. Updated when the ratio changes.
class AspectRatioScaledTransformView : public Component {
 public:
  static constexpr const char* ClassName = "AspectRatioScaledTransformView";
  struct Option {
    /// Name of a `DeviceSize` ratio.
    std::string AspectRatio;
    /// `Width` and `Height` are scale factors; 0 keeps the scale.
    PlacementOffset Offset;
    void Describe(Fields& fields);
  };
  std::vector<Option> Options;

  void Describe(Fields& fields) override;

 protected:
  void OnFrame() override;

 private:
  /// Scale and position before the first change.
  Vec3 _scale, _position;
  /// The applied ratio.
  std::string _ratio;
};
