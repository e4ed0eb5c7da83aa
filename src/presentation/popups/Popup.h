#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "framework/core/Signal.h"
#include "presentation/popups/PopupAnimator.h"

/// Base of every popup. A layer (`PopupController`) makes it from a template, shows it and ends it;
/// subclasses override what their story needs.
class Popup : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "Popup";
  /// Seconds of the opening, and of the dimmer's fade.
  static constexpr float DefaultAnimationDuration = 0.3f;

  ::PopupAnimator PopupAnimator;
  /// Waited when no dimmer is up yet.
  float DelayBeforeOpen = 0;
  /// Stays in sight behind the dimmer while a later popup shows.
  bool AllowsDisplayBehindOtherPopups = false;
  // The layer listens first and closes the popup; others may join once the popup is made.
  Signal<> OnCloseCompletion, OnOpenCompletion;
  bool IsOpening = false, IsClosing = false;
  float AnimationDuration = DefaultAnimationDuration;
  /// The key it was made by.
  std::string Identifier;

  void Describe(Fields& fields) override;

  virtual void OnStart() {}
  /// What buttons call.
  virtual void Close() { OnCloseCompletion(); }
  /// Before the popup is used again.
  virtual void Clean();
  /// True: the popup will run the completion at its end.
  virtual bool DoCloseAnimation(bool isBeingBacklogged, Action completion);
  virtual void DidHideAnimation(bool wasBacklogged) {}
  virtual void WillHide() {}
  virtual void DidHide() {}
  virtual void DidClose() { DidHide(); }
  virtual void WillDestroy() {}
  /// The animator shows the opening; false: the popup grows from nothing.
  virtual bool ShouldPlayScaleOpenAnimation() const { return true; }
  virtual void DidOpen() { OnOpenCompletion(); }
  // A tutorial is about to point at the popup, or has finished.
  virtual void PrepareForTutorials() {}
  virtual void CleanupFromTutorials() {}

  void Delay(Action action, float seconds);

 protected:
  void OnFirstFrame() override;
};

/// One that covers the whole screen. Where developers switched it on, the scene below isn't drawn meanwhile.
class FullScreenPopup : public Popup {
 public:
  static constexpr const char* ClassName = "FullScreenPopup";
  void WillHide() override;
  void DidOpen() override;
};
