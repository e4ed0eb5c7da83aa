#include <future>

#include "KilledProgram.h"
#include "ServerProcess.h"
#include "app/SavedRewards.h"
#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "framework/core/LogControl.h"
#include "server/PostgresConnection.h"
#include "service/EmbeddedService.h"
#include "service/SqliteConnection.h"

namespace {

namespace fs = std::filesystem;

/// Three games on a server, over HTTPS, and a game whose service runs in its own process. Ann and Ben are
/// friends and take turns on all of them.
class KilledGamesTest : public testing::Test {
 protected:
  struct PlayingGame {
    std::string Folder;
    /// See the constructor of `BusyGame`.
    std::string People;
    /// The service runs in the game's own process.
    bool IsAlone = false;
    std::unique_ptr<DeviceProcess> Process = nullptr;
  };

  KilledGamesTest() {
    srand(static_cast<unsigned>(getpid()));
    JsonConverterLoader::Load(KQLiveOpsVariableParser());
    fs::create_directory(_online);
    _server.Start();
    for (PlayingGame& game : _games) Start(game);
    SettleAll();
    for (const auto& data : Databases()) data->Run("UPDATE SocialPeople SET Circle = 'friends'");
    for (PlayingGame& game : _games) game.Process->Tell("play");
  }
  ~KilledGamesTest() override {
    for (PlayingGame& game : _games) game.Process.reset();
    _server.Kill();
    if (!HasFailure()) fs::remove_all(_folder);
  }

  void Start(PlayingGame& game) {
    setenv("GAME_TEST_KEPT", game.Folder.c_str(), 1);
    setenv("GAME_TEST_ONLINE", game.IsAlone ? "" : _server.Start().c_str(), 1);
    setenv("GAME_TEST_PEOPLE", game.People.c_str(), 1);
    game.Process = std::make_unique<DeviceProcess>(std::vector<std::string>{
        "game", "--gtest_filter=BusyGame.DISABLED_Plays", "--gtest_also_run_disabled_tests"});
  }
  static void Settle(PlayingGame& game) { EXPECT_EQ(game.Process->Tell("settle"), "settled") << game.Folder; }
  void SettleAll() {
    std::vector<std::future<void>> games;
    for (PlayingGame& game : _games) games.push_back(std::async(std::launch::async, [&] { Settle(game); }));
  }
  void Kill(PlayingGame& game) {
    game.Process->Kill();
    ReadSaved(game);
  }
  void Add(const PlayerData& player) { _saved[player.QuillbayId.value_or("")].Add(player); }
  void ReadSaved(const PlayingGame& game) {
    if (const auto saved = SavedRewards::Load(game.Folder)) Add(*saved);
    const std::string left = BusyGame::LeftPlayers(game.Folder);
    if (!fs::exists(left)) return;
    for (const auto& file : fs::directory_iterator(left)) {
      if (file.path().extension() == ".part") continue;
      Add(*JsonHelper::DeserializeObject<PlayerData>(TextResources::ReadFile(file.path()).value()));
      fs::remove(file.path());
    }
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
    for (const auto& data : Databases()) {
      for (const OnlineRow& row : data->Run("SELECT p.OrderId, p.ProductId, a.Player FROM ShopPayments p"
                                            " JOIN Accounts a ON a.Id = p.Account")) {
        _saved[row.Text("Player")].AddPaid(row.Text("OrderId"), row.Text("ProductId"));
      }
    }
  }
  /// Compares the services' documents with the saved rewards. The games have been synchronised.
  std::string FindFaults() {
    std::string faults;
    for (PlayingGame& game : _games) {
      ReadSaved(game);
      const auto fault = TextResources::ReadFile(BusyGame::FaultFile(game.Folder));
      if (fault) faults += game.Folder + ": " + *fault + "\n";
    }
    std::set<std::string> found;
    std::map<std::string, std::string> owners;
    for (const auto& data : Databases()) {
      for (const OnlineRow& row :
           data->Run("SELECT DisplayName, Document FROM Accounts WHERE Document <> ''")) {
        const auto player = JsonHelper::DeserializeObject<PlayerData>(row.Text("Document"));
        const std::string id = player->QuillbayId.value_or("");
        const std::string name = fmt::format("{} ({})", id, row.Text("DisplayName"));
        if (!found.insert(id).second) faults += name + " is in two accounts\n";
        Add(*player);
        for (const std::string& fault : _saved[id].FindFaults(*player)) faults += name + ": " + fault + "\n";
        for (const std::string& note : _saved[id].Changes()) {
          const auto [other, isNew] = owners.emplace(note, name);
          if (!isNew) faults += fmt::format("{} and {} have {}\n", other->second, name, note);
        }
      }
      for (const OnlineRow& row :
           data->Run("SELECT r.Id, a.Player FROM SocialRequests r JOIN Accounts a ON a.SocialId = r.Recipient"
                     " WHERE r.Place IS NULL AND r.Kind IN ('gift', 'answering gift')")) {
        if (!_saved[row.Text("Player")].HasTakenGift(row.Text("Id")))
          faults += "lost gift " + row.Text("Id") + "\n";
      }
    }
    for (const auto& [id, saved] : _saved) {
      if (!saved.Changes().empty() && !found.contains(id)) faults += "lost player " + id + "\n";
    }
    return faults;
  }
  /// Rewards that were under way may arrive late.
  void ExpectNoFaults() {
    std::string faults;
    for (int tries = 0; tries < 5; ++tries) {
      SettleAll();
      ReadPaid();
      faults = FindFaults();
      if (faults.empty()) return;
    }
    ADD_FAILURE() << faults << "in " << _folder;
  }

  /// Of the server, and of the games that play alone.
  std::vector<std::unique_ptr<ServiceDatabase>> Databases() const {
    std::vector<std::unique_ptr<ServiceDatabase>> databases;
    databases.push_back(Database());
    for (const PlayingGame& game : _games) {
      const std::string file = game.Folder + "/online/" + EmbeddedService::FileName;
      if (game.IsAlone) databases.push_back(std::make_unique<SqliteConnection>(file));
    }
    return databases;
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

  /// Outside of the test program's own folder, which is always deleted: after a failure the data is needed.
  static std::string MakeFolder() {
    std::string name = fs::temp_directory_path().parent_path() / "killed-games-XXXXXX";
    return mkdtemp(name.data());
  }

  const char* const _postgres = getenv("GAME_TEST_DATABASE");
  const bool _hasBackups = getenv("GAME_KILL_BACKUPS") && !_postgres;
  const std::string _folder = MakeFolder(), _online = _folder + "/online";
  ServerProcess _server{GAME_SERVER, Options(), "--port"};
  /// With backups, nobody logs out on the server's games: a restored server lacks the accounts that devices
  /// got for themselves since the backup.
  PlayingGame _games[4] = {{_folder + "/first", _hasBackups ? "Ann" : "Ann,Ben,"},
                           {_folder + "/second", _hasBackups ? "Ann" : "Ben,Ann,"},
                           {_folder + "/third", _hasBackups ? "Ben" : "Ann,Ben,"},
                           {_folder + "/alone", "Ann,Ben,", true}};
  /// By `PlayerData::QuillbayId`.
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
  const std::string folder = getenv("GAME_TEST_KEPT");
  // The log stays beside the game's folder if the test fails.
  ASSERT_TRUE(freopen((folder + ".log").c_str(), "a", stderr));
  LogControl::SetMinimumLevel(LogLevel::Info);
  BusyGame(folder, getenv("GAME_TEST_ONLINE"), getenv("GAME_TEST_PEOPLE")).Obey();
}

/// GAME_KILL_ROUNDS sets how often a game and the server are killed. GAME_KILL_BACKUPS also puts back copies
/// of their data.
TEST_F(KilledGamesTest, LoseAndDoubleNothing) {
  constexpr int roundsBetweenChecks = 20;
  for (int left = KilledProgram::Rounds(6); left > 0 && !HasFailure(); left -= roundsBetweenChecks) {
    for (int round = std::min(left, roundsBetweenChecks); round > 0; --round) {
      usleep(static_cast<useconds_t>(rand() % 3'000'000));
      KillServer();
      usleep(static_cast<useconds_t>(rand() % 300'000));
      _server.Start();
      Restart(_games[rand() % 4]);
      if (_hasBackups && rand() % 4 == 0) CopyOrPutBackServer();
      if (_hasBackups && rand() % 4 == 0) CopyOrPutBack(_games[rand() % 2]);
    }
    // Payments without an answer are delivered at the next start.
    for (PlayingGame& game : _games) Restart(game);
    ExpectNoFaults();
    for (PlayingGame& game : _games) game.Process->Tell("play");
  }
  for (const auto& [person, saved] : _saved) RecordProperty(person, saved.Count());
}
