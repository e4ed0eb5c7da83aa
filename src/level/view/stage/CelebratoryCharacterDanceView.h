#pragma once

#include "presentation/skeletons/SimpleSpineView.h"

/// The main character dances when all customers have been served. Once per level; hidden until then.
class CelebratoryCharacterDanceView : public SimpleSpineView {
 public:
  static constexpr const char* ClassName = "CelebratoryCharacterDanceView";
  enum class State { Enter, Dance };

  /// The action runs when the character has entered.
  void DoCelebrationDance(Action onEnterAnimCompletionAction);
  void StopCelebrationDance();

 protected:
  void OnCreate() override;

 private:
  bool _hasStarted = false;
  bool _hasStopped = false;
};

template <>
struct EnumNames<CelebratoryCharacterDanceView::State> {
  static constexpr const char* Names[] = {"Enter", "Dance"};
};
