#pragma once

#include <functional>

#include "framework/profiles/ExtendableProfile.h"
#include "liveops/events/LiveOpsEventTracker.h"

/// Action of a prompt or of one of its buttons. Concrete classes declare `static constexpr const char*
/// CLASS_ID`, pass it to this constructor together with the name for analytics, and are registered in
/// `KQLiveOpsConfig` or `JsonConverterLoader`.
class LiveOpsPromptAction : public ExtendableProfile {
 public:
  /// Receives whether the action succeeded. If it is never called, the prompt stays open.
  using Completion = std::function<void(bool)>;

  std::string Name;
  /// Keeps the prompt open after success.
  bool KeepOpenOnClick = false;

  LiveOpsPromptAction(const char* classId, const char* name) : Name(name) { ClassId = classId; }

  /// Called before the prompt is shown, to prepare the action. Returns false if the prompt can't be shown.
  virtual bool StartPrompt(LiveOpsEventTracker& tracker) { return true; }
  /// Returns true if the player has already received its rewards.
  virtual bool IsSpent(const LiveOpsEventTracker& tracker) const { return false; }
  /// Runs the action and reports it to analytics. The optional completion receives whether to close the
  /// prompt.
  void StartAction(const LiveOpsEventTracker& tracker, Completion completion);
  /// Most prompts check this when the event is read, and reject the whole event if it is false.
  virtual bool IsActionValid() const { return true; }
  void Describe(Fields& fields) override;

 protected:
  virtual void DoAction(LiveOpsEventTracker tracker, Completion done) = 0;
};

/// Only closes the prompt.
class EmptyLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "EmptyLiveOpsPromptAction";
  EmptyLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_None") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override { done(true); }
};
