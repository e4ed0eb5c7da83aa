#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/art/Image.h"
#include "framework/core/AnyValue.h"
#include "sdk/online/OnlineClient.h"

class Preferences;

/// What came of a request to the network.
struct SocialResult {
  /// Empty when all went well.
  std::string Error = {};
  /// JSON; empty without an answer.
  std::string RawResult = {};
  bool IsCancelled = false;

  explicit operator bool() const { return Error.empty() && !IsCancelled; }
};

/// Who logs in. The network knows people by their name and picture: on another device, the same two are the
/// same person.
struct SocialLogin {
  std::string Name;
  /// The name of the drawing.
  std::string Face;
  Image Picture;
};

/// The network's session on this device.
struct SocialToken {
  std::string Text, UserId;
};

/// A request from one player to others: kept by the network until they have read and deleted it.
struct SocialAppRequest {
  /// The sender's own: sent again under the same one, because no answer came, it arrives once all the same.
  std::string Id;
  std::string Message, Title;
  /// The ids of the recipients.
  std::vector<std::string> To;
  std::string Data;
};

/// The social network. Its people are those who logged in to it from any game on the same online folder.
/// Answers come later, on the main thread.
class SocialNetwork : public OnlineClient {
 public:
  using Callback = std::function<void(SocialResult)>;
  using LoginCallback = std::function<void(std::optional<SocialLogin>)>;

  /// The device keeps the session; it must outlive the network.
  SocialNetwork(OnlineStore& store, Preferences& device);

  /// Asks the player who they are; nothing is a change of mind. Without it, nobody can log in.
  std::function<void(LoginCallback)> AskWhoYouAre;

  /// How many requests are listed at once.
  static constexpr int MostRequests = 200;

  void Initialize(std::function<void()> callback);
  bool IsInitialized() const { return _isInitialized; }
  bool IsLoggedIn() const { return _token.has_value(); }
  const std::optional<SocialToken>& CurrentAccessToken() const { return _token; }
  /// The player is being asked.
  bool IsAsking() const { return _isAsking; }

  void LogInWithReadPermissions(const std::vector<std::string>& permissions, Callback callback);
  void LogOut();
  /// From now on this is the session of the device, which keeps it; nothing: it has none.
  void Keep(std::optional<SocialToken> token);
  /// Ends the session when the network no longer knows it.
  void RefreshCurrentAccessToken(Callback callback);

  /// Such as "/me?fields=id,name". Needs a session.
  void Get(const std::string& path, Callback callback);
  void Delete(const std::string& path, Callback callback);
  void SendAppRequest(const SocialAppRequest& request, Callback callback);
  /// Puts a link on the player's page.
  void FeedShare(const std::string& link, Callback callback);

  /// Below the online folder; where each person's picture is, by "/id/picture".
  static constexpr const char* PeopleFolder = "people";
  std::string Host() const;

 private:
  void Ask(const std::string& name,
           std::function<AnyValue(OnlineDatabase& data, const std::string& person)> run, Callback callback);
  void LogIn(const SocialLogin& who, const std::vector<std::string>& permissions, Callback callback);
  /// At once when it is made, so that nobody is offered to log in again while the game starts.
  void ReadSession();

  Preferences& _device;
  std::optional<SocialToken> _token;
  bool _isInitialized = false, _isAsking = false;
};
