#pragma once

#include "ui/popups/lives/AnimatedHeartView.h"

/// A row of hearts with the player's lives.
class HeartDisplayPopupComponentView : public Component {
 public:
  static constexpr const char* ClassName = "HeartDisplayPopupComponentView";
  Handle<EngineObject> HeartContainer;
  Handle<AnimatedHeartView> ExampleHeart;
  std::vector<Handle<AnimatedHeartView>> ActiveHearts;

  void Describe(Fields& fields) override;
  void PopulateWithHearts(int activeHearts, int maxHearts);
  /// Breaks the heart of the life that was just lost. activeHearts: remaining lives.
  void AnimateWithHearts(int activeHearts);
};
