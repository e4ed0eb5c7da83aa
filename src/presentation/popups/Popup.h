#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/widgets/Button.h"
#include "presentation/popups/PopupAnimator.h"

/// Base of all popups. Created from a template, shown and closed by a layer (`PopupController`); subclasses
/// override the functions that they need.
/// Players tap twice, and tap popups that are already closing. Therefore register buttons with `OnAnswer` for
/// actions that pay, grant or leave, and with `OnTap` for others.
class Popup : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "Popup";
  /// Default duration of the opening and closing animations, and duration of the dimmer's fade, in seconds.
  static constexpr float DefaultAnimationDuration = 0.3f;

  /// Defaults to the animator on the popup's object.
  ::PopupAnimator PopupAnimator;
  /// Optional. Calls `Back`, even if `AllowsBackKey` returns false.
  Handle<Button> CloseButton;
  /// Seconds before the popup opens. Ignored if the dimmer is already visible.
  float DelayBeforeOpen = 0;
  /// Stays visible behind the dimmer while a later popup is shown.
  bool AllowsDisplayBehindOtherPopups = false;
  // The layer is the first subscriber. It closes the popup when `OnCloseCompletion` is sent. Others can
  // subscribe after the creation.
  Signal<> OnCloseCompletion, OnOpenCompletion;
  bool IsOpening = false, IsClosing = false;
  float AnimationDuration = DefaultAnimationDuration;
  /// Key with which the popup was created.
  std::string Identifier;

  void Describe(Fields& fields) override;

  /// Called once, in the first frame in which the popup is active. Register buttons here.
  virtual void OnStart() {}
  /// Can be called by the popup and its users. Further calls are ignored. A popup that closes while it is
  /// being filled is never shown.
  virtual void Close();
  /// Called by the back key and the close button. If a caller is waiting for a decision, override it to
  /// decline.
  virtual void Back() { Close(); }
  /// Return false if the player must answer or wait.
  virtual bool AllowsBackKey() const { return true; }
  /// Handles the back key.
  void GoBack();
  /// Called when the popup is kept for reuse. Subclasses reset their contents.
  virtual void Clean();
  /// Return true if the popup runs the completion itself.
  virtual bool DoCloseAnimation(bool isBeingBacklogged, Action completion);
  virtual void DidHideAnimation(bool wasBacklogged) {}
  virtual void WillHide() {}
  virtual void DidHide() {}
  virtual void DidClose() { DidHide(); }
  virtual void WillDestroy() {}
  /// Return true if the animator shows the opening. Otherwise the popup is scaled up from zero.
  virtual bool ShouldPlayScaleOpenAnimation() const { return true; }
  virtual void DidOpen() { OnOpenCompletion(); }
  // Called before a tutorial points at the popup, and after the tutorial.
  virtual void PrepareForTutorials() {}
  virtual void CleanupFromTutorials() {}

 protected:
  /// Runs the action through `Answer` when the button is clicked. Replaces a previous action of the button.
  /// Ignores missing buttons.
  void OnAnswer(const Handle<Button>& button, Action action);
  /// The button can be used repeatedly while `CanAnswer` returns true.
  void OnTap(const Handle<Button>& button, Action action);
  /// Runs the action if `CanAnswer` returns true. The popup then counts as answered, unless the action
  /// throws.
  void Answer(const Action& action);
  /// Allows another answer, for example after a failed purchase.
  void AskAgain() { _isAnswered = false; }
  bool CanAnswer() const { return _isOnDisplay && !_isAnswered; }

  // Final: subclasses use `OnStart`.
  void OnFirstFrame() final;

 private:
  friend class PopupController;
  void Connect(const Handle<Button>& button, Action action);

  /// True while this is the frontmost popup of its layer. False if it is still visible behind another one.
  bool _isOnDisplay = false;
  bool _isAnswered = false;
  /// Reset when the layer reuses the popup.
  bool _isClosed = false;
  std::vector<std::pair<Handle<Button>, Subscription>> _buttons;
};

/// A popup that covers the whole screen. With the debug option `EnableStorePerformanceFix`, parts of the
/// scene behind it are hidden.
class FullScreenPopup : public Popup {
 public:
  static constexpr const char* ClassName = "FullScreenPopup";
  /// Shows or hides these parts if the debug option is on.
  static void ShowSceneBelow(bool isShown);
  void WillHide() override;
  void DidOpen() override;
};
