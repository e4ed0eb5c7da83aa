#pragma once

#include <functional>
#include <string>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"

/// A button for something with the social network. Where the player has to connect first, it offers that
/// instead, with what it brings.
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
  /// What it is for once the player is connected.
  std::string OwnKey = INVITE_KEY;

  void Describe(Fields& fields) override;
  /// For every state; it runs only where the button says what will happen.
  void AddOnClickAction(Action action) { _onClickAction = std::move(action); }
  /// Also done whenever it is shown.
  void Refresh();

  /// The account isn't linked, or this device has no session.
  static bool WillConnectOrReconnectToFacebook();
  /// The key for the player's state; the given one when connected.
  static std::string GetLabelKey(const std::string& ownKey);

 protected:
  void OnCreate() override;
  void OnEnable() override { Refresh(); }
  /// The network may answer while the button is in sight.
  void OnFrame() override {
    if (_key != GetLabelKey(OwnKey)) Refresh();
  }

 private:
  void ButtonWasSelected();

  Action _onClickAction;
  std::string _key;
};
