#include "KilledProgram.h"
#include "ServerProcess.h"
#include "TestFolder.h"
#include "app/SavedRewards.h"
#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "server/PostgresConnection.h"
#include "service/EmbeddedService.h"
#include "service/SqliteConnection.h"

namespace {

namespace fs = std::filesystem;

/// Three games on a server, over HTTPS. Ann plays on two of them, her friend Ben on the third.
class KilledGamesTest : public testing::Test {
 protected:
  struct PlayingGame {
    std::string Folder, Person;
    std::unique_ptr<DeviceProcess> Process = nullptr;
  };

  KilledGamesTest() {
    JsonConverterLoader::Load(KQLiveOpsVariableParser());
    fs::create_directory(_online);
    _server.Start();
    for (PlayingGame& game : _games) Start(game);
    // Ann's second game and Ben need what the first one has created.
    for (PlayingGame& game : _games) Settle(game);
    Database()->Run("UPDATE SocialPeople SET Circle = 'friends'");
    for (PlayingGame& game : _games) game.Process->Tell("play");
  }

  void Start(PlayingGame& game) {
    setenv("GAME_TEST_KEPT", game.Folder.c_str(), 1);
    setenv("GAME_TEST_ONLINE", _server.Start().c_str(), 1);
    setenv("GAME_TEST_PERSON", game.Person.c_str(), 1);
    game.Process = std::make_unique<DeviceProcess>(std::vector<std::string>{
        "game", "--gtest_filter=BusyGame.DISABLED_Plays", "--gtest_also_run_disabled_tests"});
  }
  void Settle(PlayingGame& game) { EXPECT_EQ(game.Process->Tell("settle"), "settled") << game.Folder; }
  void Kill(PlayingGame& game) {
    game.Process->Kill();
    if (const auto saved = SavedRewards::Load(game.Folder)) _saved[game.Person].Add(*saved);
  }
  /// Sometimes the player leaves the game just before it is killed.
  void Restart(PlayingGame& game) {
    const std::string left = rand() % 3 == 0 ? game.Process->Tell("leave") : "";
    Kill(game);
    if (!left.empty()) {
      const auto saved = SavedRewards::Load(game.Folder);
      EXPECT_EQ(saved ? BusyGame::Summary(*saved) : "nothing saved", left) << game.Folder;
    }
    Start(game);
  }
  void KillServer() {
    if (!_postgres) {
      _server.Kill();
    } else {
      // If one of its processes is killed, PostgreSQL ends all others and recovers from its log.
      kill(static_cast<pid_t>(Database()->Run("SELECT pg_backend_pid() AS Id")[0].Number("Id")), SIGKILL);
    }
  }

  /// Copies the game's data, or puts back an earlier copy. The server then has what the game has won since.
  void CopyOrPutBack(PlayingGame& game) {
    const std::string copy = game.Folder + "-copy";
    const bool isPutBack = fs::exists(copy);
    if (isPutBack) Settle(game);
    Kill(game);
    if (isPutBack) fs::remove_all(game.Folder);
    isPutBack ? fs::rename(copy, game.Folder) : fs::copy(game.Folder, copy, fs::copy_options::recursive);
    Start(game);
    if (!isPutBack) return;
    Settle(game);
    game.Process->Tell("play");
  }
  /// Copies the server's data, or puts back an earlier copy, while the games play. Payments that a game may
  /// not know of are kept, as a real store would do.
  void CopyOrPutBackServer() {
    const std::string copy = _online + "-copy";
    _server.Kill();
    ReadPaid();
    if (fs::exists(copy)) {
      const auto open = Database()->Run("SELECT * FROM ShopPayments WHERE IsConsumed = 0");
      fs::remove_all(_online);
      fs::rename(copy, _online);
      for (const OnlineRow& row : open) {
        Database()->Run("INSERT INTO ShopPayments VALUES (?, ?, ?, ?, ?, ?, 0) ON CONFLICT DO NOTHING",
                        row.Text("Account"), row.Text("OrderId"), row.Text("ProductId"), row.Text("Receipt"),
                        row.Number("Time"), row.Number("CompletedAt"));
      }
    } else {
      fs::copy(_online, copy, fs::copy_options::recursive);
    }
    _server.Start();
  }
  void ReadPaid() {
    for (const OnlineRow& row : Database()->Run(
             "SELECT p.OrderId, p.ProductId, s.Name FROM ShopPayments p JOIN Accounts a ON a.Id = p.Account"
             " JOIN SocialPeople s ON s.Id = a.SocialId")) {
      _saved[row.Text("Name")].AddPaid(row.Text("OrderId"), row.Text("ProductId"));
    }
  }
  std::string FindFaults() {
    std::string faults;
    for (PlayingGame& game : _games) {
      const auto player = SavedRewards::Load(game.Folder);
      _saved[game.Person].Add(*player);
      for (const std::string& fault : _saved[game.Person].FindFaults(*player)) {
        faults += fmt::format("{}: {}\n", game.Folder, fault);
      }
    }
    for (const OnlineRow& row :
         Database()->Run("SELECT r.Id, s.Name FROM SocialRequests r JOIN SocialPeople s ON s.Id = r.Recipient"
                         " WHERE r.IsDeleted = 1 AND r.Kind IN ('gift', 'answering gift')")) {
      if (!_saved[row.Text("Name")].HasTakenGift(row.Text("Id")))
        faults += "lost gift " + row.Text("Id") + "\n";
    }
    return faults;
  }
  /// Rewards that were under way may arrive late.
  void ExpectNoFaults() {
    std::string faults;
    for (int tries = 0; tries < 5; ++tries) {
      for (PlayingGame& game : _games) Settle(game);
      ReadPaid();
      faults = FindFaults();
      if (faults.empty()) return;
    }
    ADD_FAILURE() << faults << "in " << _folder;
  }

  std::unique_ptr<ServiceDatabase> Database() const {
    if (!_postgres) return std::make_unique<SqliteConnection>(_online + "/" + EmbeddedService::FileName);
    // PostgreSQL refuses connections while it recovers.
    for (int tries = 100;; --tries) {
      try {
        auto connection = std::make_unique<PostgresConnection>(_postgres);
        connection->Run("SELECT 1");
        return connection;
      } catch (const OnlineFailure&) {
        if (tries == 0) throw;
        usleep(100'000);
      }
    }
  }

  const char* const _postgres = getenv("GAME_TEST_DATABASE");
  const std::string _folder = MakeTestFolder(), _online = _folder + "/online";
  ServerProcess _server{GAME_SERVER, Options(), "--port"};
  PlayingGame _games[3] = {
      {_folder + "/first", "Ann"}, {_folder + "/second", "Ann"}, {_folder + "/friend", "Ben"}};
  std::map<std::string, SavedRewards> _saved;

 private:
  std::vector<std::string> Options() const {
    std::vector<std::string> options = {"--folder", _online, "--address", "127.0.0.1", "--limits", "1000"};
    if (_postgres) options.insert(options.end(), {"--database", _postgres});
    return options;
  }
};

}  // namespace

// Runs only as the child process of the tests below.
TEST(BusyGame, DISABLED_Plays) {
  srand(static_cast<unsigned>(getpid()));
  BusyGame(getenv("GAME_TEST_KEPT"), getenv("GAME_TEST_ONLINE"), getenv("GAME_TEST_PERSON")).Obey();
}

/// GAME_KILL_ROUNDS sets how often a game and the server are killed. GAME_KILL_BACKUPS also puts back copies
/// of their data.
TEST_F(KilledGamesTest, LoseAndDoubleNothing) {
  const bool hasBackups = getenv("GAME_KILL_BACKUPS") && !_postgres;
  constexpr int roundsBetweenChecks = 20;
  for (int left = KilledProgram::Rounds(6); left > 0 && !HasFailure(); left -= roundsBetweenChecks) {
    for (int round = std::min(left, roundsBetweenChecks); round > 0; --round) {
      usleep(static_cast<useconds_t>(rand() % 3'000'000));
      KillServer();
      usleep(static_cast<useconds_t>(rand() % 300'000));
      _server.Start();
      Restart(_games[rand() % 3]);
      if (hasBackups && rand() % 4 == 0) CopyOrPutBackServer();
      if (hasBackups && rand() % 4 == 0) CopyOrPutBack(_games[rand() % 2]);
    }
    // Payments without an answer are delivered at the next start.
    for (PlayingGame& game : _games) Restart(game);
    ExpectNoFaults();
    for (PlayingGame& game : _games) game.Process->Tell("play");
  }
  for (const auto& [person, saved] : _saved) RecordProperty(person, saved.Count());
}
