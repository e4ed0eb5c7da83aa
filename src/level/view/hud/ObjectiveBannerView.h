#pragma once

#include "engine/widgets/Label.h"
#include "engine/widgets/UiImage.h"
#include "presentation/controls/BaseAnimatedBehavior.h"

/// Tells at the start of a level what is to be done in it.
class ObjectiveBannerView : public AnimatedBehavior {
 public:
  static constexpr const char* ClassName = "ObjectiveBannerView";

  float TimeToPersistAfterOpenAndBeforeClose = 3;
  Handle<Label> StylizedText;
  Handle<UiImage> ModeArt;

  void Describe(Fields& fields) override;
  void OnAwake() override { DelayCloseTime = TimeToPersistAfterOpenAndBeforeClose; }
  void InitializeAnimator() override;
  /// The mode's id is also the key of its text.
  void Populate(const std::string& modeId);
};
