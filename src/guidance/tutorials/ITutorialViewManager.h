#pragma once

#include "guidance/narrative/ChatPageNarrativeExtension.h"

class AdvancePlacement;
class Button;
class IEmphasisComponentDisplay;
class ITutorialLevelInteraction;
class TutorialDirectivePopup;
class TutorialOverlayController;

/// Interface of the tutorial view for its steps.
class ITutorialViewManager : public INarrativeView {
 public:
  using Action = std::function<void()>;

  /// May be null.
  virtual TutorialOverlayController* GetOverlayController() const = 0;
  /// Returns null if the running tutorial isn't attached to a level.
  virtual ITutorialLevelInteraction* GetLevelInteractions() const = 0;
  /// Empty if no tutorial is active.
  virtual std::string GetActiveConcept() const = 0;
  virtual IEmphasisComponentDisplay* GetEmphasisComponentDisplay() const = 0;
  /// Runs the action once, when the level sends this package. Also works for a level that hasn't started yet.
  virtual void WaitOnUpdatePackageType(const std::string& className, Action action) = 0;
  /// Shows a character with a speech bubble. onOpened runs when the character has appeared.
  virtual TutorialDirectivePopup* ShowDirectivePopup(const ChatViewData& chat, Action onOpened,
                                                     const AdvancePlacement& placement) = 0;
  virtual void CloseTutorialDirectivePopup() = 0;
  virtual void EnsureTutorialOverlayRelationToPopups(bool isInFront) = 0;
  virtual void MarkActiveSeeOnlyOnceTutorialAsComplete() = 0;
  /// Returns null if the button can't be shown.
  virtual Button* ShowExitConditionButton(Action onPress, const LocalizedText& text,
                                          const AdvancePlacement& placement) = 0;
  virtual void CloseExitConditionButton() = 0;
};
