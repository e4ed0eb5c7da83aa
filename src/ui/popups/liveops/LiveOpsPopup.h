#pragma once

#include "engine/widgets/Label.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "presentation/popups/Popup.h"

/// Base of the messages that events show: title, text, and how long the event still runs.
class LiveOpsPopup : public Popup {
 public:
  static constexpr const char* ClassName = "LiveOpsPopup";
  // All are optional.
  Handle<Label> Title, Description;
  Handle<EngineObject> TimerContainer;
  Handle<Label> TimerLabel;

  void Describe(Fields& fields) override;
  /// False when the prompt isn't of this popup's kind, or has nothing to show: then the popup isn't shown.
  virtual bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt);
  /// The player tapped a button of the prompt. Null closes.
  virtual void DoAction(const std::shared_ptr<LiveOpsPromptAction>& action);
  void Back() override;
  bool AllowsBackKey() const override { return _isCloseable; }

 protected:
  void OnFrame() override;
  virtual void SetTimerLabel(const std::string& timer);
  const LiveOpsEventIdentifier& Id() const { return _tracker.Id; }
  /// With the player's record as it is now.
  LiveOpsEventTracker GetTracker() const;

  /// The popup goes with its event.
  bool AllowInvalidationToAutoDimissPopup = true;
  std::string TextBeforeTimer;

 private:
  /// Empty: there is no countdown.
  std::string TimeLeft() const;

  LiveOpsEventTracker _tracker{LiveOpsEventIdentifier("")};
  bool _usesLongFormat = false, _usesHoursFormat = false;
  bool _isCloseable = true;
};
