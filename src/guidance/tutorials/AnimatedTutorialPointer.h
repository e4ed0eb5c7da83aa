#pragma once

#include "presentation/controls/ClickyButton.h"
#include "presentation/skeletons/SimpleSpineView.h"

/// A hand that points at elements to touch. Can receive the tap itself.
class AnimatedTutorialPointer : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "AnimatedTutorialPointer";
  // Stored as a number in content files.
  enum class State {
    Pointing,
    SwipingLeft,
    SwipingRight,
    SwipingUp,
    SwipingDown,
    PointingAcrossToRight,
    PointingAcrossToLeft
  };

  /// Covers the target. Only active if the hand waits for a tap.
  Handle<ClickyButton> PointerButton;

  void Describe(Fields& fields) override;
  void InitializePointer(State state);
  void ChangeAnimationTo(State state);

 private:
  /// Returns the animation for a state, and turns the hand accordingly.
  std::string Convert(int state);
};
