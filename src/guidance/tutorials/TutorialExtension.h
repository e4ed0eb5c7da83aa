#pragma once

#include "guidance/tutorials/AnimatedTutorialPointer.h"
#include "guidance/tutorials/ITutorialViewManager.h"
#include "guidance/tutorials/TutorialTriggerExecutionData.h"

/// Lets an automated player press what an extension waits for.
class ITutorialButtonController {
 public:
  virtual ~ITutorialButtonController() = default;
  virtual void ForceButtonClick() = 0;
  virtual bool IsButtonClickable() const = 0;
};

/// One thing that a tutorial shows or asks for. What it can't find must never hold the player up: it is done
/// at once then, or ends the tutorial. Made by designers' data, and used again by every run.
class TutorialExtension : public NarrativeExtension, public std::enable_shared_from_this<TutorialExtension> {
 public:
  using Action = std::function<void()>;
  struct StartTutorialExtensionData : StartExtensionData {
    std::shared_ptr<TutorialTriggerExecutionData> Trigger;
  };

  void Start(const StartExtensionData& data) final;
  void Cleanup(bool isAnimated) override { ViewManager = nullptr; }
  /// False: the step stays without its dark plane.
  virtual bool AllowsVignette() const { return true; }
  /// False: the step is left out.
  virtual bool AllowsStepToRun(const TutorialTriggerExecutionData& request) { return true; }

  /// From its start to its clean-up.
  ITutorialViewManager* ViewManager = nullptr;

 protected:
  using NarrativeExtension::NarrativeExtension;
  /// The action when it is done.
  virtual void Start(TutorialTriggerExecutionData& request, Action done) = 0;
};

/// Explains something in a popup.
class PopupTutorialExtension : public TutorialExtension, public ITutorialButtonController {
 public:
  /// Whose texts and pictures the popup shows.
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

/// Waits until the player has tapped the hand.
class PointerInteractiveTutorialExtension : public TutorialExtension, public ITutorialButtonController {
 public:
  AnimatedTutorialPointer::State PointerState = AnimatedTutorialPointer::State::Pointing;

  void Describe(Fields& fields) override;
  void Cleanup(bool isAnimated) override;
  void ForceButtonClick() override;
  bool IsButtonClickable() const override;

 protected:
  using TutorialExtension::TutorialExtension;
  /// In the world. A tap takes the hand away and runs the action. Where no hand can be shown, the tutorial
  /// ends.
  void ShowPointer(Vec3 location, Vec2 size, Action onClick);
  /// Stays over the target wherever that goes.
  void ShowPointer(const RectTransform& target, Action onClick, float sizeFactor = 1);

  Handle<AnimatedTutorialPointer> Pointer;

 private:
  Action _pointerButtonClickAction;
};
