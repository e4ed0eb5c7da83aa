#include <gtest/gtest.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "framework/threading/BaseTaskQueueRunner.h"
#include "sdk/online/OnlineClient.h"

namespace {

using namespace std::chrono_literals;

class Counter : public OnlineClient {
 public:
  explicit Counter(OnlineStore& store)
      : OnlineClient(store, "Counter",
                     {"CREATE TABLE Counts (Name TEXT PRIMARY KEY, Count INTEGER)",
                      "ALTER TABLE Counts ADD Note TEXT"}) {}

  void Add(int number, std::function<void(OnlineAnswer<int64_t>)> answer) {
    Send<int64_t>(
        "Add",
        [=](OnlineDatabase& data) {
          data.Run("INSERT INTO Counts VALUES ('all', ?, NULL) ON CONFLICT DO UPDATE SET Count = Count + ?",
                   number, number);
          if (number < 0) throw OnlineRefusal("only more");
          data.Notify("friend", "Counted", std::to_string(number));
          return data.Run("SELECT Count FROM Counts")[0].Number("Count");
        },
        std::move(answer));
  }
  void ReportJournalMode(std::function<void(OnlineAnswer<std::string>)> answer) {
    Send<std::string>(
        "ReportJournalMode",
        [](OnlineDatabase& data) { return data.Run("PRAGMA journal_mode")[0].Text("journal_mode"); },
        std::move(answer));
  }
};

class OnlineStoreTest : public testing::Test {
 protected:
  ~OnlineStoreTest() override { std::filesystem::remove_all(_folder); }

  bool RunUntil(const std::function<bool()>& isDone) {
    for (int i = 0; i < 12000 && !isDone(); ++i) {
      std::this_thread::sleep_for(5ms);
      _runner.Update(0.005f);
    }
    return isDone();
  }
  OnlineAnswer<int64_t> Add(Counter& counter, int number) {
    std::optional<OnlineAnswer<int64_t>> answer;
    counter.Add(number, [&](OnlineAnswer<int64_t> came) { answer = std::move(came); });
    EXPECT_FALSE(answer);
    EXPECT_TRUE(RunUntil([&] { return answer.has_value(); }));
    return answer.value_or(OnlineAnswer<int64_t>{});
  }
  /// Repeats the change until the folder can be used.
  void AddAtLast(Counter& counter, int number) {
    for (int i = 0; i < 1000 && !Add(counter, number); ++i) std::this_thread::sleep_for(20ms);
  }

  BaseTaskQueueRunner _runner;
  std::string _folder = std::filesystem::temp_directory_path() / ("online-store-" + std::to_string(getpid()));
};

TEST_F(OnlineStoreTest, GamesShareAFolderAndHearOfEachOther) {
  OnlineStore first(_folder), second(_folder);
  Counter ours(first), theirs(second);
  second.SetSession({.User = "friend", .Credentials = ""});
  ASSERT_TRUE(RunUntil([&] { return first.IsAvailable() && second.IsAvailable(); }));
  std::vector<std::string> heard;
  const auto listening = second.Listen("Counted", [&](const std::string& text) { heard.push_back(text); });

  EXPECT_EQ(Add(ours, 2).Value, 2);
  EXPECT_EQ(Add(theirs, 3).Value, 5);
  const auto refused = Add(ours, -1);
  EXPECT_EQ(refused.Outcome, OnlineOutcome::Refused);
  EXPECT_EQ(refused.Error, "only more");
  EXPECT_EQ(Add(ours, 4).Value, 9);
  EXPECT_TRUE(RunUntil([&] { return heard.size() == 2; }));
  EXPECT_EQ(heard, (std::vector<std::string>{"2", "4"}));
}

TEST_F(OnlineStoreTest, GamesMakeTheFolderAtTheSameMoment) {
  for (int round = 1; round <= 20; ++round) {
    std::vector<std::unique_ptr<OnlineStore>> games;
    std::vector<std::unique_ptr<Counter>> counters;
    int answers = 0, done = 0;
    for (int i = 0; i < 6; ++i) {
      games.push_back(std::make_unique<OnlineStore>(_folder + "/" + std::to_string(round)));
      counters.push_back(std::make_unique<Counter>(*games.back()));
      counters.back()->Add(1, [&](const OnlineAnswer<int64_t>& answer) {
        ++answers;
        if (answer) ++done;
      });
    }
    ASSERT_TRUE(RunUntil([&] { return answers == 6; }));
    ASSERT_EQ(done, 6) << "in round " << round;
  }
}

TEST_F(OnlineStoreTest, GoesWrongAsScripted) {
  OnlineStore store(_folder);
  Counter counter(store);
  store.AddFault({OnlineFault::Kinds::AnswerLost, "Add", "", 0, 1});
  store.AddFault({OnlineFault::Kinds::Refused, "Add", "not today", 0, 1});
  store.AddFault({OnlineFault::Kinds::Refused, "Other", "not today"});
  store.AddFault({OnlineFault::Kinds::Slow, "Add", "", 0.1, 1});
  EXPECT_EQ(Add(counter, 1).Outcome, OnlineOutcome::NoAnswer);
  EXPECT_EQ(Add(counter, 1).Error, "not today");
  const auto before = std::chrono::steady_clock::now();
  EXPECT_EQ(Add(counter, 1).Value, 2) << "what was done without an answer is done";
  EXPECT_GE(std::chrono::steady_clock::now() - before, 100ms);

  store.AddFault({OnlineFault::Kinds::Away});
  EXPECT_TRUE(RunUntil([&] { return !store.IsAvailable(); }));
  EXPECT_EQ(Add(counter, 1).Outcome, OnlineOutcome::NoAnswer);
  store.ClearFaults();
  EXPECT_TRUE(RunUntil([&] { return store.IsAvailable(); }));
  EXPECT_EQ(Add(counter, 1).Value, 3);
}

TEST_F(OnlineStoreTest, WaitsForAFolderThatCantBeUsed) {
  { std::ofstream(_folder) << "in the way"; }
  OnlineStore store(_folder);
  Counter counter(store);
  EXPECT_EQ(Add(counter, 1).Outcome, OnlineOutcome::NoAnswer);
  EXPECT_FALSE(store.IsAvailable());
  std::filesystem::remove(_folder);
  EXPECT_TRUE(RunUntil([&] { return store.IsAvailable(); }));
  EXPECT_EQ(Add(counter, 1).Value, 1);
}

TEST_F(OnlineStoreTest, WaitsForADriveThatWentAndBeginsNothingInItsPlace) {
  OnlineStore first(_folder);
  Counter ours(first);
  ASSERT_EQ(Add(ours, 1).Value, 1);
  const std::string away = _folder + "-away";
  std::filesystem::rename(_folder, away);
  std::filesystem::create_directory(_folder);
  EXPECT_EQ(Add(ours, 1).Outcome, OnlineOutcome::NoAnswer);
  EXPECT_FALSE(first.IsAvailable());
  EXPECT_TRUE(std::filesystem::is_empty(_folder));

  // A game that starts now can't know that the folder had contents.
  OnlineStore second(_folder);
  Counter theirs(second);
  EXPECT_EQ(Add(theirs, 5).Value, 5);
  std::filesystem::remove_all(_folder);
  std::filesystem::rename(away, _folder);
  AddAtLast(ours, 1);
  EXPECT_EQ(Add(theirs, 1).Value, 3);
}

// The older version's journal mode needs shared memory, which works only between games on the same machine.
TEST_F(OnlineStoreTest, WorksBesideAnOlderGameAndLeavesItsKindOfLogAfterwards) {
  std::filesystem::create_directories(_folder);
  sqlite3* older = nullptr;
  const auto run = [&](const char* script) { return sqlite3_exec(older, script, nullptr, nullptr, nullptr); };
  ASSERT_EQ(sqlite3_open((_folder + "/online.sqlite").c_str(), &older), SQLITE_OK);
  ASSERT_EQ(run("PRAGMA journal_mode = WAL; PRAGMA busy_timeout = 10000;"
                "CREATE TABLE Clients (Name TEXT PRIMARY KEY, Steps INTEGER NOT NULL);"
                "INSERT INTO Clients VALUES ('Counter', 1);"
                "CREATE TABLE Counts (Name TEXT PRIMARY KEY, Count INTEGER);"
                "INSERT INTO Counts VALUES ('all', 10)"),
            SQLITE_OK);

  OnlineStore first(_folder), second(_folder);
  Counter ours(first), theirs(second);
  EXPECT_EQ(Add(ours, 1).Value, 11);
  EXPECT_EQ(run("UPDATE Counts SET Count = Count + 5"), SQLITE_OK);
  EXPECT_EQ(Add(theirs, 1).Value, 17);

  sqlite3_close(older);
  std::string journal;
  const auto ask = [&] {
    theirs.ReportJournalMode([&](const OnlineAnswer<std::string>& answer) { journal = answer.Value; });
    second.WaitUntilIdle(1min);
    return journal == "truncate";
  };
  EXPECT_TRUE(RunUntil(ask)) << journal;
  EXPECT_EQ(Add(ours, 1).Value, 18);
}

/// A journal whose last record names another file to delete after the rollback.
std::string MakeJournal(const std::string& named, uint32_t pages) {
  const auto number = [](uint32_t value) {
    return std::string{static_cast<char>(value >> 24), static_cast<char>(value >> 16),
                       static_cast<char>(value >> 8), static_cast<char>(value)};
  };
  const std::string magic = "\xd9\xd5\x05\xf9\x20\xa1\x63\xd7";
  std::string journal = magic + number(0) + number(0) + number(pages) + number(512) + number(4096);
  journal.resize(512);
  uint32_t sum = 0;
  for (const char letter : named) sum += static_cast<uint32_t>(static_cast<signed char>(letter));
  return journal + number((1 << 30) / 4096 + 1) + named + number(static_cast<uint32_t>(named.size())) +
         number(sum) + magic;
}

TEST_F(OnlineStoreTest, FilesOfOtherUsersNeitherBlockTheGameNorReachOutOfTheFolder) {
  const std::string database = _folder + "/online.sqlite", secret = _folder + "-secret";
  const auto run = [&](const char* script) {
    sqlite3* connection = nullptr;
    ASSERT_EQ(sqlite3_open(database.c_str(), &connection), SQLITE_OK);
    ASSERT_EQ(sqlite3_exec(connection, script, nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(connection);
  };
  const auto read = [](const std::string& file) {
    std::ifstream in(file);
    return std::string(std::istreambuf_iterator<char>(in), {});
  };
  struct Attack {
    const char* Name;
    std::function<void()> Prepare;
    OnlineOutcome Outcome;
  };
  using enum OnlineOutcome;
  for (const Attack& attack : std::vector<Attack>{
           {"a journal that names a file to delete",
            [&] {
              const auto pages = static_cast<uint32_t>(std::filesystem::file_size(database) / 4096);
              std::ofstream(database + "-journal", std::ios::binary) << MakeJournal(secret, pages);
            },
            Done},
           {"a link as database",
            [&] {
              std::filesystem::rename(database, secret);
              std::filesystem::create_symlink(secret, database);
            },
            NoAnswer},
           {"a link as journal", [&] { std::filesystem::create_symlink(secret, database + "-journal"); },
            NoAnswer},
           {"a pipe as database",
            [&] {
              std::filesystem::remove(database);
              mkfifo(database.c_str(), 0600);
            },
            NoAnswer},
           {"a pipe as journal", [&] { mkfifo((database + "-journal").c_str(), 0600); }, NoAnswer},
           {"an endless view",
            [&] {
              run("DROP TABLE Counts; CREATE VIEW Counts AS WITH RECURSIVE n(Count) AS"
                  " (SELECT 1 UNION ALL SELECT Count + 1 FROM n) SELECT 'all' AS Name, Count FROM n");
            },
            Refused},
           {"a trigger",
            [&] { run("CREATE TRIGGER t AFTER INSERT ON Counts BEGIN DELETE FROM Counts; END"); }, Done},
           {"a damaged list of tables", [&] { run("UPDATE Clients SET Steps = -1"); }, Done},
       }) {
    SCOPED_TRACE(attack.Name);
    {
      OnlineStore store(_folder);
      Counter counter(store);
      ASSERT_EQ(Add(counter, 1).Value, 1);
    }
    std::ofstream(secret) << "private";
    std::filesystem::remove(database + "-journal");
    attack.Prepare();
    const std::string before = read(secret);
    {
      OnlineStore store(_folder);
      Counter counter(store);
      const auto start = std::chrono::steady_clock::now();
      EXPECT_EQ(Add(counter, 1).Outcome, attack.Outcome);
      EXPECT_LT(std::chrono::steady_clock::now() - start, 9s);
    }
    EXPECT_EQ(read(secret), before);
    std::filesystem::remove(secret);
    std::filesystem::remove_all(_folder);
  }
}

TEST_F(OnlineStoreTest, ADamagedDatabaseIsPutAsideByOneGameAndBegunAnew) {
  OnlineStore first(_folder);
  Counter ours(first);
  ASSERT_EQ(Add(ours, 5).Value, 5);
  {
    // Damages all pages except the first, which lists the tables.
    std::fstream file(_folder + "/online.sqlite", std::ios::in | std::ios::out);
    file.seekp(4096);
    for (int i = 0; i < 100000; ++i) file.put('?');
  }
  OnlineStore second(_folder), third(_folder);
  Counter theirs(second), others(third);
  AddAtLast(theirs, 1);
  AddAtLast(others, 1);
  AddAtLast(ours, 1);
  EXPECT_EQ(Add(ours, 1).Value, 4);
  EXPECT_EQ(Add(theirs, 1).Value, 5);

  const std::filesystem::directory_iterator files(_folder);
  EXPECT_EQ(
      std::count_if(begin(files), end(files),
                    [](const auto& file) { return file.path().filename().string().starts_with("damaged-"); }),
      1);
}

}  // namespace
