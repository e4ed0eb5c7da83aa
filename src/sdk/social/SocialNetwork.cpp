/*
 * Logs the player in to the social part of the online service and sends requests with the
 * session's token. A login starts in `LogInWithReadPermissions`, asks the player in `AskPlayer`
 * and sends the answer in `LogIn`, which returns to the start if a server refuses it. Requests go
 * through `AskAs`, which also drops a session that the service has ended. `Keep` changes the
 * session in memory and on the device together.
 */
#include "sdk/social/SocialNetwork.h"

#include "engine/platform/DeviceInformation.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Json.h"
#include "framework/core/MapValue.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/network/Base64.h"
#include "framework/network/HttpClient.h"
#include "framework/threading/ThreadUtil.h"
#include "service/ServiceProtocol.h"
#include "service/requests/SocialRequests.h"

namespace {

constexpr const char* TokenKey = "SocialNetworkToken";
constexpr const char* UserKey = "SocialNetworkUser";
constexpr const char* ServerKey = "SocialNetworkServer";
/// See `ShouldOfferLogIn`.
constexpr const char* OfferKey = "SocialNetworkOffer";
/// Followed by the person's id.
constexpr const char* FaceKey = "SocialNetworkFace ";

// Skips entries that aren't objects; without a list the result is empty. The loop runs over a
// copy, which lives until it ends.
std::vector<SocialPerson> ReadPeople(const AnyValue::Map& answer) {
  std::vector<SocialPerson> people;
  const auto* list = FindIn<AnyValue::List>(answer, "people");
  for (const AnyValue& one : list ? *list : AnyValue::List()) {
    if (const auto* person = one.As<AnyValue::Map>())
      people.push_back({TextIn(*person, "id"), TextIn(*person, "name")});
  }
  return people;
}

}  // namespace

SocialNetwork::SocialNetwork(OnlineStore& store, Preferences& device) : OnlineClient(store), _device(device) {
  ReadSession();
}

void SocialNetwork::ReadSession() {
  SocialToken kept{_device.GetText(TokenKey), _device.GetText(UserKey)};
  // A session stored without a server id is treated as one of the current server and keeps its
  // token. In `WasLoggedInHere`, however, a missing id means no login here.
  const std::string& server = HttpClient::OwnServer.Id();
  // Another server refuses this text, and the game then offers to connect again.
  if (_device.GetText(ServerKey, server) != server) kept.Text = "token of another server";
  // A session needs both parts, since `Keep` stores empty texts after logging out.
  if (!kept.Text.empty() && !kept.UserId.empty()) _token = kept;
  // Remembers the offer before the replaced token is refused. `AskAs` then ends the session, but
  // the offer remains, so `ShouldOfferLogIn` returns true.
  if (_token && !WasLoggedInHere()) _device.SetInt(OfferKey, 1);
}

void SocialNetwork::Initialize(std::function<void()> callback) {
  ReadSession();
  // Calls back later rather than within this call, and sets the flag first so that the callback
  // already sees it.
  ThreadUtil::WaitForCount(1, [this, callback = std::move(callback)] {
    _isInitialized = true;
    SafeInvoke(callback);
  });
}

void SocialNetwork::Keep(std::optional<SocialToken> token) {
  _token = std::move(token);
  _device.SetText(TokenKey, _token ? _token->Text : "");
  _device.SetText(UserKey, _token ? _token->UserId : "");
  // Logging out leaves the server's id and the offer alone: `WasLoggedInHere` is about the last
  // login, not the current session.
  if (_token) {
    _device.SetText(ServerKey, HttpClient::OwnServer.Id());
    _device.Delete(OfferKey);
  }
  _device.Save();
}

bool SocialNetwork::WasLoggedInHere() const {
  return _device.GetText(ServerKey, "none") == HttpClient::OwnServer.Id();
}

bool SocialNetwork::ShouldOfferLogIn() const {
  return _device.Has(OfferKey) && !WasLoggedInHere();
}

std::string SocialNetwork::FaceOf(const std::string& personId) const {
  return _device.GetText(FaceKey + personId);
}

void SocialNetwork::LogInWithReadPermissions(const std::vector<std::string>& permissions, Callback callback) {
  if (!RequestSocialLogin) {
    // Delayed, since callers expect the result after this function has returned.
    ThreadUtil::WaitForCount(1, [callback] { callback({.Error = "nobody can be asked who they are"}); });
    return;
  }
  // Already set while the list of people is loading, before the player sees a question.
  _isAsking = true;
  if (HasPasswords()) return AskPlayer(permissions, std::move(callback));
  // If no people arrive, the list is empty and the player is asked all the same.
  AskAs("SocialPeople", {}, [this, permissions, callback](const OnlineAnswer<AnyValue::Map>& answer) {
    _knownPeople = ReadPeople(answer.Value);
    AskPlayer(permissions, callback);
  });
}

void SocialNetwork::AskPlayer(const std::vector<std::string>& permissions, Callback callback) {
  RequestSocialLogin([this, permissions, callback](const std::optional<SocialLogin>& who) {
    // Reset before `LogIn`, because a refusal starts the question again and sets it once more.
    _isAsking = false;
    if (who) return LogIn(*who, permissions, callback);
    // Cancelling counts as declining: it forgets the refused answer and the offer, so
    // `ShouldOfferLogIn` returns false from now on.
    _refused.reset();
    _device.Delete(OfferKey);
    _device.Save();
    callback({.IsCancelled = true});
  });
}

void SocialNetwork::LogIn(const SocialLogin& who, const std::vector<std::string>& permissions,
                          Callback callback) {
  AnyValue::Map said{{"name", who.Name}, {"permissions", WriteJson(permissions)}};
  if (!who.Picture.Pixels.empty()) said.Set("picture", ToBase64(who.Picture.ToPng()));
  if (HasPasswords()) {
    said.Set("password", who.Password);
    said.Set("isNew", who.IsNew);
    said.Set("circle", who.Circle);
  }
  AskAs("SocialLogIn", std::move(said),
        [this, who, permissions, callback](const OnlineAnswer<AnyValue::Map>& answer) {
          // Asks again with the same callback, so the caller hears nothing of the refusal and gets
          // one result at the end. Without a server there is no second question, and the error
          // goes to the caller.
          if (answer.Outcome == OnlineOutcome::Refused && HasPasswords()) {
            _refused = who;
            _loginProblem = answer.Error;
            return LogInWithReadPermissions(permissions, callback);
          }
          _refused.reset();
          if (!answer) return callback({.Error = answer.Error});
          const std::string id = TextIn(answer.Value, "userId");
          // A known person sends no picture, and keeps the face stored at an earlier login.
          if (!who.Picture.Pixels.empty()) _device.SetText(FaceKey + id, who.Face);
          Keep(SocialToken{TextIn(answer.Value, "token"), id, who.Name});
          callback({});
        });
}

void SocialNetwork::LogOut() {
  if (!_token) return;
  // Has to precede `Keep`, since `AskAs` takes the token from the current session.
  AskAs("SocialLogOut", {}, nullptr);
  Keep(std::nullopt);
}

void SocialNetwork::RefreshCurrentAccessToken(Callback callback) {
  AskAs("SocialRefresh", {}, [this, callback](const OnlineAnswer<AnyValue::Map>& answer) {
    const bool* isKnown = FindIn<bool>(answer.Value, "isKnown");
    // Only a clear "no" from the service ends the session. If the request fails, for example
    // without a connection, the player stays logged in and the callback gets the error.
    const bool hasEnded = answer && isKnown && !*isKnown;
    if (hasEnded) Keep(std::nullopt);
    callback({.Error = hasEnded ? "the session has ended" : answer.Error});
  });
}

void SocialNetwork::AskAs(const std::string& name, AnyValue::Map said,
                          std::function<void(OnlineAnswer<AnyValue::Map>)> answer) {
  // Remembered until the answer arrives, because the player may have logged in again by then. A
  // late refusal of token A must not end the session with token B.
  const std::string token = _token.value_or(SocialToken()).Text;
  said.Set("token", token);
  Ask(name, std::move(said),
      [this, token, answer = std::move(answer)](const OnlineAnswer<AnyValue::Map>& came) {
        // For example after a reset password. The game then offers to connect again.
        const bool hasEnded = came.Error == ServiceProtocol::SessionEndedError;
        if (hasEnded && _token && _token->Text == token) Keep(std::nullopt);
        // Comes after `Keep`, so the receiver already sees the player logged out.
        SafeInvoke(answer, came);
      });
}

void SocialNetwork::AskForJson(const std::string& name, AnyValue::Map said, Callback callback) {
  AskAs(name, std::move(said), [callback](const OnlineAnswer<AnyValue::Map>& answer) {
    SafeInvoke(callback, SocialResult{answer.Error, answer ? WriteJson(AnyValue(answer.Value)) : "", false});
  });
}

std::string SocialNetwork::Host() const {
  return Store().FilesAddress() + "/" + SocialRequests::PeopleFolder;
}

void SocialNetwork::Get(const std::string& path, Callback callback) {
  // Removes the leading slash and the query: "/me?fields=id,name" has its question mark at 3, so
  // two characters from 1 give "me". Without a question mark the length is huge, and `substr`
  // takes the rest.
  const size_t start = path.starts_with('/') ? 1 : 0;
  AskForJson("SocialGet", {{"path", path.substr(start, path.find('?') - start)}, {"host", Host()}},
             std::move(callback));
}

void SocialNetwork::Delete(const std::string& path, Callback callback) {
  AskForJson("SocialDelete", {{"id", path.substr(path.starts_with('/') ? 1 : 0)}}, std::move(callback));
}

void SocialNetwork::SendAppRequest(const SocialAppRequest& request, Callback callback) {
  AskForJson("SocialRequest",
             {{"id", request.Id},
              {"to", AnyValue::List(request.To.begin(), request.To.end())},
              {"message", request.Message},
              {"data", request.Data}},
             std::move(callback));
}

void SocialNetwork::JoinCircle(const std::string& code, Callback callback) {
  AskForJson("SocialJoin", {{"circle", code}}, std::move(callback));
}

void SocialNetwork::GetInvitation(Callback callback) {
  AskAs("SocialGet", {{"path", "me"}}, [this, callback](const OnlineAnswer<AnyValue::Map>& me) {
    // Without a server the error is empty, so this is a success with an empty `RawResult`.
    if (!me || !HasPasswords()) return callback({.Error = me.Error});
    // A copy, so the circle isn't added to the address that the game itself uses.
    ServerAddress address = HttpClient::OwnServer;
    address.Circle = TextIn(me.Value, "circle");
    callback({.RawResult = "./play --online " + address.ToText()});
  });
}

void SocialNetwork::FeedShare(const std::string&, Callback callback) {
  GetInvitation([callback](const SocialResult& invitation) {
    std::string text = LocalizationManager::Instance->Localize("FACEBOOK_SHARE_TEXT");
    if (!invitation.RawResult.empty()) text += "\n" + invitation.RawResult;
    // After an error the clipboard stays as it is. Without a server the text is copied without an
    // invitation.
    if (invitation) DeviceInformation::CopyText(text);
    callback(invitation);
  });
}
