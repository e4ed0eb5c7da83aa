/*
 * Starts the real server program for each test and talks to it over sockets, from correct requests
 * to random bytes. The server of the fixture speaks plain HTTP, as it would behind a proxy, while
 * StartPublicServer returns one that players reach directly with encryption. Send gives full
 * control over the bytes of a request, and ServiceConnection behaves like a game. Tests with
 * random input check after each request that the process still runs, and finally that it still
 * answers a normal one.
 */
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <openssl/ssl.h>
#include <spdlog/fmt/fmt.h>
#include <sys/socket.h>

#include <atomic>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "ServerProcess.h"
#include "TestFolder.h"
#include "framework/core/MapValue.h"
#include "framework/values/Guid.h"
#include "sdk/online/ServiceConnection.h"
#include "server/ServerKey.h"
#include "service/OnlineDatabase.h"

class HttpServerTest : public testing::Test {
 protected:
  HttpServerTest() { Start("1"); }

  /// Ends the running server first. limits: factor.
  void Start(const std::string& limits) {
    // Replacing the value destroys the earlier process object before the new one is made.
    Server.emplace(GAME_SERVER, std::vector<std::string>{"--folder", _folder, "--limits", limits});
    Server->Start();
  }
  /// The tests with random requests run longer with GAME_RANDOM_SECONDS, and with other requests each time.
  static std::chrono::seconds RandomTime(int usual) {
    // With "60" the random tests run for 60 seconds each. Text that isn't a number gives zero.
    const char* const seconds = getenv("GAME_RANDOM_SECONDS");
    return std::chrono::seconds(seconds ? std::atoi(seconds) : usual);
  }
  // The usual run has a fixed seed and so repeats the same requests; a long run draws a new one.
  static unsigned RandomSeed() { return getenv("GAME_RANDOM_SECONDS") ? std::random_device()() : 1; }
  /// host: address of this machine. Returns -1 if the server doesn't listen there.
  static int Connect(const ServerProcess& server, in_addr_t host = INADDR_LOOPBACK) {
    const int connection = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // After 20 seconds without data, recv fails with EAGAIN, so a silent server fails a test
    // instead of stopping it forever.
    const timeval longest{20, 0};
    setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &longest, sizeof longest);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(server.Port()));
    address.sin_addr.s_addr = htonl(host);
    if (connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) return connection;
    // The descriptor is closed here because the caller only gets -1.
    close(connection);
    return -1;
  }
  /// Returns null if the server refuses the connection. groups: the client's key exchanges.
  static std::shared_ptr<SSL> ConnectEncrypted(const ServerProcess& server, const char* groups = "X25519") {
    // May be freed at the end of this function, as the SSL object holds its own reference to the
    // context.
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_client_method()),
                                                                    &SSL_CTX_free);
    SSL_CTX_set1_groups_list(context.get(), groups);
    std::shared_ptr<SSL> tls(SSL_new(context.get()), &SSL_free);
    // BIO_CLOSE hands the socket to the BIO, so releasing the SSL object also closes the
    // connection.
    BIO* const connection = BIO_new_socket(Connect(server), BIO_CLOSE);
    SSL_set_bio(tls.get(), connection, connection);
    return SSL_connect(tls.get()) == 1 ? tls : nullptr;
  }
  std::string Send(const std::string& text) { return Send(*Server, text); }
  /// Sends a text on a new connection, and returns what the server sends until it closes the connection.
  static std::string Send(const ServerProcess& server, const std::string& text) {
    const int connection = Connect(server);
    // The server may refuse and close before it has read everything. Without MSG_NOSIGNAL, that
    // would end the test program with SIGPIPE.
    send(connection, text.data(), text.size(), MSG_NOSIGNAL);
    // Tells the server that nothing more will come, while its answer can still be received.
    shutdown(connection, SHUT_WR);
    std::string answer(1 << 16, '\0');
    size_t length = 0;
    ssize_t more = 0;
    // Reads until the server closes the connection or 65536 bytes have arrived; a longer answer is
    // cut off.
    while (length < answer.size() &&
           (more = recv(connection, &answer[length], answer.size() - length, 0)) > 0) {
      length += static_cast<size_t>(more);
    }
    // Only a timeout is an error. A connection that the server resets is a valid reaction to a bad
    // request.
    EXPECT_TRUE(more >= 0 || errno != EAGAIN) << "no answer to " << text;
    close(connection);
    answer.resize(length);
    return answer;
  }
  static std::string Post(const std::string& name, const std::string& headers, const std::string& body) {
    // Each line in headers must bring its own line end, because the length follows directly.
    return "POST /" + name + " HTTP/1.1\r\nHost: game\r\nConnection: close\r\n" + headers +
           "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  }
  /// Returns a server for players without a proxy.
  std::unique_ptr<ServerProcess> StartPublicServer() {
    auto server = std::make_unique<ServerProcess>(
        GAME_SERVER, std::vector<std::string>{"--folder", _folder, "--address", "127.0.0.1"}, "--port");
    server->Start();
    return server;
  }
  void Write(const std::string& file, const std::string& text) {
    // An ofstream doesn't create folders, so those in the file's path have to exist first.
    std::filesystem::create_directories(std::filesystem::path(_folder + "/" + file).parent_path());
    std::ofstream(_folder + "/" + file) << text;
  }

  // Empty until the constructor's body calls Start; by then _folder, which is declared later, has
  // its value.
  std::optional<ServerProcess> Server;
  const std::string _folder = MakeTestFolder();
};

// The proxy appends the address of its client to the header; the rest is the client's own claim.
TEST_F(HttpServerTest, ClientsOfAProxyHaveTheirOwnLimits) {
  // Returns how many accounts the server allowed. Each request has a new secret, so none of them
  // is merely a repeated login.
  const auto makeAccounts = [this](const std::string& addresses, int count) {
    int made = 0;
    for (int i = 0; i < count; ++i) {
      const std::string answer =
          Send(Post("DeviceAuthenticationRequest", "X-Forwarded-For: " + addresses + "\r\n",
                    "{\"deviceSecret\":\"" + MakeGuid() + "\"}"));
      made += answer.find("userId") != answer.npos ? 1 : 0;
    }
    return made;
  };
  const int most = makeAccounts("10.1.1.1", 150);
  // The exact limit isn't fixed here, only that it allows some accounts and runs out before 150.
  EXPECT_GT(most, 10);
  EXPECT_LT(most, 150);
  EXPECT_EQ(makeAccounts("10.1.1.2, 10.1.1.1", 1), 0);
  EXPECT_EQ(makeAccounts("10.1.1.1, 10.1.1.2", 1), 1);
  EXPECT_EQ(makeAccounts("2001:db8::1", 150), most);
  // Both addresses share their first 56 bits and differ only after them, so they use one limit.
  EXPECT_EQ(makeAccounts("2001:db8:0:ff::2", 1), 0) << "the same network";
}

TEST_F(HttpServerTest, NeverServesUnencryptedBecauseTheKeyOfACertificateIsMissing) {
  // Names a certificate but no key. The start must fail rather than fall back to plain HTTP.
  ServerProcess half(GAME_SERVER, {"--folder", _folder, "--certificate", _folder + "/server.crt"}, "--port");
  EXPECT_THROW(half.Start(), std::runtime_error);
}

TEST_F(HttpServerTest, UsesARenewedCertificate) {
  const auto copy = [this](const ServerKey& key) {
    // Without this option, copy_file would fail in the second round, when the files already exist.
    constexpr auto overwrite = std::filesystem::copy_options::overwrite_existing;
    std::filesystem::copy_file(key.CertificateFile, _folder + "/own.crt", overwrite);
    std::filesystem::copy_file(key.KeyFile, _folder + "/own.key", overwrite);
  };
  std::filesystem::create_directory(_folder + "/renewed");
  // Two folders give two different keys, so a fingerprint shows which certificate the server uses.
  const ServerKey first(_folder), renewed(_folder + "/renewed");
  copy(first);
  ServerProcess server(GAME_SERVER,
                       {"--folder", _folder, "--address", "127.0.0.1", "--certificate", _folder + "/own.crt",
                        "--key", _folder + "/own.key"},
                       "--port");
  ServerAddress address = ServerAddress::Parse(server.Start());
  // The server keeps running while its files change. Each round makes a new connection that
  // accepts only the key just copied.
  for (const ServerKey& key : {first, renewed}) {
    copy(key);
    address.Key = key.Fingerprint;
    ServiceConnection game(address, "");
    // A refusal is an answer from the server, so the connection was made. A wrong key would give
    // an OnlineFailure instead.
    EXPECT_THROW(game.Ask("Hello", {}, "", std::chrono::seconds(10)), OnlineRefusal) << "no connection";
  }
}

// Other machines must use the proxy, since this port is unencrypted and believes what a header says.
TEST_F(HttpServerTest, OnlyThisMachineReachesPlainHttpAndOnlyTheOwnerTheFiles) {
  EXPECT_EQ(Connect(*Server, INADDR_LOOPBACK + 1), -1);
  using std::filesystem::perms;
  for (const auto& file : std::filesystem::recursive_directory_iterator(_folder)) {
    // Keeps only the bits of the group and of others: 0600 leaves nothing, while 0640 would leave
    // 0040 and fail.
    EXPECT_EQ(file.status().permissions() & (perms::group_all | perms::others_all), perms::none) << file;
  }
}

TEST_F(HttpServerTest, GamesTalkOnlyToTheServerWithTheKeyOfTheirAddress) {
  const auto server = StartPublicServer();
  ServerAddress address = ServerAddress::Parse(server->Start());
  // Neither of the two keys is the server's, so no request may get through.
  for (const std::string& key : {std::string(43, 'A'), std::string()}) {
    address.Key = key;
    EXPECT_THROW(ServiceConnection(address, "").Ask("Hello", {}, "", std::chrono::seconds(10)),
                 OnlineFailure);
  }
}

TEST_F(HttpServerTest, ChecksLimitsBeforeItReadsTheBody) {
  // Announces a body of 5242880 bytes, but is cut off after the header and about a hundred of
  // them. The refusal must come without the rest.
  const std::string header = Post("UpdatePlayerEvent", "", std::string(5 << 20, 'x')).substr(0, 200);
  EXPECT_NE(Send(header).find("the session has ended"), std::string::npos);
}

// Otherwise a single game could fill the memory.
TEST_F(HttpServerTest, LimitsBodiesWithoutALength) {
  ServiceConnection game(ServerAddress::Parse(Server->Start()), "");
  // Needs a real session; otherwise the server would refuse the request before the length of its
  // body mattered.
  const auto account =
      game.Ask("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}}, "", std::chrono::seconds(10));
  const std::string head = "POST /GameSignIn HTTP/1.1\r\nConnection: close\r\nAuthorization: Bearer " +
                           TextIn(account, "session") + "\r\nTransfer-Encoding: chunked\r\n\r\n";
  const auto send = [&](size_t spaces) {
    // Sends "{}" as one chunk and the spaces as another, with its size in hexadecimal: 100 becomes
    // "64". Spaces after the object keep the JSON valid, so only the size decides.
    return Send(head + "2\r\n{}\r\n" + fmt::format("{:x}\r\n", spaces) + std::string(spaces, ' ') +
                "\r\n0\r\n\r\n");
  };
  EXPECT_NE(send(100).find("200 OK"), std::string::npos);
  EXPECT_EQ(send(9 << 20).find("200 OK"), std::string::npos);
  // Here the body has two bytes, but the line with the chunk's size is 9 MiB long. It has to be
  // limited as well.
  EXPECT_EQ(Send(head + "2;" + std::string(9 << 20, 'x') + "\r\n{}\r\n0\r\n\r\n").find("200 OK"),
            std::string::npos);
}

TEST_F(HttpServerTest, LongRequestsOfAnAddressCanNotFillTheMemory) {
  ServiceConnection game(ServerAddress::Parse(Server->Start()), "");
  const auto account =
      game.Ask("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}}, "", std::chrono::seconds(10));
  const std::string head = "POST /UpdatePlayerEvent HTTP/1.1\r\nAuthorization: Bearer " +
                           TextIn(account, "session") + "\r\nContent-Length: 8000000\r\n\r\n";
  std::vector<int> unfinished;
  // Each connection announces 8 MB and sends none of it. They stay open, so the eight requests
  // remain unfinished and together claim 64 MB when the ninth arrives.
  for (int i = 0; i < 8; ++i) {
    unfinished.push_back(Connect(*Server));
    send(unfinished.back(), head.data(), head.size(), 0);
  }
  EXPECT_NE(Send(head).find("too many requests"), std::string::npos);
  for (const int connection : unfinished) close(connection);
}

TEST_F(HttpServerTest, LimitsDownloads) {
  // A thousandth of the usual limits makes a few small downloads enough to reach them.
  Start("0.001");
  Write("downloads/bundle.zip", "public");
  const std::string request = "GET /downloads/bundle.zip HTTP/1.1\r\nHost: game\r\nConnection: close\r\n\r\n";
  // The first download must succeed even with such a small limit; after twenty more, the server
  // answers with status 429.
  EXPECT_NE(Send(request).find("public"), std::string::npos);
  for (int i = 0; i < 20; ++i) Send(request);
  EXPECT_NE(Send(request).find("429"), std::string::npos);
}

TEST_F(HttpServerTest, OnlyPublicFilesCanBeRead) {
  Write("downloads/bundle.zip", "public");
  // Lies beside the downloads folder, where a path that leads out of it would find it.
  Write("secret", "private");
  const auto get = [this](const std::string& target) {
    return Send("GET " + target + " HTTP/1.1\r\nHost: game\r\nConnection: close\r\n\r\n");
  };
  // Shows that a correct path works, so the refusals below aren't caused by the form of the
  // request.
  EXPECT_NE(get("/downloads/bundle.zip").find("public"), std::string::npos);
  const std::string tooLong = "/people/" + std::string(1000, 'x');
  // Tries to leave the folder directly, with escaped characters, after a zero byte and through a
  // file, and also asks for folders, an incomplete escape and a name that is too long. Each must
  // get a 4xx status, so a server error fails the test, too.
  for (const char* target :
       {"/secret", "/downloads/../secret", "/downloads/%2e%2e%2fsecret", "/downloads/%00/../../secret",
        "/downloads/%", "/downloads//../secret", "downloads/../secret", "/downloads/", "/people", "?",
        tooLong.c_str(), "/downloads/bundle.zip/../../secret"}) {
    const std::string answer = get(target);
    EXPECT_EQ(answer.find("private"), answer.npos) << target;
    EXPECT_NE(answer.find("HTTP/1.1 4"), answer.npos) << target << "\n" << answer;
  }
}

TEST_F(HttpServerTest, AnAddressCanNotOpenAllConnections) {
  const auto server = StartPublicServer();
  constexpr int most = 200;
  std::vector<int> connections;
  // Opens 205 connections, five more than the server allows for an address.
  for (int i = 0; i < most + 5; ++i) connections.push_back(Connect(*server));
  char byte = 0;
  // The server closes those that are too many.
  for (int i = most; i < most + 5; ++i) EXPECT_EQ(recv(connections[static_cast<size_t>(i)], &byte, 1, 0), 0);
  // -1 without waiting means that the oldest connection is open and has nothing to read; a closed
  // one would return 0.
  EXPECT_EQ(recv(connections[0], &byte, 1, MSG_DONTWAIT), -1);
  for (const int connection : connections) close(connection);
}

TEST_F(HttpServerTest, SurvivesDamagedRequests) {
  // Raises the limits so far that the server reads the damaged requests instead of refusing them
  // for their number.
  Start("1000000");
  const std::string device = "{\"deviceSecret\":\"" + MakeGuid() + "\"}";
  const std::vector<std::string> requests = {
      Post("DeviceAuthenticationRequest", "Authorization: Bearer a.1.b\r\nX-Forwarded-For: 10.0.0.1\r\n",
           device),
      "GET /downloads/bundle.zip?x HTTP/1.1\r\nHost: game\r\nConnection: close\r\n\r\n",
      "POST /Messages HTTP/1.1\r\nTransfer-Encoding: chunked\r\nConnection: "
      "close\r\n\r\n2\r\n{}\r\n0\r\n\r\n"};
  const unsigned seed = RandomSeed();
  // Adds the seed to a failure message, so that the same requests can be made again.
  SCOPED_TRACE("seed " + std::to_string(seed));
  std::mt19937 chance(seed);
  const auto end = std::chrono::steady_clock::now() + RandomTime(2);
  while (std::chrono::steady_clock::now() < end) {
    std::string text = requests[chance() % requests.size()];
    // Starts at a random number from 0 to 4 and so makes one to five rounds of damage.
    for (size_t i = chance() % 5; i < 5; ++i) {
      const size_t place = chance() % text.size();
      // Each round may change a byte, insert a copy of up to 199 bytes from the text, or cut it
      // off. Cutting keeps at least one byte, so the remainder by text.size() never divides by
      // zero.
      if (chance() % 2 == 0) text[place] = static_cast<char>(chance());
      if (chance() % 4 == 0) text.insert(place, text.substr(chance() % text.size(), chance() % 200));
      if (chance() % 4 == 0) text.resize(place + 1);
    }
    Send(text);
    ASSERT_TRUE(Server->IsRunning()) << text;
  }
  EXPECT_NE(Send(Post("DeviceAuthenticationRequest", "", device)).find("userId"), std::string::npos);
}

// A single thread serves all connections.
TEST_F(HttpServerTest, AnswersOthersWhileAClientKeepsChangingItsKey) {
  const auto server = StartPublicServer();
  ServiceConnection game(ServerAddress::Parse(server->Start()), "");
  std::atomic<bool> isAnswered = false;
  // The handshake is made here, before the thread starts. The thread joins when it is destroyed,
  // and what it refers to is declared earlier and so outlives it.
  std::jthread stranger([&, tls = ConnectEncrypted(*server)] {
    bool isOpen = tls != nullptr;
    // Ends when the game has its answer or when the server closes the connection; both are
    // allowed.
    while (isOpen && !isAnswered) {
      isOpen =
          SSL_key_update(tls.get(), SSL_KEY_UPDATE_NOT_REQUESTED) == 1 && SSL_do_handshake(tls.get()) == 1;
    }
  });
  // Gives the stranger time to keep the server busy before the game asks.
  std::this_thread::sleep_for(std::chrono::seconds(1));
  EXPECT_THROW(game.Ask("Hello", {}, "", std::chrono::seconds(10)), OnlineRefusal);
  // Must be set before the thread is joined at the end of the block, or it could go on as long as
  // the server permits.
  isAnswered = true;
}

TEST_F(HttpServerTest, RefusesSlowKeyExchanges) {
  const auto server = StartPublicServer();
  // The last client names a slow exchange first but also offers P-256, so the server has to choose
  // that one instead of refusing.
  for (const char* groups : {"X25519", "P-256", "ffdhe8192:P-256"}) {
    EXPECT_TRUE(ConnectEncrypted(*server, groups)) << groups;
  }
  // These clients offer nothing else, so no common exchange is left and the handshake fails.
  for (const char* groups : {"P-384", "ffdhe8192"}) EXPECT_FALSE(ConnectEncrypted(*server, groups)) << groups;
}

// Half of the connections send a record with a client's first message, whose content is random.
TEST_F(HttpServerTest, SurvivesRandomBytesInsteadOfTls) {
  const auto server = StartPublicServer();
  const unsigned seed = RandomSeed();
  SCOPED_TRACE("seed " + std::to_string(seed));
  std::mt19937 chance(seed);
  const auto addLength = [](const std::string& start, const std::string& content) {
    const size_t length = content.size();
    // Puts the length in two bytes, the higher one first: 300 becomes 1 and 44. The contents here
    // stay far below the limit of 65535.
    return start + static_cast<char>(length >> 8) + static_cast<char>(length) + content;
  };
  const auto end = std::chrono::steady_clock::now() + RandomTime(1);
  while (std::chrono::steady_clock::now() < end) {
    std::string bytes(chance() % 2000, '\0');
    for (char& byte : bytes) byte = static_cast<char>(chance());
    if (chance() % 2 == 0) {
      // The inner call makes the message, the outer one the record around it. With 10 random bytes
      // the message announces 12 and the record 16. The explicit 2 keeps the zero byte, the
      // highest of the message's three length bytes, which would otherwise end the literal.
      bytes = addLength("\x16\x03\x01", addLength(std::string("\x01\0", 2), "\x03\x03" + bytes));
    }
    Send(*server, bytes);
    ASSERT_TRUE(server->IsRunning());
  }
  // A running process isn't enough: a normal game must still be able to connect and log in.
  ServiceConnection game(ServerAddress::Parse(server->Start()), "");
  const auto answer =
      game.Ask("DeviceAuthenticationRequest", {{"deviceSecret", MakeGuid()}}, "", std::chrono::seconds(10));
  EXPECT_FALSE(TextIn(answer, "session").empty());
}
