/*
 * Maps the logo's two states to animation names and plays them, with a completion for chaining one
 * to the next.
 */
#pragma once

#include "presentation/skeletons/SimpleSpineView.h"

/// The studio's logo, shown before the intro.
class CorvaneSpineView : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "CorvaneSpineView";
  enum class State { Open = 0, Rotate = 1 };

  static std::string Convert(int state) {
    // Any value but Open gives the rotation.
    return static_cast<State>(state) == State::Open ? "CVLogo_Open" : "CVLogo_Rotate";
  }
  void BeginAnimation(Action completionAction);
  void PlayRotate(Action completion) { Play(static_cast<int>(State::Rotate), std::move(completion)); }
};

template <>
struct EnumNames<CorvaneSpineView::State> {
  // Ordered like the enum's values: index 1 is Rotate.
  static constexpr const char* Names[] = {"Open", "Rotate"};
};
