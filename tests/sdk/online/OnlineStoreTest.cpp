#include <gtest/gtest.h>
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

  BaseTaskQueueRunner _runner;
  std::string _folder = std::filesystem::temp_directory_path() / ("online-store-" + std::to_string(getpid()));
};

TEST_F(OnlineStoreTest, GamesShareAFolderAndHearOfEachOther) {
  OnlineStore first(_folder), second(_folder);
  Counter ours(first), theirs(second);
  second.SetPlayer("friend");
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

}  // namespace
