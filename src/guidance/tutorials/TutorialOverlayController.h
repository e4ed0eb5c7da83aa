#pragma once

#include "engine/utilities/AdvancePlacement.h"
#include "engine/widgets/Canvas.h"
#include "framework/localization/LocalizedText.h"
#include "guidance/tutorials/AnimatedTutorialPointer.h"
#include "presentation/popups/PopupController.h"

class ChatViewData;
class TutorialDirectivePopup;

/// Interface for showing hands and arrows.
class IEmphasisComponentDisplay {
 public:
  using Action = std::function<void()>;
  using State = AnimatedTutorialPointer::State;
  virtual ~IEmphasisComponentDisplay() = default;

  /// Takes world coordinates. Size 0 keeps the hand's own size. Returns null if there is no hand.
  virtual AnimatedTutorialPointer* ShowPointerWithOptionalClick(Vec3 location, Vec2 size, State state,
                                                                Action onClick) = 0;
  virtual AnimatedTutorialPointer* ShowPointerWithOptionalClick(const AdvancePlacement& placement,
                                                                State state, Action onClick) = 0;
  virtual void CleanUpPointers() = 0;
  /// direction: a `SquareDirection`.
  virtual void ShowArrow(Vec3 location, int direction) = 0;
  virtual void ShowArrow(const AdvancePlacement& placement, int direction) = 0;
  virtual void CleanUpArrows() = 0;
};

/// The tutorials' overlay on top of the game: the dimming with its holes, hands, arrows, a button, and a
/// speaking character on a separate popup layer.
class TutorialOverlayController : public PopupController, public IEmphasisComponentDisplay {
 public:
  using Action = PopupController::Action;
  static constexpr const char* ClassName = "TutorialOverlayController";

  Handle<Canvas> TutorialOverlayCanvas;
  /// Blocks touches of everything behind it while it is active.
  Handle<EngineObject> Blocker;
  Handle<AnimatedDimmer> CutoutPlane;
  std::shared_ptr<ObjectTemplate> ExitButtonTemplate;
  Handle<EngineObject> PointerContainer;
  /// Template of the pointing hands.
  Handle<AnimatedTutorialPointer> ExamplePointer;
  Handle<EngineObject> ArrowContainer, ExampleArrow;
  /// Popup that the tutorial points at: the only one that is drawn behind the tutorial.
  Handle<Popup> PopupBelow;

  void Describe(Fields& fields) override;

  void SetBlocker(bool isUp);
  /// Dims the screen except for the prepared holes.
  void DisplayVignetteWithPlacements();
  void HideVignette();
  /// Prepares holes at places named by the scene.
  void PrepareVignetteCutouts(const std::vector<AdvancePlacement>& places);
  TutorialDirectivePopup* ShowDirectivePopup(const ChatViewData& chat, Action onOpened,
                                             const AdvancePlacement& placement);
  void CloseTutorialDirectivePopup();
  Button* DisplayExitConditionButton(Action onPress, const LocalizedText& text,
                                     const AdvancePlacement& placement);
  void CloseExitConditionButton();
  void EnsureTutorialOverlayRelationToPopups(bool isInFront);
  void Cleanup();

  AnimatedTutorialPointer* ShowPointerWithOptionalClick(Vec3 location, Vec2 size, State state,
                                                        Action onClick) override;
  AnimatedTutorialPointer* ShowPointerWithOptionalClick(const AdvancePlacement& placement, State state,
                                                        Action onClick) override;
  void CleanUpPointers() override;
  void ShowArrow(Vec3 location, int direction) override;
  void ShowArrow(const AdvancePlacement& placement, int direction) override;
  void CleanUpArrows() override;

  void DestroyPopup(Popup& popup) override;
  void PlayPopupOpenAudio() override;
  void PlayPopupCloseAudio() override {}

 protected:
  const char* GetClassName() const override { return ClassName; }
  void LoadAtAwake() override;
  void OnLateFrame() override;

 private:
  AnimatedTutorialPointer* SetUpPointerWithOptionalClick(State state, Action onClick);
  EngineObject* SetupArrow(int direction);

  std::vector<Handle<EngineObject>> _exitButtons;
};
