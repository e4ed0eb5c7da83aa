#pragma once

#include <functional>
#include <string>

class Component;
class Popup;

/// What may start a tutorial: a moment of the game and the idea that it would explain.
struct TutorialTrigger {
  std::string TriggerPoint;
  std::string Concept;
  /// Shown by the tutorial in its own time.
  Popup* OptionalSwizzledPopup = nullptr;
  /// What the tutorial points at.
  Component* OptionalUiElement = nullptr;
  /// Runs only if the tutorial starts, and when it has succeeded.
  std::function<void()> AfterSuccess = nullptr;
};

/// Where screens ask for tutorials. The game has none yet, so none is ever due and callers go on by
/// themselves.
class TutorialViewManager {
 public:
  /// Answered by those who have tutorials, once they exist.
  static inline std::function<bool(const std::string& triggerPoint, const std::string& idea)> IsDue;
  static inline std::function<bool(const TutorialTrigger&)> Start;

  static bool WillTriggerTutorial(const std::string& triggerPoint, const std::string& idea) {
    return IsDue && IsDue(triggerPoint, idea);
  }
  /// False: no tutorial ran.
  static bool AttemptToTriggerTutorial(const TutorialTrigger& trigger) { return Start && Start(trigger); }
  static bool IsActive() { return false; }
  static void ForceQuitTutorial() {}
  static void MarkSeeOnlyOnceTutorialAsComplete(const std::string& idea) {}
};
