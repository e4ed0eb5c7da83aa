#pragma once

#include <functional>

#include "framework/profiles/ExtendableProfile.h"
#include "liveops/events/LiveOpsEventTracker.h"

/// What a button of a prompt does. A concrete class declares `static constexpr const char* CLASS_ID`, hands
/// it to this constructor with the name that analytics sees, and gets a line in `KQLiveOpsConfig`.
class LiveOpsPromptAction : public ExtendableProfile {
 public:
  /// Gets whether it worked. Some actions never call it: then the prompt stays.
  using Completion = std::function<void(bool)>;

  std::string Name;
  /// The prompt stays after the action worked.
  bool KeepOpenOnClick = false;

  LiveOpsPromptAction(const char* classId, const char* name) : Name(name) { ClassId = classId; }

  /// The prompt is about to be shown, and the action fetches what it needs. False: it isn't shown.
  virtual bool StartPrompt(LiveOpsEventTracker& tracker) { return true; }
  /// The player got all that it gives.
  virtual bool IsSpent(const LiveOpsEventTracker& tracker) const { return false; }
  /// The player tapped. The completion, which may be empty, gets whether the prompt is to close.
  void StartAction(const LiveOpsEventTracker& tracker, Completion completion);
  /// False while the event is read: the whole event is refused.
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
