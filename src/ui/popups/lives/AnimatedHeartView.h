#pragma once

#include "presentation/skeletons/SimpleSpineView.h"

/// One heart of the row of lives: full, empty, or breaking.
class AnimatedHeartView : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "AnimatedHeartView";
  // The names are the rig's own.
  enum class State { heart_Full, heart_Empty, heart_Break };

  /// Hearts are counted from 1.
  void Populate(int numberOfHearts, int heartNumber);
  /// Breaks the heart that was just lost: the first one beyond those that are left.
  void Animate(int numberOfHearts, int heartNumber);
  static std::string Convert(int animation);
};

template <>
struct EnumNames<AnimatedHeartView::State> {
  static constexpr const char* Names[] = {"heart_Full", "heart_Empty", "heart_Break"};
};
