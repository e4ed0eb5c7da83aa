#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/widgets/Button.h"
#include "presentation/popups/PopupAnimator.h"

/// Base of every popup. A layer (`PopupController`) makes it from a template, shows it and ends it;
/// subclasses override what their story needs.
///
/// Players tap twice, and tap a popup that is already leaving. Buttons therefore act through the popup: what
/// pays, grants or leads away is an answer (`OnAnswer`), and each showing takes one; the rest is `OnTap`.
class Popup : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "Popup";
  /// Seconds of the opening, and of the dimmer's fade.
  static constexpr float DefaultAnimationDuration = 0.3f;

  /// Without one of its own, the animator beside the popup.
  ::PopupAnimator PopupAnimator;
  /// Optional: the same way out as the back key.
  Handle<Button> CloseButton;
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

  /// On the first frame in sight; the place to say what the buttons do.
  virtual void OnStart() {}
  /// For the popup's own story and its callers. Only the first call counts. A popup that closes while it is
  /// being filled is never shown.
  virtual void Close();
  /// What the back key and the close button do. Where closing alone would leave somebody waiting, override it
  /// with the way out that declines.
  virtual void Back() { Close(); }
  /// False: the player has to answer, or to wait.
  virtual bool AllowsBackKey() const { return true; }
  /// The back key.
  void GoBack();
  /// The popup is kept for its next use: subclasses drop what they were filled with.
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

 protected:
  /// The button answers the popup. A later call for the same button replaces the action; null or absent
  /// buttons are passed over.
  void OnAnswer(const Handle<Button>& button, Action action);
  /// The button can be used again and again while the popup is on display and not yet answered.
  void OnTap(const Handle<Button>& button, Action action);
  /// Runs the action as this showing's answer, unless there was one.
  void Answer(const Action& action);
  /// The answer came to nothing (a purchase failed): the player may give another one.
  void AskAgain() { _isAnswered = false; }
  bool CanAnswer() const { return _isOnDisplay && !_isAnswered; }

  // Subclasses use `OnStart`.
  void OnFirstFrame() final;

 private:
  friend class PopupController;
  void Connect(const Handle<Button>& button, Action action);

  /// Between the layer's showing and hiding.
  bool _isOnDisplay = false;
  bool _isAnswered = false;
  /// Until the layer hands it out anew.
  bool _isClosed = false;
  std::vector<std::pair<Handle<Button>, Subscription>> _buttons;
};

/// One that covers the whole screen. Where developers switched it on, the scene below isn't drawn meanwhile.
class FullScreenPopup : public Popup {
 public:
  static constexpr const char* ClassName = "FullScreenPopup";
  /// For popups that cover the screen without being of this class.
  static void ShowSceneBelow(bool isShown);
  void WillHide() override;
  void DidOpen() override;
};
