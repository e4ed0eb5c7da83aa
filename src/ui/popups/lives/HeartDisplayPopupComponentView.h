#pragma once

#include "ui/popups/lives/AnimatedHeartView.h"

/// The row of lives in the popups that speak of them.
class HeartDisplayPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "HeartDisplayPopupComponentView";
  Handle<EngineObject> HeartContainer;
  Handle<AnimatedHeartView> ExampleHeart;
  std::vector<Handle<AnimatedHeartView>> ActiveHearts;

  void Describe(Fields& fields) override;
  void PopulateWithHearts(int activeHearts, int maxHearts);
  /// Now that so many are left: breaks the one that was lost.
  void AnimateWithHearts(int activeHearts);
};
