#pragma once

#include "presentation/controls/ClickyButton.h"
#include "presentation/skeletons/SimpleSpineView.h"

/// The hand that shows what to touch. It can be tapped itself.
class AnimatedTutorialPointer : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "AnimatedTutorialPointer";
  // A number in data.
  enum class State {
    Pointing,
    SwipingLeft,
    SwipingRight,
    SwipingUp,
    SwipingDown,
    PointingAcrossToRight,
    PointingAcrossToLeft
  };

  /// Covers the hand and what it points at. Off while the hand only shows.
  Handle<ClickyButton> PointerButton;

  void Describe(Fields& fields) override;
  void InitializePointer(State state);
  void ChangeAnimationTo(State state);

 private:
  /// Also turns the hand as the state wants it.
  std::string Convert(int state);
};
