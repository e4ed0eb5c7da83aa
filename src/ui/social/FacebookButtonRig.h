#pragma once

#include <functional>
#include <string>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// A button for a function of the social network. Until the player is connected, it offers to connect and
/// shows the reward for the first connection.
class FacebookButtonRig : public Component {
 public:
  using Action = std::function<void()>;
  static constexpr const char* ClassName = "FacebookButtonRig";
  static constexpr const char* CONNECT_KEY = "CONNECT_BUTTON";
  static constexpr const char* RECONNECT_KEY = "RECONNECT_BUTTON";
  static constexpr const char* LOGOUT_KEY = "SOCIAL_BUTTON_LOGOUT";
  static constexpr const char* INVITE_KEY = "INVITE_MORE_BUTTON";
  static constexpr const char* FRIEND_KEY = "FRIEND_ASK_BUTTON";
  /// Device preference: number of successful connections.
  static constexpr const char* PREFS_KEY = "FBConnectionCount";

  Handle<::Button> Button;
  Handle<Label> LocalizedButtonLabel;
  /// Optional: the reward for connecting.
  Handle<EngineObject> CoinObject;
  Handle<Label> CoinLabel;
  /// Label key once the player is connected.
  std::string OwnKey = INVITE_KEY;

  void Describe(Fields& fields) override;
  /// The action only runs if the connection state still matches the label.
  void AddOnClickAction(Action action) { _onClickAction = std::move(action); }
  /// Also called whenever the button is shown.
  void Refresh();

  /// Returns whether the account isn't linked, or this device is online but has no session.
  static bool WillConnectOrReconnectToFacebook();
  /// Label key for the current connection state; ownKey when connected.
  static std::string GetLabelKey(const std::string& ownKey);

 protected:
  void OnCreate() override;
  void OnEnable() override { Refresh(); }
  /// The connection state may change while the button is visible.
  void OnFrame() override {
    if (_key != GetLabelKey(OwnKey)) Refresh();
  }

 private:
  void ButtonWasSelected();

  Action _onClickAction;
  std::string _key;
};
