/*
 * Exercises an HTTP client against a server on the loopback interface and against files in a
 * temporary folder. Requests usually go through the fixture's Ask, which sends one and then runs
 * the main thread's task queue until the callback has stored a response, so a test reads as if the
 * client were synchronous. The cases cover what a response carries, how a download replaces a
 * file, when a timeout starts to count, and which addresses are refused.
 */
#include "framework/network/HttpClient.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <future>

#include "TestFolder.h"
#include "framework/network/LocalServer.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "framework/threading/TaskQueue.h"

using namespace std::chrono_literals;
using testing::AllOf;
using testing::HasSubstr;

namespace {

class HttpClientTest : public testing::Test {
 protected:
  // Members are initialised before this body runs, so Client already has the path when the folder
  // is created.
  HttpClientTest() { std::filesystem::create_directory(Folder / "online"); }
  // Runs while Client and Frames still exist; they are destroyed afterwards, Client first because
  // it is declared last.
  ~HttpClientTest() override { TaskQueue::Clear(); }
  HttpResponse Ask(HttpRequest request) {
    std::optional<HttpResponse> answer;
    Client.Send(std::move(request), [&](HttpResponse response) {
      EXPECT_TRUE(TaskQueue::IsMainThread());
      answer = std::move(response);
    });
    // The callback may only come through Frames.Update, never from within Send.
    EXPECT_FALSE(answer) << "inside the call";
    // 12000 rounds of 5 ms give a request at least 60 seconds before it counts as unanswered.
    for (int i = 0; i < 12000 && !answer; ++i) {
      std::this_thread::sleep_for(5ms);
      Frames.Update(0);
    }
    return answer ? *answer : HttpResponse{.Error = "no answer"};
  }
  HttpResponse Get(const std::string& url) { return Ask(HttpRequest{.Url = url}); }
  // A missing file gives an empty string, because the stream iterator then starts at its end.
  static std::string Content(const std::filesystem::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
  }

  // Stays above Client, whose initialiser reads it.
  const std::filesystem::path Folder = MakeTestFolder();
  BaseTaskQueueRunner Frames;
  HttpClient Client{Folder / "online"};
};

TEST_F(HttpClientTest, AsksAServer) {
  // Holds the /slow answer back until the client has given up, so the timeout doesn't depend on a
  // guessed sleep.
  std::promise<void> timedOut;
  LocalServer server([&](const std::string& request) -> std::string {
    if (request.starts_with("GET /away")) return "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone";
    if (request.starts_with("GET /moved"))
      return "HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\n\r\n";
    // Promises 100 bytes but sends 4 before the connection closes, which makes a transfer that
    // breaks off.
    if (request.starts_with("GET /cut")) return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf";
    if (request.starts_with("GET /slow")) timedOut.get_future().wait();
    // The spaces around the value and the capitals in the name are deliberate: the test expects
    // "echo" under "x-kind".
    return "HTTP/1.1 200 OK\r\nX-Kind:  echo \r\nContent-Length: " + std::to_string(request.size()) +
           "\r\n\r\n" + request;
  });

  const HttpResponse answer = Ask({.Url = server.Url + "/scores?key=1",
                                   .Method = "POST",
                                   .Headers = {{"Content-Type", "application/json"}},
                                   .Body = "{\"Stars\":3}"});
  EXPECT_TRUE(answer.IsSuccess()) << answer.Error;
  EXPECT_THAT(answer.Body,
              AllOf(HasSubstr("POST /scores?key=1 HTTP"), HasSubstr("Content-Type: application/json"),
                    HasSubstr("\r\n\r\n{\"Stars\":3}")));
  EXPECT_EQ(answer.Headers.At("x-kind"), "echo");

  EXPECT_EQ(Get(server.Url + "/away").Body, "gone");
  EXPECT_EQ(Get(server.Url + "/away").Status, 404);
  EXPECT_EQ(Ask({.Url = server.Url + "/moved", .FollowsRedirects = false}).Status, 302);
  // Nothing calls Frames.Update here, so the blocking variant has to finish without the main
  // thread's queue.
  EXPECT_EQ(Client.SendAndWait({.Url = server.Url + "/away"}).Body, "gone");

  // The test never creates the folder "kept", so the download has to.
  const auto file = Folder / "kept" / "picture";
  EXPECT_TRUE(Ask({.Url = server.Url + "/first", .SaveAs = file}).IsSuccess());
  EXPECT_THAT(Content(file), HasSubstr("GET /first"));
  // One download fails during the transfer and the other by its status 404; neither may touch the
  // file saved before.
  for (const char* path : {"/cut", "/away"}) {
    EXPECT_FALSE(Ask({.Url = server.Url + path, .SaveAs = file}).IsSuccess());
    EXPECT_THAT(Content(file), HasSubstr("GET /first")) << "the good copy stays after " << path;
  }
  EXPECT_FALSE(std::filesystem::exists(file.string() + ".part"));

  // The echoed line "GET /long HTTP/1.1" and its line break already fill 20 bytes, so the headers
  // exceed the limit.
  EXPECT_THAT(Ask({.Url = server.Url + "/long", .MaxBytes = 20}).Error, HasSubstr("longer than 20"));
  EXPECT_NE(Ask({.Url = server.Url + "/slow", .Timeout = 50ms}).Error, "");
  // Has to happen before the server is destroyed, since its destructor joins the thread that waits
  // in the /slow answer.
  timedOut.set_value();
}

// A list of friends requests many pictures at once, but the client uses few connections.
TEST_F(HttpClientTest, TheTimeoutBeginsOnceAConnectionIsFree) {
  // The server takes one request after another, so a timeout that began with Send would run out
  // for /last during the one-second sleep.
  LocalServer server([](const std::string& request) {
    if (request.starts_with("GET /slow")) std::this_thread::sleep_for(1s);
    return "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n";
  });
  for (const char* path : {"/slow", "/next"}) Client.Send({.Url = server.Url + path}, nullptr);
  EXPECT_EQ(Ask({.Url = server.Url + "/last", .Timeout = 500ms}).Error, "");
}

TEST_F(HttpClientTest, RejectsForbiddenAddresses) {
  std::ofstream(Folder / "online" / "a level") << "inside";
  std::ofstream(Folder / "secret") << "outside";
  // The link lies inside the permitted folder but leads out of it, so comparing the text of the
  // path isn't enough to refuse it.
  std::filesystem::create_symlink(Folder / "secret", Folder / "online" / "link");
  const std::string root = "file://" + (Folder / "online").string();

  // The query is dropped and %20 decoded before the file is looked up.
  EXPECT_EQ(Get(root + "/a%20level?version=2").Body, "inside");
  EXPECT_EQ(Get(root + "/none").Status, 404);

  for (const std::string& url :
       {root + "/../secret", root + "/%2e%2e/secret", root + "/link",
        "file://" + (Folder / "secret").string(), std::string("file:///etc/passwd"),
        std::string("http://example.com/"), std::string("http://localhost.example/"),
        std::string("http://127.0.0.1:80@example.com/"), std::string("ftp://127.0.0.1/"), std::string()}) {
    const HttpResponse answer = Get(url);
    EXPECT_EQ(answer.Error, "refused address") << url;
    EXPECT_EQ(answer.Body, "") << url;
  }
  // A line break in a value would start a header line of its own, so the request is refused by the
  // header's name.
  EXPECT_EQ(Ask({.Url = "http://127.0.0.1:1", .Headers = {{"X", "a\r\nEvil: b"}}}).Error, "refused header X");
}

}  // namespace
