#pragma once

#include "guidance/tutorials/AnimatedTutorialPointer.h"
#include "guidance/tutorials/ITutorialViewManager.h"
#include "guidance/tutorials/TutorialTriggerExecutionData.h"

/// Lets an automated player press the button that an extension waits for.
class ITutorialButtonController {
 public:
  virtual ~ITutorialButtonController() = default;
  virtual void ForceButtonClick() = 0;
  virtual bool IsButtonClickable() const = 0;
};

/// A part of a tutorial that shows something or waits for the player. If an object that it needs is missing,
/// it must finish immediately or end the tutorial, so that the player is never blocked. Created from content
/// and reused by each run.
class TutorialExtension : public NarrativeExtension, public std::enable_shared_from_this<TutorialExtension> {
 public:
  using Action = std::function<void()>;
  struct StartTutorialExtensionData : StartExtensionData {
    std::shared_ptr<TutorialTriggerExecutionData> Trigger;
  };

  void Start(const StartExtensionData& data) final;
  void Cleanup(bool isAnimated) override { ViewManager = nullptr; }
  /// Returns false if the step must not dim the screen.
  virtual bool AllowsVignette() const { return true; }
  /// Returns false to skip the step.
  virtual bool AllowsStepToRun(const TutorialTriggerExecutionData& request) { return true; }

  /// Set from the start until the clean-up.
  ITutorialViewManager* ViewManager = nullptr;

 protected:
  using NarrativeExtension::NarrativeExtension;
  /// Implementations must call done when they have finished.
  virtual void Start(TutorialTriggerExecutionData& request, Action done) = 0;
};

/// Explains something in a popup.
class PopupTutorialExtension : public TutorialExtension, public ITutorialButtonController {
 public:
  /// Selects the texts and pictures of the popup.
  std::string Identifier;

  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  bool RequiresForcedExitDelay() const override { return true; }
  bool AllowsVignette() const override { return false; }
  void ForceButtonClick() override;
  bool IsButtonClickable() const override;

 protected:
  using TutorialExtension::TutorialExtension;
  void Start(TutorialTriggerExecutionData& request, Action done) override;
  virtual ::Popup* StartPopup(Action onClick) = 0;

  Handle<::Popup> Popup;
};

/// Base of extensions that can show a pointing hand and wait until the player taps it.
class PointerInteractiveTutorialExtension : public TutorialExtension, public ITutorialButtonController {
 public:
  AnimatedTutorialPointer::State PointerState = AnimatedTutorialPointer::State::Pointing;

  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  void ForceButtonClick() override;
  bool IsButtonClickable() const override;

 protected:
  using TutorialExtension::TutorialExtension;
  /// Takes world coordinates. A tap removes the hand and runs the action. If the hand can't be shown, the
  /// tutorial ends.
  void ShowPointer(Vec3 location, Vec2 size, Action onClick);
  /// The hand follows the target.
  void ShowPointer(const RectTransform& target, Action onClick, float sizeFactor = 1);

  Handle<AnimatedTutorialPointer> Pointer;

 private:
  Action _pointerButtonClickAction;
};
