#pragma once

#include "engine/utilities/AdvancePlacement.h"
#include "engine/widgets/Canvas.h"
#include "framework/localization/LocalizedText.h"
#include "guidance/tutorials/AnimatedTutorialPointer.h"
#include "presentation/popups/PopupController.h"

class ChatViewData;
class TutorialDirectivePopup;

/// Hands and arrows.
class IEmphasisComponentDisplay {
 public:
  using Action = std::function<void()>;
  using State = AnimatedTutorialPointer::State;
  virtual ~IEmphasisComponentDisplay() = default;

  /// In the world. A size of 0 keeps the hand's own. Null when there is no hand to show.
  virtual AnimatedTutorialPointer* ShowPointerWithOptionalClick(Vec3 location, Vec2 size, State state,
                                                                Action onClick) = 0;
  virtual AnimatedTutorialPointer* ShowPointerWithOptionalClick(const AdvancePlacement& placement,
                                                                State state, Action onClick) = 0;
  virtual void CleanUpPointers() = 0;
  /// The direction is one of `SquareDirection`.
  virtual void ShowArrow(Vec3 location, int direction) = 0;
  virtual void ShowArrow(const AdvancePlacement& placement, int direction) = 0;
  virtual void CleanUpArrows() = 0;
};

/// All that a tutorial draws over the game: the dark plane with its holes, hands, arrows, a button, and a
/// character who speaks, who stands on a small layer of popups of its own.
class TutorialOverlayController : public PopupController, public IEmphasisComponentDisplay {
 public:
  using Action = PopupController::Action;
  static constexpr const char* ClassName = "TutorialOverlayController";

  Handle<Canvas> TutorialOverlayCanvas;
  /// Takes all touches while it is up.
  Handle<EngineObject> Blocker;
  Handle<AnimatedDimmer> CutoutPlane;
  std::shared_ptr<ObjectTemplate> ExitButtonTemplate;
  Handle<EngineObject> PointerContainer;
  /// The one that others are copies of.
  Handle<AnimatedTutorialPointer> ExamplePointer;
  Handle<EngineObject> ArrowContainer, ExampleArrow;
  /// The one that the tutorial points into. Any other popup comes to the front.
  Handle<Popup> PopupBelow;

  void Describe(Fields& fields) override;

  void SetBlocker(bool isUp);
  /// The dark plane with the holes prepared so far.
  void DisplayVignetteWithPlacements();
  void HideVignette();
  /// Holes in the dark plane, at the places that the scene names.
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
