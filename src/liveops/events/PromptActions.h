#pragma once

#include "liveops/events/RewardLiveOps.h"

/// Opens a web page.
class ExternalLinkLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "ExternalLinkLiveOpsPromptAction";
  std::string Link;

  ExternalLinkLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_URL") {}
  /// Returns the link with its scheme in small letters, or an empty text if links of this kind aren't opened.
  std::string GetAddress() const;
  void Describe(Fields& fields) override;

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Connects the player to the social network, and then ends the event if it has a record. Invalid if the
/// player is already connected.
class FacebookConnectLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "FacebookConnectLiveOpsPromptAction";
  FacebookConnectLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_FacebookConnect") {}
  bool IsActionValid() const override;

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Shows a video without a reward.
class InterstitialAdLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "InterstitialAdLiveOpsPromptAction";
  InterstitialAdLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_Interstitial") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Grants the event's rewards after a video.
class V4VCLiveOpsPromptAction : public RewardLiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "V4VCLiveOpsPromptAction";
  V4VCLiveOpsPromptAction();

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Asks for a rating.
class RateTheAppLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "RateTheAppLiveOpsPromptAction";
  RateTheAppLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_Rate") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};
