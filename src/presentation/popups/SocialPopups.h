#pragma once

#include <optional>

#include "presentation/popups/PopupOpenings.h"

class SimpleActionPopup;
struct SocialLogin;

/// Connecting to the social network. Defined beside the popups in `ui/popups/social`.
class SocialPopups : public PopupOpenings {
 public:
  /// Lets the player log in, links the account, and gives what the first connection brings. The entry point
  /// stands in analytics. The action runs at the end, however it went, unless there is no internet.
  static void DoConnectToFacebookPopupFlow(const std::string& entryPoint, Action callback);
  /// The action logs out.
  static SimpleActionPopup* ShowFacebookLogout(Action action);
  static void DoFacebookDisconnect(Action afterwards);
  /// The second action runs after the player has seen that it was shared.
  static void DoFacebookShare(const std::string& levelNumber, const std::string& levelMode,
                              std::function<void(bool)> onShareCompletion, Action leaveMapAction);
  /// The network's own window.
  static void AskWhoYouAre(std::function<void(std::optional<SocialLogin>)> callback);
};
