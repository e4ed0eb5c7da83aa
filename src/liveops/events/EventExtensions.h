#pragma once

#include "framework/localization/LocalizedText.h"
#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"

/// Determines the end of an event. Stored as a number.
enum class TimerType { Endless = 0, Triggered = 1, InstallDate = 2, SpecificDate = 3 };

/// Defines when an event ends, and how the remaining time is shown.
class TimedLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "TimedLiveOpsExtension";
  /// Stores a record of the running event in the player's document.
  bool IsPremiumTimer = true;
  /// After its end, the event isn't available to this player again.
  bool OnlyAllowPremiumTimerToBeSeenOnce = false;
  bool ShouldUseLongDaysFormat = false;
  bool ShouldUseHoursFormat = false;
  TimerType Type = TimerType::Endless;
  int64_t DurationMinutes = 0;
  /// Replaces DurationMinutes unless it is 0.
  int64_t DurationMilliseconds = 0;
  /// For `SpecificDate`, in Unix milliseconds.
  int64_t EndTime = 0;
  LocalizedText OptionalBeforeTimerText;

  TimedLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return true; }
  int64_t GetDurationInMilliseconds() const;
  /// Returns 0 if there is no end.
  int64_t GetInvalidationTime(int64_t personalStartTime) const;
  bool IsActive(int64_t personalStartTime) const;
  void Describe(Fields& fields) override;
};

/// Shows a badge on the map.
class BadgeLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "BadgeLiveOpsExtension";
  /// See `BadgeLocation`.
  std::string Location;
  LiveOpsPromptImage Image;
  bool DisplayTimer = true;
  /// Content id of the prompt that a tap opens.
  std::string BadgeDisplayPromptId;

  BadgeLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return true; }
  void Describe(Fields& fields) override;
};

/// Makes an item unlimited until the event ends.
class UnlimitedTimeframeLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "UnlimitedTimeframeLiveOpsExtension";
  /// Reward id.
  std::string Item;

  UnlimitedTimeframeLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return !Item.empty(); }
  void Describe(Fields& fields) override;
};
