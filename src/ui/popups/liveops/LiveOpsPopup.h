#pragma once

#include "engine/widgets/Label.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "presentation/popups/Popup.h"

/// Base of event messages: title, text and remaining time.
class LiveOpsPopup : public Popup {
 public:
  static constexpr const char* ClassName = "LiveOpsPopup";
  // All members are optional.
  /// Its parent is a ribbon, which is moved with the title and hidden if there is none.
  Handle<Label> Title;
  Handle<Label> Description;
  Handle<EngineObject> TimerContainer;
  Handle<Label> TimerLabel;

  void Describe(Fields& fields) override;
  /// Returns false if the prompt has another class or no content. The popup is then not shown.
  virtual bool Populate(const LiveOpsEventTracker& tracker, const std::shared_ptr<LiveOpsPrompt>& prompt);
  /// Runs the action of a tapped button. Null closes the popup.
  virtual void DoAction(const std::shared_ptr<LiveOpsPromptAction>& action);
  void Back() override;
  void Close() override;
  bool AllowsBackKey() const override { return _isCloseable; }

 protected:
  void OnFrame() override;
  virtual void SetTimerLabel(const std::string& timer);
  const LiveOpsEventIdentifier& Id() const { return _tracker.Id; }
  /// Returns the event with the player's current data or, if the event has ended, with its last data.
  LiveOpsEventTracker GetTracker() const;

  /// Closes the popup when the event ends, or when another device has collected the rewards.
  bool AllowInvalidationToAutoDimissPopup = true;
  std::string TextBeforeTimer;

 private:
  /// Returns an empty text if there is no countdown.
  std::string TimeLeft() const;

  LiveOpsEventTracker _tracker{LiveOpsEventIdentifier("")};
  std::shared_ptr<LiveOpsPrompt> _prompt;
  bool _hasActed = false;
  bool _usesLongFormat = false, _usesHoursFormat = false;
  bool _isCloseable = true;
};
