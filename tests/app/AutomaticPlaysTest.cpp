/*
 * Lets the automated player play a level that can't be won, and checks the recordings, the events
 * sent during play and the statistics made from both plays. The level is taken from the real
 * catalogue and changed in memory. `play` hides the asynchronous runner: it starts a group of
 * plays, waits for the callback and returns the group. At the end one recording is altered into a
 * win, so that the analysis has a success and a failure to tell apart.
 */
#include <gmock/gmock.h>

#include <future>

#include "app/start/JsonConverterLoader.h"
#include "app/start/KQLiveOpsVariableParser.h"
#include "debug/KQAutoPlayRunner.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/MapValue.h"
#include "framework/core/Services.h"
#include "framework/resources/TextResources.h"
#include "level/engine/session/LevelSessionRoutine.h"
#include "level/rules/ai/KQAutoPlayUpdateResponder.h"
#include "level/rules/ai/KQPlayerAiResponder.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "meta/catalogue/UniverseAccessor.h"

namespace {

struct EventReceiver : IAnalyticsEventProvider {
  std::vector<std::pair<std::string, AnalyticsParameters>> Events;
  // The same id that the responder names as its receiver, so its events arrive here.
  std::string GetId() const override { return KQAutoPlayUpdateResponder::EventReceiver; }
  void Send(const std::string& name, const AnalyticsParameters& parameters, double,
            const AnalyticsInput&) override {
    Events.emplace_back(name, parameters);
  }
};

template <class T>
T Read(const AnalyticsParameters& parameters, const std::string& key) {
  const T* read = FindIn<T>(parameters, key);
  EXPECT_TRUE(read) << key;
  return read ? *read : T();
}

}  // namespace

TEST(AutomaticPlays, AreRecordedToldAndAnalysed) {
  TextResources::SetFolder(GAME_SOURCE_FOLDER "/data");
  JsonConverterLoader::Load(KQLiveOpsVariableParser());
  KQUniverseManager catalogue(nullptr);
  catalogue.LoadUniverses();
  // Changes the first level so that it can't be won.
  const auto node = catalogue.GetLoader().GetNodeByIndex(NodeLocation("main_1_1"));
  const std::string id = node->GetUniqueIds().front();
  const auto level = std::dynamic_pointer_cast<FulfillOrdersSessionProfile>(
      catalogue.MakeLevelProfile(id, node->GetConnectedLevelByUniqueId(id)->Setup));
  ASSERT_TRUE(level);
  // Together with the five bought moves this allows 11 moves, far too few for 1000 items per
  // customer.
  level->Moves = 6;
  for (const auto& customer : level->Customers) customer->AmountRequested = 1000;

  auto additions = std::make_shared<KQLevelAdditions>();
  additions->EnableAi();
  // A single purchase is allowed, which fixes the number of moves in each play.
  additions->Ai->NumberOfBoostersAllowed.Set(KQPlayerAiResponder::ExtraMoves, 1);
  const auto receiver = std::make_shared<EventReceiver>();
  const Provided<AnalyticsEventService> analytics(
      AnalyticsEventServiceProfile(), std::vector<std::shared_ptr<IAnalyticsEventProvider>>{receiver});
  const auto play = [&](int times, std::shared_ptr<const RequiredLevelDataProfile> data) {
    QueuedAutoPlayRun run;
    run.Additions = additions;
    std::promise<void> done;
    const auto group = std::static_pointer_cast<KQAutoPlayGroupRecording>(
        std::make_shared<KQAutoPlayRunner>()->RunAutoPlayOnLevelForTime(
            "test", times, {node, id, level}, std::move(data), run,
            [&](const std::shared_ptr<AutoPlayGroupRecording>&) { done.set_value(); }));
    // Blocks until the callback has fulfilled the promise. The time limit turns a play that hangs
    // into a failed check.
    EXPECT_EQ(done.get_future().wait_for(std::chrono::seconds(60)), std::future_status::ready);
    return group;
  };
  // Even without data the runner must call back, and it reports the problem in the group.
  EXPECT_TRUE(play(1, nullptr)->HasError()) << "nothing can be played without presets";
  const auto group = play(2, catalogue.MakeGlobalProfile());
  // Ends the threads of the sessions before their results are read and changed below.
  LevelSessionRoutine::AbortAllThreads();

  EXPECT_EQ(group->Index, "main_1_1");
  // Stops the test if a recording is missing, since both are accessed by index further down.
  ASSERT_EQ(group->Recordings.size(), 2u);
  EXPECT_FALSE(group->HasError());
  for (const auto& recording : group->Recordings) {
    EXPECT_FALSE(recording->DidWin());
    EXPECT_EQ(recording->ExtraMovesUsed, 1);
    // Counted from the original moves: 6 - 11 = -5.
    EXPECT_EQ(recording->MovesLeft, -5) << "the bought moves were played too";
    // At least one entry for each of the 11 moves.
    EXPECT_GE(recording->CascadeProgress.size(), 11u);
  }
  int ends = 0, lastMove = 0;
  for (const auto& [name, parameters] : receiver->Events) {
    EXPECT_EQ(Read<std::string>(parameters, "session"), "test");
    EXPECT_EQ(Read<int64_t>(parameters, "strength"), 100);
    if (name == KQAutoPlayUpdateResponder::ProgressEvent) {
      // Keeps the latest number, so that the event which ends a play can be compared with its last
      // move. This relies on the events arriving in order.
      lastMove = static_cast<int>(Read<int64_t>(parameters, "moves"));
    } else {
      ++ends;
      EXPECT_FALSE(Read<bool>(parameters, "win"));
      EXPECT_EQ(lastMove, 11) << "six moves, and five that were bought";
    }
  }
  EXPECT_EQ(ends, 2);

  // Marks the second play as won.
  group->Recordings[1]->GoalProgress.push_back({{0}, 100});
  // The statistics don't follow changes of the recordings, so they have to be computed again.
  group->Analyze();
  // One win in two plays is 50 percent. With one play on each side, the highest value of a group
  // is simply that of its only play.
  EXPECT_EQ(group->SuccessRate, 50);
  EXPECT_EQ(group->SuccessScore.High, group->Recordings[1]->GetFinalScore()->Score);
  EXPECT_EQ(group->FailureGoal.High, group->Recordings[0]->GetFinalProgress()->GoalProgress);
}
