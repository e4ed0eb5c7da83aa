/*
 * Sends requests to the online service and turns its answers into responses with data or errors. A
 * successful log-in also stores the session, on which User and thereby the log-in state depend. In
 * debug mode both directions are logged, with log-in data left out and long documents cut.
 */
#include "sdk/backend/BackEnd.h"

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"

namespace {

const Logger logger("BackEnd");

using DataMap = AnyValue::Map;

/// Converts errors that are sent as JSON.
DataMap ReadErrors(const std::string& text) {
  if (text.starts_with('{')) {
    const AnyValue read = ParseJson(text);
    if (const auto* errors = read.As<DataMap>()) return *errors;
  }
  // A plain text such as "timeout" becomes {"error": "timeout"}, so callers get a map in either
  // case.
  return {{"error", text}};
}

/// Truncates long documents.
std::string Shown(const DataMap& said) {
  constexpr size_t longest = 1000;
  const std::string text = WriteJson(AnyValue(said));
  return text.size() <= longest ? text : text.substr(0, longest) + "...";
}

}  // namespace

std::string BackEndResponse::ErrorText() const {
  return WriteJson(AnyValue(Errors));
}

std::string BackEndResponse::Text(const std::string& key) const {
  return TextIn(*Data, key);
}

std::string BackEnd::User() const {
  return Store().GetSession().User;
}

void BackEnd::Send(const BackEndRequest& request, std::function<void(const BackEndResponse&)> answer) {
  // Copied now, since the request is only a reference and may be gone when the answer arrives.
  const std::string name = request.Name();
  const bool isLogIn = dynamic_cast<const AuthenticationRequest*>(&request) != nullptr;
  const bool isSecret = isLogIn || request.Data.Contains("password");
  if (IsDebug) logger.Debug("{0} asks {1}", name, isSecret ? "..." : Shown(request.Data));
  Ask(name, request.Data, [this, name, isLogIn, answer = std::move(answer)](OnlineAnswer<DataMap> came) {
    BackEndResponse response;
    if (!came) response.Errors = ReadErrors(came.Error);
    response.Data = std::make_shared<const DataMap>(std::move(came.Value));
    response.MayHaveArrived = came.Outcome == OnlineOutcome::NoAnswer;
    response.Time = came.Time;
    if (IsDebug) {
      logger.Debug("{0} is told {1}", name,
                   response.HasErrors() ? response.ErrorText()
                   : isLogIn            ? "..."
                                        : Shown(*response.Data));
    }
    // Stored before the answer runs, so that code in it already sees the user logged in.
    if (isLogIn && came) Store().SetSession({response.Text("userId"), response.Text("session")});
    SafeInvoke(answer, response);
  });
}
