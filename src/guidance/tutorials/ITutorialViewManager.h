#pragma once

#include "guidance/narrative/ChatPageNarrativeExtension.h"

class AdvancePlacement;
class Button;
class IEmphasisComponentDisplay;
class ITutorialLevelInteraction;
class TutorialDirectivePopup;
class TutorialOverlayController;

/// What the steps of a tutorial may ask of the view that plays them.
class ITutorialViewManager : public INarrativeView {
 public:
  using Action = std::function<void()>;

  /// Null in a scene without one.
  virtual TutorialOverlayController* GetOverlayController() const = 0;
  /// Null outside levels.
  virtual ITutorialLevelInteraction* GetLevelInteractions() const = 0;
  /// Empty while nothing is taught.
  virtual std::string GetActiveConcept() const = 0;
  virtual IEmphasisComponentDisplay* GetEmphasisComponentDisplay() const = 0;
  /// Once, when the level tells that package; also one that has yet to start.
  virtual void WaitOnUpdatePackageType(const std::string& className, Action action) = 0;
  /// A character says something. The action runs when he has come.
  virtual TutorialDirectivePopup* ShowDirectivePopup(const ChatViewData& chat, Action onOpened,
                                                     const AdvancePlacement& placement) = 0;
  virtual void CloseTutorialDirectivePopup() = 0;
  virtual void EnsureTutorialOverlayRelationToPopups(bool isInFront) = 0;
  virtual void MarkActiveSeeOnlyOnceTutorialAsComplete() = 0;
  /// Null when there is no such button.
  virtual Button* ShowExitConditionButton(Action onPress, const LocalizedText& text,
                                          const AdvancePlacement& placement) = 0;
  virtual void CloseExitConditionButton() = 0;
};
