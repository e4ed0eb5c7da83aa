#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "guidance/tutorials/ITutorialLevelInteraction.h"
#include "presentation/popups/Popup.h"

class NodeProfile;

/// Level data for the conditions of tutorials.
struct LevelConditionalTriggerDeterminationData {
  std::shared_ptr<const ::NodeProfile> NodeProfile;
  std::string LevelUniqueID;
  /// Remaining moves; 0 if unknown.
  int NumMovesAtNow = 0;
};

/// A request to explain something: the trigger point, the concept, and objects for the tutorial to use.
struct TutorialTriggerExecutionData {
  using Action = std::function<void()>;

  TutorialTriggerExecutionData(std::string triggerPoint, std::string idea, Popup* popup = nullptr,
                               Component* uiAttachment = nullptr, Action after = nullptr)
      : Concept(std::move(idea)),
        TriggerPoint(std::move(triggerPoint)),
        OptionalSwizzledPopup(popup),
        OptionalUIAttachment(uiAttachment),
        ActionAfterSuccessfulTutorialCompletionOnly(std::move(after)) {}
  virtual ~TutorialTriggerExecutionData() = default;

  std::string Concept;
  std::string TriggerPoint;
  /// The tutorial has already shown the popup.
  bool DidDisplaySwizzledPopup = false;
  /// Popup that the caller was about to show. The tutorial shows it when a step needs it, otherwise at its
  /// end.
  Handle<Popup> OptionalSwizzledPopup;
  /// UI object of the caller. The steps point at this object, or at elements in it.
  Handle<Component> OptionalUIAttachment;
  /// Runs at the end of the tutorial, even if it was aborted. Never runs if no tutorial was started.
  Action ActionAfterSuccessfulTutorialCompletionOnly;
  /// Only set in requests from a running level.
  std::shared_ptr<const LevelConditionalTriggerDeterminationData> LevelConditionalData;
};

/// A request from a running level.
struct LevelTutorialTriggerExecutionData : TutorialTriggerExecutionData {
  LevelTutorialTriggerExecutionData(std::string triggerPoint, std::string idea,
                                    ITutorialLevelInteraction* level,
                                    LevelConditionalTriggerDeterminationData facts)
      : TutorialTriggerExecutionData(std::move(triggerPoint), std::move(idea)), TutorialLevelHudView(level) {
    LevelConditionalData = std::make_shared<LevelConditionalTriggerDeterminationData>(std::move(facts));
  }

  Handle<ITutorialLevelInteraction> TutorialLevelHudView;
  /// Cells that the tutorial is about; see `EnterLevelTutorialData`.
  std::optional<std::vector<std::optional<PositionProfile>>> GeneratedItemPositions;
};
