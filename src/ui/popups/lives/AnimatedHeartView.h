#pragma once

#include "presentation/skeletons/SimpleSpineView.h"

/// A heart in the row of lives: full, empty, or breaking.
class AnimatedHeartView : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "AnimatedHeartView";
  // Names of the rig's animations.
  enum class State { heart_Full, heart_Empty, heart_Break };

  /// Hearts are numbered from 1.
  void Populate(int numberOfHearts, int heartNumber);
  /// Breaks this heart if it is the first one after the remaining lives.
  void Animate(int numberOfHearts, int heartNumber);
  static std::string Convert(int animation);
};

template <>
struct EnumNames<AnimatedHeartView::State> {
  static constexpr const char* Names[] = {"heart_Full", "heart_Empty", "heart_Break"};
};
