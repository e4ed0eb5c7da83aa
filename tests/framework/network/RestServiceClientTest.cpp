/*
 * Checks how a REST client turns the description of a call into an HTTP request, using a local
 * server that echoes each request as the response body. Meanwhile a log target collects the lines
 * that the client logs, which are searched for confidential values at the end. The static helpers
 * for parameters and responses follow. A second test signs application tokens, sends one through
 * its text form and changes it to see the signature fail.
 */
#include "framework/network/RestServiceClient.h"

#include <gmock/gmock.h>

#include <sstream>

#include "framework/core/LogControl.h"
#include "framework/network/ApplicationToken.h"
#include "framework/network/LocalServer.h"

using testing::HasSubstr;
using testing::Not;

namespace {

// Keeps the text of each line it receives and drops the level and the logger's name.
struct WholeLog : LogTarget {
  std::vector<std::string> Lines;
  void Write(LogLevel, const std::string&, std::string_view text) override { Lines.emplace_back(text); }
};

TEST(RestServiceClient, SendsWhatACallSaysAndLogsNoSecrets) {
  const LocalServer server([](const std::string& request) {
    if (request.starts_with("GET /moved")) {
      return std::string("HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\n\r\n");
    }
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(request.size()) + "\r\n\r\n" + request;
  });
  const auto log = std::make_shared<WholeLog>();
  // The log level is shared by the whole process, so the test remembers it and restores it at the
  // end.
  const LogLevel level = LogControl::MinimumLevel();
  LogControl::SetMinimumLevel(LogLevel::Info);
  LogControl::AddTarget(log);
  // The base address ends in a slash and the paths have none in front, so they join with exactly
  // one.
  const RestServiceClient client(server.Url + "/", 5000, "game/1");
  const auto ask = [&](const RestServiceClient::Call& call) { return client.CallService(call).Body; };

  // Both {id} places are filled, and the slash in "a/b" becomes %2F so that it can't split the
  // path. A PostBody goes out as application/json although the call names text/plain.
  const std::string json = ask({.Path = "players/{id}/friends/{id}",
                                .Method = "POST",
                                .QueryParams = {{"key", "se cret"}},
                                .PostBody = std::string("{\"secret\":1}"),
                                .HeaderParams = {{"Authorization", "secret"}},
                                .PathParams = {{"id", "a/b"}},
                                .ContentType = "text/plain"});
  EXPECT_THAT(json, HasSubstr("POST /players/a%2Fb/friends/a%2Fb?key=se%20cret HTTP"));
  EXPECT_THAT(json, HasSubstr("Content-Type: application/json\r\n"));
  EXPECT_THAT(json, HasSubstr("User-Agent: game/1\r\n"));
  // The & inside a value is encoded as %26, while the one between the two fields stays.
  EXPECT_THAT(ask({.Method = "POST", .FormParams = {{"a", "1&2"}, {"b", "3"}}}),
              HasSubstr("\r\n\r\na=1%262&b=3"));
  // Only the last part of "/x/me.png" is sent as the file name.
  std::istringstream picture("pixels");
  EXPECT_THAT(
      ask({.Method = "POST",
           .FileParams = {RestServiceClient::ParameterToFile("face", picture, "/x/me.png")}}),
      HasSubstr(
          "name=\"face\"; filename=\"me.png\"\r\nContent-Type: application/octet-stream\r\n\r\npixels"));
  // The client hands back the redirect itself instead of following it.
  EXPECT_EQ(client.CallService({.Path = "moved"}).Status, 302);
  for (const std::string& line : log->Lines) EXPECT_THAT(line, Not(HasSubstr("secret")));
  // Without any lines, the search above would succeed without having checked anything.
  EXPECT_FALSE(log->Lines.empty());
  LogControl::RemoveTarget(log);
  LogControl::SetMinimumLevel(level);

  EXPECT_THROW(RestServiceClient("", 1, ""), std::invalid_argument);
  EXPECT_EQ(RestServiceClient::ParameterToString(std::vector<AnyValue>{1, 2, "x"}), "1,2,x");
  // JSON wins over other types in whatever case it is written; without it, the types are joined by
  // commas.
  EXPECT_EQ(RestServiceClient::SelectHeaderAccept({"text/plain", "Application/JSON"}), "application/json");
  EXPECT_EQ(RestServiceClient::SelectHeaderAccept({"text/plain", "text/html"}), "text/plain,text/html");
  HttpResponse answer;
  // 12:30 at an offset of +02:00 is 10:30 in UTC, and the fraction is written with seven digits.
  answer.Body = "2030-01-31T12:30:00.5+02:00";
  EXPECT_EQ(RestServiceClient::ParameterToString(RestServiceClient::Deserialize<DateTime>(answer)),
            "2030-01-31T10:30:00.5000000Z");
  answer.Body = "[1,2]";
  EXPECT_EQ(RestServiceClient::Deserialize<std::vector<int>>(answer), (std::vector{1, 2}));
}

TEST(ApplicationToken, IsOnlyValidAsItWasSigned) {
  const ApplicationToken token("00112233-4455-6677-8899-aabbccddeeff", std::nullopt, "1.2.3",
                               DateTime::FromIso8601("2030-01-01T00:00Z"), "secret", {"a", "b"});
  // A fixed value pins down exactly what is signed. Signing and checking could otherwise change
  // together without a test noticing.
  EXPECT_EQ(token.Signature, "Mn9845rqpnBWYzIfJi+Yx6URnvo2D5g79bKfRR9Dlg0=");
  // The same id in capitals has to give the same signature.
  const ApplicationToken shouted("00112233-4455-6677-8899-AABBCCDDEEFF", std::nullopt, "1.2.3",
                                 token.ExpiresAt, "secret", {"a", "b"});
  EXPECT_EQ(shouted.Signature, token.Signature);
  ApplicationToken read = ApplicationToken::FromString(token.ToString());
  EXPECT_TRUE(read.SignatureIsValid("secret"));
  EXPECT_FALSE(read.SignatureIsValid("other"));
  // Roles are part of what is signed, so an added one makes the signature invalid.
  read.Roles.push_back("admin");
  EXPECT_FALSE(read.SignatureIsValid("secret"));
  // Format version 3 throws rather than giving false, which keeps it apart from a wrong signature.
  read.TokenFormatVersion = 3;
  EXPECT_THROW(read.SignatureIsValid("secret"), std::logic_error);
  EXPECT_THROW(ApplicationToken::FromString("no token"), std::exception);
}

}  // namespace
