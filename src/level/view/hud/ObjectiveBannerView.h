#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/controls/BaseAnimatedBehavior.h"

/// Shows the level's objective at its start.
class ObjectiveBannerView : public AnimatedBehavior {
 public:
  static constexpr const char* ClassName = "ObjectiveBannerView";

  float TimeToPersistAfterOpenAndBeforeClose = 3;
  Handle<Label> StylizedText;
  Handle<UiImage> ModeArt;

  void Describe(Fields& fields) override;
  void OnAwake() override { DelayCloseTime = TimeToPersistAfterOpenAndBeforeClose; }
  void InitializeAnimator() override;
  /// modeId is also the key of the text.
  void Populate(const std::string& modeId);
};
