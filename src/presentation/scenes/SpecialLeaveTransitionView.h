#pragma once

#include "presentation/scenes/BaseTransitionView.h"
#include "presentation/skeletons/SimpleSpineView.h"

/// A curtain of leaves that closes over the old scene and opens to the new one.
class SpecialLeaveTransitionView : public BaseTransitionView {
 public:
  static constexpr const char* ClassName = "SpecialLeaveTransitionView";
  enum class Animations { In, Idle, Out };
  /// Seconds until the screen is covered. Some leaves are still moving then.
  static constexpr double TimeUntilCovered = 0.63;

  Handle<SimpleSpineView> Simple;
  /// For debugging.
  Handle<StatusWheelIndicator> Status;

  void Describe(Fields& fields) override;
  void Play(Action onAllowedToChangeScene, bool displayImmediately) override;
  void Exit(Action onDoneExiting) override;

 protected:
  void OnFirstFrame() override { SetUp(); }

 private:
  void SetUp();
  void CoverScreen();

  bool _isInitialized = false;
};

template <>
struct EnumNames<SpecialLeaveTransitionView::Animations> {
  static constexpr const char* Names[] = {"In", "Idle", "Out"};
};
