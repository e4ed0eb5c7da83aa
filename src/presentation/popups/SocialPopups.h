#pragma once

#include <optional>

#include "presentation/popups/PopupOpenings.h"

class SimpleActionPopup;
struct SocialLogin;

/// Popups for connecting to the social network. Implemented in `ui/popups`.
class SocialPopups : public PopupOpenings {
 public:
  /// Logs the player in, links the account, and grants the rewards of the first connection. entryPoint is
  /// reported to analytics. The callback runs after success or failure, but not without an internet
  /// connection.
  static void DoConnectToFacebookPopupFlow(const std::string& entryPoint, Action callback);
  /// The action runs if the player confirms, and must log the player out.
  static SimpleActionPopup* ShowFacebookLogout(Action action);
  static void DoFacebookDisconnect(Action afterwards);
  /// Tells the player that the server has ended the log-in. Reloads the map, which shows another player now.
  static void ShowLoggedOut();
  /// If the win was shared, leaveMapAction runs when the confirmation banner closes.
  static void DoFacebookShare(const std::string& levelNumber, const std::string& levelMode,
                              std::function<void(bool)> onShareCompletion, Action leaveMapAction);
  /// Opens the social network's login window.
  static void RequestSocialLogin(std::function<void(std::optional<SocialLogin>)> callback);
};
