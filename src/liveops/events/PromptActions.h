#pragma once

#include "liveops/events/RewardLiveOps.h"

/// Opens a page in the player's browser, or one of the device's store.
class ExternalLinkLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "ExternalLinkLiveOpsPromptAction";
  std::string Link;

  ExternalLinkLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_URL") {}
  void Describe(Fields& fields) override;

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Lets the player connect to the social network, which ends the event. Of no use to those who are connected.
class FacebookConnectLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "FacebookConnectLiveOpsPromptAction";
  FacebookConnectLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_FacebookConnect") {}
  bool IsActionValid() const override;

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Shows a video that brings nothing.
class InterstitialAdLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "InterstitialAdLiveOpsPromptAction";
  InterstitialAdLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_Interstitial") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Gives the event's rewards after a video.
class V4VCLiveOpsPromptAction : public RewardLiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "V4VCLiveOpsPromptAction";
  V4VCLiveOpsPromptAction();

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};

/// Asks the player how he likes the game.
class RateTheAppLiveOpsPromptAction : public LiveOpsPromptAction {
 public:
  static constexpr const char* CLASS_ID = "RateTheAppLiveOpsPromptAction";
  RateTheAppLiveOpsPromptAction() : LiveOpsPromptAction(CLASS_ID, "Action_Rate") {}

 protected:
  void DoAction(LiveOpsEventTracker tracker, Completion done) override;
};
