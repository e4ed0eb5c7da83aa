/*
 * Runs the application's start, pause, scene change, restart and end on a small game that the
 * fixture builds from JSON files. A test usually loads a scene, runs frames until
 * `ApplicationContext` reports that the game is ready, and only then pauses, quits or changes
 * something. `Steps` stands in for the account and the data refresh, and records the calls of both
 * in a single list, so their order can be compared. `StartAgain` replaces the whole engine but
 * keeps its options, so the next game finds what the last one saved.
 */
#include "SentEvents.h"
#include "app/AppComponents.h"
#include "app/scenes/AndroidBackHandler.h"
#include "app/scenes/KQDynamicLoaderStateChecker.h"
#include "app/start/GameContext.h"
#include "app/start/VersionChecker.h"
#include "engine/EngineFixture.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/utilities/TaskQueueRunner.h"
#include "framework/core/Services.h"
#include "framework/storage/MemoryDataStore.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/values/TimeUtils.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "ui/scenes/KQSceneController.h"

namespace {

// Adds nothing to its base but the name by which the scene files below refer to it.
class TestSceneController : public KQSceneController {
 public:
  static constexpr const char* ClassName = "TestSceneController";
  const char* GetClassName() const override { return ClassName; }
};

struct Steps : IPlayerSaving, IDataRefreshing {
  std::vector<std::string> Seen;
  // While this is false, a pause must neither check the clock nor save, but it is still passed on.
  bool IsAccountLoaded = true;
  bool IsInitialized() const override { return IsAccountLoaded; }
  void SaveNow() override { Seen.push_back("save"); }
  void ApplicationStart() override { Seen.push_back("start"); }
  void OnResume() override { Seen.push_back("resume"); }
  void CheckForTimeCheats() override { Seen.push_back("clock"); }
  void ApplicationPause(bool isPaused) override { Seen.push_back(isPaused ? "paused" : "resumed"); }
  void ApplicationWillQuit() override { Seen.push_back("quit"); }
  // Empties the list as it returns it, so each expectation sees only the steps since the previous
  // call.
  std::vector<std::string> Take() { return std::exchange(Seen, {}); }
};

class ApplicationTest : public EngineTest {
 protected:
  ApplicationTest() {
    AddParts();
    Write("Localizations/English/English.json", "{}");
    Write("LiveOps/AnalyticsEventService.json", "{}");
    Write("Universes/UniverseKey.json", R"({"Ids": ["main"]})");
    Write("Universes/Universe_main.json", R"({"Id": "main", "WorldUniqueIds": ["w"]})");
    Write("Universes/World_w.json",
          R"({"UniqueIdentifier": "w", "Nodes": [{"ClassId": "node_level", "UniqueIdentifer": "a"}]})");
    // Both scenes contain the application object. Loading the second therefore brings another
    // `ApplicationContextLoader`, of which only one may remain.
    const std::string scene = R"({"Children": [
      {"Name": "Application", "Components": {"ApplicationContextLoader": {}, "AndroidBackHandler": {}}},
      {"Name": "Controller", "Components": {"TestSceneController": {}}}]})";
    Write("scenes/First.json", scene);
    Write("scenes/2DMapScene.json", scene);
  }
  // Registers with the current `Game` only, so it has to be repeated for each new engine before a
  // scene is loaded.
  void AddParts() {
    Game->AddService<TaskQueueRunner>(*Game);
    AddAppComponents(Game->GetClasses());
    Game->GetClasses().Add<TestSceneController>();
  }
  /// Ends the game and starts it again on the same device, after the given time.
  PlayerManager& StartAgain(int minutesLater) {
    Game->Quit();
    Game->Run();
    // A copy, because the engine that holds the options is destroyed in the next step.
    const EngineOptions options = Game->Options();
    // Without this, `make_unique` would build the new engine while the old one still existed,
    // since an assignment destroys the old object last.
    Game.reset();
    // Offsets add up over several calls: 29, 31 and -60 minutes end where they began.
    TimeUtils::DevOffset += minutesLater * TimeUtils::MILLISECONDS_IN_A_MIN;
    Game = std::make_unique<Engine>(options);
    AddParts();
    Game->GetScenes().Load("First");
    WaitForTheGame();
    // Belongs to the new game, so callers must replace the pointer they got from an earlier call.
    return Services::Need<PlayerManager>();
  }
  void WaitForTheGame() {
    // Sleeps between frames to give work on other threads time to finish. It gives up after 60,000
    // frames, which take at least a minute.
    for (int i = 0; i < 60000 && !ApplicationContext::IsGameReady(); ++i) {
      Game->RunFrame();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(ApplicationContext::IsGameReady());
  }
  template <class T>
  std::shared_ptr<T> Unowned() {
    // The empty first pointer means that there is no owner: the result never deletes `Application`
    // and doesn't keep it alive either.
    return {std::shared_ptr<void>(), &Application};
  }
  Steps Application;
};

/// Counts how often the PlayerManager still exists when the component is destroyed.
class LastWords : public Component {
 public:
  static constexpr const char* ClassName = "LastWords";
  // Static, because it is read after the components are gone.
  static inline int Answered = 0;
  ~LastWords() override { Ask(); }

 protected:
  void OnDestroy() override { Ask(); }

 private:
  // Adds 1 if the service exists and 0 if not. A component asks twice, in `OnDestroy` and in its
  // destructor, so it adds at most 2.
  static void Ask() { Answered += Services::Get<PlayerManager>() != nullptr; }
};

using Names = std::vector<std::string>;

}  // namespace

TEST_F(ApplicationTest, StartsOnceAndSavesWhenItPausesOrEnds) {
  Game->GetScenes().Load("First");
  ApplicationContext* context = ApplicationContext::Instance();
  ASSERT_TRUE(context);
  context->Set<IDataRefreshing>(Unowned<IDataRefreshing>());
  // Nothing can be saved before the services are ready; the return from the background is handled later.
  Game->SetPaused(true);
  Game->SetPaused(false);
  // The early pause and return must leave no steps yet. The return shows up as "resume" after
  // "start" once the game is ready.
  EXPECT_EQ(Application.Take(), Names());
  WaitForTheGame();
  EXPECT_EQ(Application.Take(), (Names{"start", "resume"}));
  // Set only now, so the steps of the start above come from `IDataRefreshing` alone.
  context->Set<IPlayerSaving>(Unowned<IPlayerSaving>());

  Game->GetScenes().Load("2DMapScene");
  Game->RunFrame();
  Game->RunFrame();
  EXPECT_EQ(ApplicationContext::Instance(), context);
  EXPECT_EQ(Game->FindComponents<ApplicationContextLoader>().size(), 1u);
  // The change of scene must not start the application a second time.
  EXPECT_EQ(Application.Take(), Names());

  int pauses = 0;
  // Ignores its argument and so counts both directions: one pause and one return make 2.
  const Subscription listener =
      ApplicationLifecycle::ApplicationPauseListeners.Listen([&](bool) { ++pauses; });
  Game->SetPaused(true);
  // The order matters here: the clock is checked before the save, and the pause is passed on last.
  EXPECT_EQ(Application.Take(), (Names{"clock", "save", "paused"}));
  Game->SetPaused(false);
  EXPECT_EQ(Application.Take(), Names{"resumed"});
  EXPECT_EQ(pauses, 2);
  Application.IsAccountLoaded = false;
  Game->SetPaused(true);
  Game->SetPaused(false);
  EXPECT_EQ(Application.Take(), (Names{"paused", "resumed"}));
  Application.IsAccountLoaded = true;
  Game->SetPaused(true);
  // Drops the steps of this pause, so that only those of the end are compared below.
  Application.Take();
  Game->Quit();
  Game->Run();
  // The game has already been saved when it was paused.
  EXPECT_EQ(Application.Take(), Names{"quit"});
  // The message is evaluated only if the check fails, so `front()` isn't called on an empty list.
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(ApplicationTest, TellsOfAnInstallAndOfEachUpdate) {
  Game->GetScenes().Load("First");
  WaitForTheGame();
  const SentEvents events({"app-fresh-install", "app-updated"});
  MemoryDataStore store;
  VersionChecker versions(store);
  // The first call finds no version in the empty store and reports an install. The second must
  // find the version stored by the first and stay silent.
  for (int i = 0; i < 2; ++i) versions.AsyncInitialize(nullptr);
  Game->RunFrame();
  EXPECT_EQ(events.Keys(), Names{"app-fresh-install"});
  // Pretends that an older version ran last, which makes the next call an update.
  store.Set(VersionChecker::STORAGE_KEY, "0.9.1");
  versions.AsyncInitialize(nullptr);
  Game->RunFrame();
  // Must stop the test on failure, since the next line reads the second event.
  ASSERT_EQ(events.Keys(), (Names{"app-fresh-install", "app-updated"}));
  EXPECT_EQ(*events.All()[1].Parameters.Get("app_version_old").As<std::string>(), "0.9.1");
}

TEST_F(ApplicationTest, KeepsThePreferencesWhenItPauses) {
  Game->GetScenes().Load("First");
  WaitForTheGame();
  Game->GetPreferences().SetText("colour", "green");
  Game->SetPaused(true);
  // Reads the file while the game is still open, as if it had crashed now.
  EXPECT_EQ(Preferences(Folder / "kept/preferences.json").GetText("colour"), "green");
}

TEST_F(ApplicationTest, KnowsWhichContentsBelongToTheScene) {
  Game->GetScenes().Load("First");
  WaitForTheGame();
  using Checker = KQDynamicLoaderStateChecker;
  // A name that refers to neither a world nor a level is active in any case, while "world_1" needs
  // the map.
  EXPECT_TRUE(Checker::IsStateActive({"anything"}));
  EXPECT_FALSE(Checker::IsStateActive({"world_1"}));
  Game->GetScenes().Load("2DMapScene");
  // One match is enough: world 1 is the current one, so "world_2" beside it does no harm.
  EXPECT_TRUE(Checker::IsStateActive({"world_2", "world_1"}));
  EXPECT_FALSE(Checker::IsStateActive({"world_2"}));
  // Without a number after the prefix, the name matches no world.
  EXPECT_FALSE(Checker::IsStateActive({"world_x"}));
  EXPECT_FALSE(Checker::IsStateActive({"profile_level_boss"}));

  UniverseManager& manager = Services::Need<UniverseAccessor>().GetManager();
  manager.GetSelector().SelectWorld(2);
  EXPECT_TRUE(Checker::IsStateActive({"world_2"}));
  manager.SelectLevel(NodeLocation("main", 1, "", 1), "a",
                      std::make_shared<SessionSetup>("profile_level_boss"));
  // The scene's name is an argument, so the level needs to be selected but its scene needn't be
  // loaded.
  EXPECT_TRUE(Checker::MeetsLevelRequirement("LevelScene", {"profile_level_gather", "profile_level_boss"}));
  EXPECT_FALSE(Checker::MeetsLevelRequirement("LevelScene", {"profile_level_gather"}));
}

TEST_F(ApplicationTest, ServicesOutliveTheirUsers) {
  Game->GetScenes().Load("First");
  WaitForTheGame();
  // The three components below end in different ways: on an object kept across scenes, as a child
  // of the application, and as an ordinary part of the scene.
  EngineObject& application = Game->FindComponent<ApplicationContextLoader>()->Object();
  Game->Create("kept").AddComponent<LastWords>().Object().KeepAcrossScenes();
  Game->Create("layer", &application).AddComponent<LastWords>();
  Game->Create("part of the scene").AddComponent<LastWords>();
  Game.reset();
  // Three components that ask twice each give 6. A lower number means that the manager was gone
  // too early for one of them.
  EXPECT_EQ(LastWords::Answered, 6);
}

TEST_F(ApplicationTest, AGameThatEndsInALevelCostsALifeAtItsNextStart) {
  PlayerManager* player = &StartAgain(0);
  EXPECT_EQ(player->LivesModule.GetLives(), 5);
  // A life is restored after half an hour.
  for (const auto& [minutes, lives] : {std::pair(29, 4), std::pair(31, 5)}) {
    player->PlayerData().Lives = 5;
    // Saves the player as being in a level, which is what the next start has to notice.
    player->SavePlayerInSession(true);
    player = &StartAgain(minutes);
    EXPECT_EQ(player->LivesModule.GetLives(), lives) << minutes;
  }
  player = &StartAgain(-60);
  // Pausing runs the check of the clock, which now shows an hour less than at the previous start.
  Game->SetPaused(true);
  EXPECT_EQ(player->PlayerData().History.Game.NumberOfSuspiciousLives, 1) << "the clock was set back";
}
