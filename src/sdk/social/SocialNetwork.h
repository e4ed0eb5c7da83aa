#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/art/Image.h"
#include "framework/core/AnyValue.h"
#include "sdk/online/OnlineClient.h"

class Preferences;

/// Result of a request to the social network.
struct SocialResult {
  /// Empty on success.
  std::string Error = {};
  /// JSON; may be empty.
  std::string RawResult = {};
  bool IsCancelled = false;

  explicit operator bool() const { return Error.empty() && !IsCancelled; }
};

/// Login data. Without a server, people are identified by their name.
struct SocialLogin {
  std::string Name;
  /// Name of the picture on this device.
  std::string Face = {};
  /// Empty for known people, who keep theirs.
  Image Picture = {};
  // Only for servers: see `SocialNetwork::HasPasswords`.
  std::string Password = {};
  /// Creates a person with this name.
  bool IsNew = false;
  /// Code of the circle of friends to join. May be empty.
  std::string Circle = {};
};

/// A person who has logged in on this device before.
struct SocialPerson {
  std::string Id, Name;
};

/// Session of the social network on this device.
struct SocialToken {
  std::string Text, UserId;
  /// As entered in this run of the game, otherwise empty.
  std::string Name = {};
};

/// A request from one player to others. Stays available to the recipients until they delete it, or until the
/// sender has sent many others.
struct SocialAppRequest {
  /// Chosen by the sender. If the request is sent again after a lost response, it arrives only once.
  std::string Id;
  std::string Message, Title;
  /// Ids of the recipients.
  std::vector<std::string> To;
  std::string Data;
};

/// Stand-in for the social network, which is part of the online service (`SocialRequests`). Its people are
/// everybody who has logged in there. Responses arrive later on the main thread.
class SocialNetwork : public OnlineClient {
 public:
  using Callback = std::function<void(SocialResult)>;
  using LoginCallback = std::function<void(std::optional<SocialLogin>)>;

  /// device: stores the session; must outlive this object.
  SocialNetwork(OnlineStore& store, Preferences& device);

  /// Asks the player who they are. Calls back with nothing if the player cancels. Logging in requires this
  /// function, which is called again if the service refuses the answer.
  std::function<void(LoginCallback)> RequestSocialLogin;
  /// People have passwords, since players on other machines use the same service.
  bool HasPasswords() const { return Store().IsOnServer(); }
  /// The people of this device, by name. Only known during a login, and only without a server.
  const std::vector<SocialPerson>& KnownPeople() const { return _knownPeople; }
  /// The refused answer of the player's current login, or null.
  const SocialLogin* RefusedLogin() const { return _refused ? &*_refused : nullptr; }
  /// The reason, one of the errors of `ServiceProtocol`.
  const std::string& LoginProblem() const { return _loginProblem; }

  void Initialize(std::function<void()> callback);
  bool IsInitialized() const { return _isInitialized; }
  /// Returns whether the last login on this device was to the current server.
  bool WasLoggedInHere() const;
  /// Returns whether the player was logged in on another server, or without one, and hasn't declined to log
  /// in since then.
  bool ShouldOfferLogIn() const;
  /// Returns the name of the picture with which the person was created on this device, or an empty text.
  std::string FaceOf(const std::string& personId) const;
  bool IsLoggedIn() const { return _token.has_value(); }
  const std::optional<SocialToken>& CurrentAccessToken() const { return _token; }
  /// The player is being asked for login data.
  bool IsAsking() const { return _isAsking; }

  void LogInWithReadPermissions(const std::vector<std::string>& permissions, Callback callback);
  void LogOut();
  /// Stores the device's session. Empty: logged out.
  void Keep(std::optional<SocialToken> token);
  /// Ends the session if the network doesn't know it any more.
  void RefreshCurrentAccessToken(Callback callback);

  /// For example "/me?fields=id,name". Requires a session.
  void Get(const std::string& path, Callback callback);
  void Delete(const std::string& path, Callback callback);
  void SendAppRequest(const SocialAppRequest& request, Callback callback);
  /// Joins the circle of friends with this code, and leaves the previous one.
  void JoinCircle(const std::string& code, Callback callback);
  /// Calls back with the line that starts a friend's game in the player's circle, as `RawResult`. It is empty
  /// without a server.
  void GetInvitation(Callback callback);
  /// People have no pages here, and nobody could open the link. Instead, copies a text with the invitation,
  /// which the player can send to friends.
  void FeedShare(const std::string& link, Callback callback);

  /// Base address of the people's pictures: "<host>/<id>/picture".
  std::string Host() const;

 private:
  /// Adds the session to the request.
  void AskAs(const std::string& name, AnyValue::Map said,
             std::function<void(OnlineAnswer<AnyValue::Map>)> answer);
  void AskForJson(const std::string& name, AnyValue::Map said, Callback callback);
  void AskPlayer(const std::vector<std::string>& permissions, Callback callback);
  void LogIn(const SocialLogin& who, const std::vector<std::string>& permissions, Callback callback);
  /// Called in the constructor, so that players aren't asked to log in again during the start.
  void ReadSession();

  Preferences& _device;
  std::optional<SocialToken> _token;
  std::vector<SocialPerson> _knownPeople;
  std::optional<SocialLogin> _refused;
  std::string _loginProblem;
  bool _isInitialized = false, _isAsking = false;
};
