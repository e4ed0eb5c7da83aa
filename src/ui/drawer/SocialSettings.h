#pragma once

#include "ui/social/FacebookButtonRig.h"

/// Section of the settings window for the social network and the device's game services: log-in and log-out,
/// achievements and leaderboards.
class SocialSettings : public Component {
 public:
  static constexpr const char* ClassName = "SocialSettings";
  Handle<FacebookButtonRig> FacebookButton;
  /// Optional. Shown while the button offers to reconnect.
  Handle<EngineObject> FacebookReconnectBadge;
  Handle<Button> GooglePlayButton, DisplayGoogleLeaderboardsButton, DisplayGoogleAchievementsButton;
  Handle<Label> GooglePlayButtonText;

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override;
  void OnEnable() override { Refresh(); }
  void OnFrame() override;

 private:
  void Refresh();
  void ConnectOrLogOut();
  void LogIntoOrOutOfGooglePlay();

  bool _isLoggedIntoGooglePlay = false;
};
