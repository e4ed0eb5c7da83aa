#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Component.h"
#include "guidance/tutorials/ITutorialLevelInteraction.h"
#include "presentation/popups/Popup.h"

class NodeProfile;

/// What tutorials that depend on the level want to know of it.
struct LevelConditionalTriggerDeterminationData {
  std::shared_ptr<const ::NodeProfile> NodeProfile;
  std::string LevelUniqueID;
  /// Moves left; 0 where nobody knows.
  int NumMovesAtNow = 0;
};

/// One attempt to explain something: where in the game, what, and with what the tutorial may work.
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
  /// The tutorial has shown the popup itself.
  bool DidDisplaySwizzledPopup = false;
  /// The caller was about to show it. The tutorial does so in its own time, at the latest at its end.
  Handle<Popup> OptionalSwizzledPopup;
  /// What the tutorial points at.
  Handle<Component> OptionalUIAttachment;
  /// At the end of a tutorial that has started.
  Action ActionAfterSuccessfulTutorialCompletionOnly;
  /// Null outside levels.
  std::shared_ptr<const LevelConditionalTriggerDeterminationData> LevelConditionalData;
};

/// An attempt made in a running level.
struct LevelTutorialTriggerExecutionData : TutorialTriggerExecutionData {
  LevelTutorialTriggerExecutionData(std::string triggerPoint, std::string idea,
                                    ITutorialLevelInteraction* level,
                                    LevelConditionalTriggerDeterminationData facts)
      : TutorialTriggerExecutionData(std::move(triggerPoint), std::move(idea)), TutorialLevelHudView(level) {
    LevelConditionalData = std::make_shared<LevelConditionalTriggerDeterminationData>(std::move(facts));
  }

  Handle<ITutorialLevelInteraction> TutorialLevelHudView;
  /// Where the start of the level has put things for the tutorial.
  std::optional<std::vector<std::optional<PositionProfile>>> GeneratedItemPositions;
};
