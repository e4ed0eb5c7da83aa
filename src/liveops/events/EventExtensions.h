#pragma once

#include "framework/localization/LocalizedText.h"
#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"

/// How the end of an event is found. A number in data.
enum class TimerType { Endless = 0, Triggered = 1, InstallDate = 2, SpecificDate = 3 };

/// Makes an event run for a while.
class TimedLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "TimedLiveOpsExtension";
  /// The player has a record of the event while it runs.
  bool IsPremiumTimer = true;
  /// Once over, the event never comes back for this player.
  bool OnlyAllowPremiumTimerToBeSeenOnce = false;
  bool ShouldUseLongDaysFormat = false;
  bool ShouldUseHoursFormat = false;
  TimerType Type = TimerType::Endless;
  int64_t DurationMinutes = 0;
  /// Wins over the minutes unless it is 0.
  int64_t DurationMilliseconds = 0;
  /// For `SpecificDate`.
  int64_t EndTime = 0;
  LocalizedText OptionalBeforeTimerText;

  TimedLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return true; }
  int64_t GetDurationInMilliseconds() const;
  /// 0: it never ends.
  int64_t GetInvalidationTime(int64_t personalStartTime) const;
  bool IsActive(int64_t personalStartTime) const;
  void Describe(Fields& fields) override;
};

/// Shows the event beside the map.
class BadgeLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "BadgeLiveOpsExtension";
  /// See `BadgeLocation`.
  std::string Location;
  LiveOpsPromptImage Image;
  bool DisplayTimer = true;
  /// The content id of the prompt that a tap opens.
  std::string BadgeDisplayPromptId;

  BadgeLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return true; }
  void Describe(Fields& fields) override;
};

/// Lets the player use something without limit while the event runs.
class UnlimitedTimeframeLiveOpsExtension : public LiveOpsExtension {
 public:
  static constexpr const char* CLASS_ID = "UnlimitedTimeframeLiveOpsExtension";
  /// A reward id.
  std::string Item;

  UnlimitedTimeframeLiveOpsExtension() : LiveOpsExtension(CLASS_ID) {}
  bool IsExtensionValid() const override { return !Item.empty(); }
  void Describe(Fields& fields) override;
};
