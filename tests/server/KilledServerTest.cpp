#include <gtest/gtest.h>

#include "BusyPlayers.h"
#include "KilledProgram.h"
#include "ServerProcess.h"
#include "TestFolder.h"
#include "server/PostgresConnection.h"

/// Kills the server, or PostgreSQL, at random moments while players change their documents.
class KilledServerTest : public testing::Test {
 protected:
  /// GAME_KILL_ROUNDS changes the number of kills.
  void Play(std::vector<std::string> options, int kills, const std::function<void(ServerProcess&)>& kill) {
    options.insert(options.end(), {"--folder", _folder, "--address", "127.0.0.1", "--limits", "10000"});
    ServerProcess server(GAME_SERVER, options, "--port");
    BusyPlayers players(server.Start(), 20);
    kills = KilledProgram::Rounds(kills);
    for (int i = 0; i < kills; ++i) {
      const int64_t before = players.CountChanges();
      while (players.CountChanges() < before + 20) usleep(1000);
      usleep(static_cast<useconds_t>(rand() % 100'000));
      kill(server);
    }
    players.Stop();
    EXPECT_GE(players.CountLostAnswers(), kills);
    EXPECT_EQ(players.CountWrongSums(), 0);
    RecordProperty("changes", std::to_string(players.CountChanges()));
  }

 private:
  const std::string _folder = MakeTestFolder();
};

TEST_F(KilledServerTest, AcceptedChangesCountOnce) {
  const char* const postgres = getenv("GAME_TEST_DATABASE");
  Play(postgres ? std::vector<std::string>{"--database", postgres} : std::vector<std::string>(), 10,
       [](ServerProcess& server) {
         server.Kill();
         server.Start();
       });
}

TEST_F(KilledServerTest, AcceptedChangesOutliveACrashOfPostgres) {
  const char* const postgres = getenv("GAME_TEST_DATABASE");
  if (!postgres) GTEST_SKIP() << "tools/with-postgres runs this test";
  Play({"--database", postgres}, 3, [postgres](ServerProcess&) {
    // If one of its processes is killed, PostgreSQL ends all others and recovers from its log.
    std::unique_ptr<PostgresConnection> own;
    for (int i = 0; i < 1000 && !own; ++i) {
      try {
        own = std::make_unique<PostgresConnection>(postgres);
      } catch (const OnlineFailure&) {
        usleep(10'000);  // It still recovers from the last crash.
      }
    }
    kill(static_cast<pid_t>(own->Run("SELECT pg_backend_pid() AS Id")[0].Number("Id")), SIGKILL);
  });
}
