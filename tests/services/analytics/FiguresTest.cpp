/*
 * Runs the analytics services against a temporary folder and judges them by the JSON lines they
 * leave there. Events go through the static AnalyticsEventService to two providers, one writing
 * live-ops.jsonl and one app-events.jsonl, and the tests read these files back and compare names,
 * values and parameters. The live-ops service has to be initialised before its events reach the
 * file, whereas the app-event log needs no such call. Work handed over by other threads or by the
 * sampler is given a turn with Runner.Update before the files are read.
 */
#include <gmock/gmock.h>

#include <thread>

#include "TestContent.h"
#include "TestFolder.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Engine.h"
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"
#include "framework/core/Text.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "meta/PlayerWithMap.h"
#include "meta/player/PlaythroughManager.h"
#include "meta/player/WalletModule.h"
#include "sdk/analytics/AppEventLog.h"
#include "sdk/attribution/AttributionClient.h"
#include "sdk/liveops/LiveOpsClient.h"
#include "services/adapters/FlurryAnalyticsService.h"
#include "services/adapters/KochavaService.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/analytics/AnalyticsProviders.h"
#include "services/analytics/DeviceSampler.h"
#include "services/analytics/KQAnalyticsEventService.h"
#include "services/analytics/KQAttributesService.h"

using testing::ElementsAre;

namespace {

/// The lines of this kind that were recorded for a service.
std::vector<AnyValue::Map> Lines(const std::filesystem::path& file, const std::string& kind) {
  // A missing file counts as empty text, so a service that has recorded nothing yields an empty
  // list instead of a failure.
  std::vector<AnyValue::Map> lines;
  for (const std::string& line : Split(TextResources::ReadFile(file).value_or(""), '\n')) {
    // Splitting text that ends with a line break leaves an empty last piece, which isn't JSON.
    if (line.empty()) continue;
    const AnyValue value = ParseJson(line);
    const auto& map = *value.As<AnyValue::Map>();
    if (TextOf(map.At("kind")) == kind) lines.push_back(map);
  }
  return lines;
}

class Figures : public PlayerWithMap {
 protected:
  // Reports readiness at once, so no event is held back because the game is still loading.
  class Ready : public IGameReadiness {
    bool GameIsReady() const override { return true; }
    bool HaveOnlineAttemptsCompleted() const override { return true; }
  };

  Figures() {
    Context.Set<IGameReadiness>(std::make_shared<Ready>());
    Context.Set(std::make_shared<PlaythroughManager>(Account));
    // The context owns the service; this is a borrowed pointer with which the tests choose the
    // moment of AsyncInitialize.
    LiveOps =
        &Context.Set(std::make_shared<LeanplumGameService>(std::make_shared<LiveOpsClient>(Online, Folder)));
    Context.Set<AnalyticsEventService>(
        std::make_shared<KQAnalyticsEventService>(std::vector<std::shared_ptr<IAnalyticsEventProvider>>{
            std::make_shared<LeanplumAnalyticsEventProvider>(*LiveOps),
            std::make_shared<FacebookAnalyticsEventProvider>(
                std::make_shared<AppEventLog>(Folder / "app-events.jsonl"))}));
  }

  // Reads the whole file again at each call, so a result is a snapshot and doesn't grow with later
  // events.
  std::vector<AnyValue::Map> Sent() const { return Lines(Folder / "live-ops.jsonl", "event"); }
  // Joins name and value, as in "settings_music 7", so that one comparison covers order, names and
  // values.
  std::vector<std::string> SentNames() const {
    std::vector<std::string> names;
    for (const auto& line : Sent())
      names.push_back(TextOf(line.At("event")) + " " + TextOf(line.At("value")));
    return names;
  }

  // Must stay above Device and Online: members are initialised in the order of their declaration,
  // and both use this path.
  const std::filesystem::path Folder = MakeTestFolder();
  TestContent Content;
  BaseTaskQueueRunner Runner;
  Engine Device{[this] {
    EngineOptions options;
    options.PersistentFolder = Folder;
    options.IsHeadless = true;
    return options;
  }()};
  OnlineStore Online{Folder};
  LeanplumGameService* LiveOps = nullptr;
};

}  // namespace

// The first two events wait until the service starts and then arrive with value 0, even though one
// was sent with 5. The event after the start keeps its 7. The name without a rule is dropped and
// leaves no line.
TEST_F(Figures, EventsBeforeTheStartArriveInOrderWithoutTheirValue) {
  using Options = KQAnalyticsEventOptions;
  AnalyticsEventService::Send(Options::SettingsMusic, {{"{value}", 5}});
  AnalyticsEventService::Send(Options::LevelStart);
  AnalyticsEventService::Send("has no rule");
  EXPECT_TRUE(Sent().empty());
  LiveOps->AsyncInitialize(nullptr);
  AnalyticsEventService::Send(Options::SettingsMusic, {{"{value}", 7}});
  EXPECT_THAT(SentNames(), ElementsAre("settings_music 0", "level_start 0", "settings_music 7"));
}

TEST_F(Figures, EveryEventSaysHowThePlayerStands) {
  LiveOps->AsyncInitialize(nullptr);
  Player().WalletModule.SetCoins(77);
  Win("main_1_1");
  ReplayLocationProfile level;
  level.LevelNumber = "2";
  level.Location = "main_1_2";
  level.PlaythroughId = "round";
  Services::Need<PlaythroughManager>().StartPlaythrough(level);
  // The caller passes balance_lives itself, and the last check shows that 99 reaches the file in
  // spite of the automatic player parameters.
  AnalyticsEventService::Send(KQAnalyticsEventOptions::LevelPause, {{"balance_lives", 99}});
  // Only the main thread may access the player, so events from other threads contain the values that it read
  // last.
  std::thread([] { AnalyticsEventService::Send(KQAnalyticsEventOptions::Error); }).join();
  // Joining the thread only ends the sending. This update gives queued work its turn on the main
  // thread before the lines are counted.
  Runner.Update(0);
  ASSERT_EQ(Sent().size(), 2u);
  for (const auto& line : Sent()) {
    const auto& parameters = *line.At("parameters").As<AnyValue::Map>();
    EXPECT_EQ(TextOf(parameters.At("balance_coins")), "77");
    EXPECT_EQ(TextOf(parameters.At("level_max_completed")), "1");
    EXPECT_EQ(TextOf(parameters.At("level_current")), "2");
    EXPECT_EQ(TextOf(parameters.At("round_id")), "round");
  }
  EXPECT_EQ(TextOf(Sent()[0].At("parameters").As<AnyValue::Map>()->At("balance_lives")), "99");
}

TEST_F(Figures, TheDeviceIsMeasured) {
  LiveOps->AsyncInitialize(nullptr);
  DeviceSampler sampler;
  // Each frame sleeps for at least 20 ms, so four frames take at least 80 ms and the true rate is
  // at most 50 per second. The upper bound of 100 below leaves room for the measurement.
  for (int frame = 0; frame < 4; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    Runner.Update(0.02f);
  }
  sampler.Sample();
  Runner.Update(0);
  OrderedMap<std::string, double> measures;
  for (const auto& line : Sent()) measures.Set(TextOf(line.At("event")), std::stod(TextOf(line.At("value"))));
  EXPECT_GT(measures.Get("sample_disk_space_sampled"), 0);
  EXPECT_GT(measures.Get("sample_memory_space_sampled"), 0);
  EXPECT_GT(measures.Get("sample_frame_rate_sampled"), 0);
  EXPECT_LE(measures.Get("sample_frame_rate_sampled"), 100);
  // Only the presence of the two I/O measures is checked, since a quiet device may well report 0
  // for them.
  EXPECT_TRUE(measures.Contains("sample_disk_io_sampled"));
  EXPECT_TRUE(measures.Contains("sample_network_io_sampled"));
}

// Six events lead to three app events and one purchase. The confirmed purchase is recorded under
// the kind "purchase", so it is missing from the names. SpendAll without an amount and LevelStart
// leave nothing.
TEST_F(Figures, TheSocialNetworkLearnsAHandfulUnderItsOwnNames) {
  using Options = KQAnalyticsEventOptions;
  using Keys = KQAnalyticsParameterOptions;
  AnalyticsEventService::Send(Options::PurchaseCoinsClickItem,
                              {{Keys::PurchasePrice, 4.99}, {"quantity", 1}});
  AnalyticsEventService::Send(Options::PurchasedConfirmed, {{Keys::PurchasePrice, 4.99}});
  AnalyticsEventService::Send(Options::SpendAll);
  AnalyticsEventService::Send(Options::SpendAll, {{Keys::SpendCoinsAmount, 12}});
  AnalyticsEventService::Send(Options::RatedHigh);
  AnalyticsEventService::Send(Options::LevelStart);
  std::vector<std::string> names;
  for (const auto& line : Lines(Folder / "app-events.jsonl", "event")) {
    names.push_back(TextOf(line.At("event")) + " " + TextOf(line.At("value")));
  }
  EXPECT_THAT(names, ElementsAre("fb_mobile_initiated_checkout 4.99", "fb_mobile_spent_credits 12",
                                 "fb_mobile_rate 1"));
  EXPECT_EQ(Lines(Folder / "app-events.jsonl", "purchase").size(), 1u);
}

/// For 32 days, the game is opened and a level is won once a day, after up to six losses.
TEST_F(Figures, AMonthOfPlay) {
  // Keeps the retention data in memory. The service is created anew for each day, so this shared
  // store is the only thing that carries the first day over to later ones.
  class Store : public IDayRetentionEventsAnalyticsDataStore {
   public:
    std::shared_ptr<DayRetentionData> Data;
    void SaveDayRetentionData(const std::shared_ptr<DayRetentionData>& data) override { Data = data; }
    void LoadDayRetentionData(std::function<void(std::shared_ptr<DayRetentionData>)> callback) override {
      callback(Data);
    }
  };
  const auto store = std::make_shared<Store>();
  LiveOps->AsyncInitialize(nullptr);
  Context.Set<AttributesService>(std::make_shared<KQAttributesService>());
  const int64_t start = Now;
  GameHistoryData& game = Player().PlayerData().History.Game;
  std::vector<std::string> retention;
  for (int day = 0; day <= 31; ++day) {
    // The hour moves between 0 and 4, so openings aren't exactly a day apart: day 4 is at hour 100
    // and day 5 at hour 120, only 20 hours later.
    Now = start + day * TimeUtils::MILLISECONDS_IN_A_DAY + (day % 5) * 3'600'000;
    // Remembers the length of the log, so that the loop below collects just the events caused by
    // this opening.
    const size_t before = Sent().size();
    DayRetentionEventsAnalyticsService(store).AsyncInitialize(nullptr);
    for (size_t i = before; i < Sent().size(); ++i) {
      retention.push_back(std::to_string(day) + " " + TextOf(Sent()[i].At("event")));
    }
    ++game.NumberOfLevelWins;
    // Adds 0 to 6 losses. If the counts start at zero, day 2 ends with 3 wins and 0 + 1 + 2 = 3
    // losses, which makes the expected average 1 + 3 / 3 = 2 tries.
    game.NumberOfLevelLosses += day % 7;
    Player().WalletModule.Gift(10, "test");

    const AnyValue::Map now = AttributesService::Update(true);
    // An exact count, so adding or removing an attribute requires a change here.
    EXPECT_EQ(now.size(), 72u);
    EXPECT_EQ(TextOf(now.At("Balance Coins")), std::to_string(Player().WalletModule.GetCoins()));
    const double tries = *now.At("Average ATW").As<double>();
    EXPECT_NEAR(tries, 1 + 1.0 * game.NumberOfLevelLosses / game.NumberOfLevelWins, 1e-9);
    // The player buys no extra moves in this test, and the rate is then expected to be -1 instead
    // of 0.
    EXPECT_EQ(*now.At("Spend Extra Moves Rate").As<double>(), -1);
    // Unknown properties have no value, instead of a placeholder text.
    EXPECT_TRUE(now.At("Facebook Email").IsNone());
    for (const auto& [name, value] : now) EXPECT_NE(TextOf(value), "_missing_") << name;
  }
  // The first opening on day 0 and the last one on day 31 cause no event, nor do the days between
  // the milestones.
  EXPECT_THAT(retention, ElementsAre("1 day_first", "7 day_seventh", "14 day_fourteenth", "30 day_thirty"));
  EXPECT_EQ(Lines(Folder / "live-ops.jsonl", "attributes").size(), 32u);
}
