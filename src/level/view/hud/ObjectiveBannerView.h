#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/UiImage.h"
#include "presentation/ui/BaseAnimatedBehavior.h"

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
