/*
 * Publishes altered game data into a local folder and checks when a running game takes it over and
 * what becomes of data it can't use. Change and OfferNextVersion write altered copies of shipped
 * files to Folder/source, BundlePublisher turns that folder into a bundle in Folder/online, and
 * DLCManager brings the bundle into its local manifest by synchronising and promoting. The source
 * folder collects all alterations, so they have to be complete before publishing. The tests then
 * look at moves, texts, worlds, prices and events, with RunUntil between a step and its check
 * because the work spreads over frames.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "GamePlayer.h"
#include "app/AppComponents.h"
#include "app/level/LevelSceneController.h"
#include "context/KQConstants.h"
#include "engine/StandardParts.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/resources/TextResources.h"
#include "framework/values/TimeUtils.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/StoryMissionService.h"
#include "level/engine/session/LevelSession.h"
#include "level/rules/session/KQSessionProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountData.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "services/content/BundlePublisher.h"
#include "services/content/DLCManager.h"
#include "ui/drawer/DrawerView.h"
#include "ui/store/CoinStorePopup.h"

namespace {

/// Data as a later version of the game could write it: objects with a class id get an additional field, and
/// lists of texts or objects get unknown or null entries.
AnyValue OfNextVersion(const AnyValue& value) {
  // Extra entries go to the end, so the shipped ones keep their index. The first item alone
  // decides the kind of list: ["a", "b"] gains one text, [1, 2] gains nothing, and a list of
  // objects with class ids gains an unknown object and a null.
  if (const auto* list = value.As<AnyValue::List>()) {
    AnyValue::List newer;
    for (const AnyValue& item : *list) newer.push_back(OfNextVersion(item));
    // Has to come before front(), which is undefined for an empty list.
    if (list->empty()) return newer;
    if (list->front().As<std::string>()) newer.push_back("of-the-next-version");
    const auto* first = list->front().As<AnyValue::Map>();
    if (first && first->Contains("ClassId")) {
      // Starts from the unconverted first item and overwrites its direct text members, a textual
      // class id among them. The entry so has familiar keys with unfamiliar values, while numbers
      // and nested values stay as they were.
      AnyValue::Map unknown = *first;
      for (auto& [key, member] : unknown) {
        if (member.As<std::string>()) member = "of-the-next-version";
      }
      newer.push_back(unknown);
    }
    if (first) newer.push_back(AnyValue());
    return newer;
  }
  const auto* map = value.As<AnyValue::Map>();
  if (!map) return value;
  AnyValue::Map newer;
  for (const auto& [key, item] : *map) newer.Set(key, OfNextVersion(item));
  // Added after the members were converted, so the new field isn't extended itself. {"ClassId":
  // "A", "N": 1} keeps both members and gains "OfTheNextVersion" with an object of class
  // "Unknown". A map without a class id gets no additional key.
  if (newer.Contains("ClassId")) newer.Set("OfTheNextVersion", AnyValue::Map{{"ClassId", "Unknown"}});
  return newer;
}

class NewContentTest : public testing::Test, protected GamePlayer {
 protected:
  // Reads the profile held by the running session, so it tells which data that session was started
  // with. Needs a session; -1 means that its profile is of another type.
  int Moves() const {
    const auto level = std::dynamic_pointer_cast<const KQSessionProfile>(
        Scene()->SessionBuilder.GetSession()->GetLevelProfile());
    return level ? level->Moves : -1;
  }
  // The clock offset is static and the variable belongs to the process, so both would otherwise
  // reach the next test in the same process.
  ~NewContentTest() override {
    TimeUtils::DevOffset = 0;
    unsetenv("LC_ALL");
  }
  static DLCManager& Content() { return Services::Need<DLCManager>(); }
  void GoToMap() {
    BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
    // A failed assertion leaves only this helper, not the calling test. That is also why the
    // helpers with assertions return void.
    ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  }
  /// Publishes the selected level with a different number of moves, and a changed text.
  void Offer(int shippedMoves, int moves) {
    // Needs a selected level. Its identifier is kept because the tests select the same level again
    // later, and it is part of the file name: "01" leads to Level_01.json.
    _level = Services::Get<UniverseAccessor>()
                 ->GetManager()
                 .GetSelector()
                 .GetActiveLevelSelection()
                 ->UniqueIdentifier;
    const std::string name = "\"Moves\": ";
    // The shipped number is part of the searched text, so Change fails if the file and the running
    // level disagree. With 16 shipped moves, "Moves": 16 becomes "Moves": 7.
    Change("Universes/Levels/Level_" + _level + ".json", name + std::to_string(shippedMoves),
           name + std::to_string(moves));
    Change("Localizations/English/English.json", "\"LEVEL_ALLCAPS\": \"Level\"",
           "\"LEVEL_ALLCAPS\": \"Stop\"");
    BundlePublisher(Folder / "online").Publish("Level Bundle", Folder / "source");
  }
  /// Adds a shipped file to the published content, with one text replaced.
  void Change(const std::string& file, const std::string& from, const std::string& to) {
    // Reads the shipped file again at each call, so a second change to the same file would discard
    // the first. A file that can't be read counts as empty and fails at the assertion below, which
    // names it.
    std::string text = TextResources::ReadFile("data/" + file).value_or("");
    const size_t at = text.find(from);
    ASSERT_NE(at, text.npos) << file;
    text.replace(at, from.size(), to);
    std::filesystem::create_directories((Folder / "source" / file).parent_path());
    // The temporary stream is closed at the end of the statement, so the file is complete when the
    // publisher reads it.
    std::ofstream(Folder / "source" / file) << text;
  }
  /// Publishes all events, defaults, maps and levels as a later version of the game could write them.
  void OfferNextVersion() {
    // The iterator doesn't descend into subfolders, hence the separate entry for Universes/Levels.
    for (const char* folder : {"LiveOps/Defaults", "LiveOps/Actions", "Universes", "Universes/Levels"}) {
      std::filesystem::create_directories(Folder / "source" / folder);
      for (const auto& file : std::filesystem::directory_iterator(std::string("data/") + folder)) {
        if (file.path().extension() != ".json") continue;
        const std::string text = TextResources::ReadFile(file.path()).value_or("");
        std::ofstream(Folder / "source" / folder / file.path().filename())
            << WriteJson(OfNextVersion(ParseJson(text)));
      }
    }
    BundlePublisher(Folder / "online").Publish("Level Bundle", Folder / "source");
  }
  void Restart() {
    // The options are copied because the engine that holds them is destroyed next, and that
    // happens before its successor is created. The new engine has no scene yet; callers load one.
    EngineOptions options = Game->Options();
    Game.reset();
    Game = std::make_unique<Engine>(std::move(options));
    AddStandardParts(*Game);
    AddAppComponents(Game->GetClasses());
  }
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) Game->RunFrame();
  }
  std::string _level;
};

TEST_F(NewContentTest, ComesAtTheNextVisitToTheMapAndNotIntoALevel) {
  ASSERT_TRUE(StartFirstLevel());
  const int shipped = Moves();
  Offer(shipped, 7);
  // The first synchronisation may have run before the content was published.
  ASSERT_TRUE(RunUntil([&] {
    const DLCManifest* offered = Content().RemoteManifest();
    if (offered && !offered->bundles.empty() && Content().IsReadyToPromote()) return true;
    // Reached while no bundle is offered yet. The check comes first, so the loop ends with the new
    // content ready but not promoted, which leaves the promotion to GoToMap.
    Content().PromoteDLC(nullptr);
    Content().Sync(nullptr);
    return false;
  }));
  ASSERT_TRUE(MakeMove());
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  EXPECT_EQ(Moves(), shipped);

  // No explicit promotion here: entering the map has to do it. The level must then be started
  // again to show the new moves.
  GoToMap();
  EXPECT_EQ(Content().GetPromotionStatus(), DLCManager::DLCStatusSynced);
  EXPECT_EQ(LocalizationManager::Instance->Localize("LEVEL_ALLCAPS"), "Stop");
  SelectLevel(_level);
  ASSERT_TRUE(StartLevel());
  EXPECT_EQ(Moves(), 7);
}

// BundlePublisher doesn't validate the content.
TEST_F(NewContentTest, ThatCannotBeUsedIsReplacedByTheShippedFiles) {
  // The text stops before the closing brace, so it matches the start of the first gate node.
  // addLevel puts a whole level node in front and repeats that start, which keeps the rest of the
  // file valid JSON.
  const std::string levels = "Universes/Levels/", nextNode = R"({"ClassId": "node_gate")";
  const auto addLevel = [&](const std::string& id) {
    return R"({"ClassId": "node_level", "UniqueIdentifer": ")" + id + "\"}, " + nextNode;
  };
  // A text where a number belongs makes this file unusable, and the shipped 16 moves are expected
  // below.
  Change("Universes/Levels/Level_01.json", R"("Moves": 16)", R"("Moves": "21")");
  // Puts a digit in front of the shipped number, so 20 would become 120. This file stays usable,
  // and more than 100 moves prove that it was taken.
  Change("Universes/Levels/Level_02.json", R"("Moves": )", R"("Moves": 1)");
  Change("LiveOps/Defaults/Defaults_Store-Soft-ExtraMoves.json", R"("CostAmount": 50)",
         R"("CostAmount": "50")");
  Change("Universes/World_sunny-pier.json", nextNode, addLevel("missing"));
  // Adds a twelfth node to a world whose map has eleven places.
  Change("Universes/World_berry-hills.json", nextNode, addLevel("new"));
  // Gives the node "new" real level files, so that its missing place on the map remains the reason
  // to reject the world. The target folder exists since the first Change.
  for (const char* kind : {"Level_", "MiniLevel_"}) {
    std::filesystem::copy("data/" + levels + kind + "03.json",
                          Folder / "source" / (levels + kind + "new.json"));
  }
  std::filesystem::create_directories(Folder / "source/Localizations/English");
  std::ofstream(Folder / "source/Localizations/English/English.json") << R"({"NEW_TEXT": "New"})";
  BundlePublisher(Folder / "online").Publish("Level Bundle", Folder / "source");
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] {
    if (IsOnMap() && Content().IsReadyToPromote()) Content().PromoteDLC(nullptr);
    return IsOnMap() && !Content().LocalManifest().bundles.empty();
  }));
  // Enters the map once more, now with the promoted content.
  GoToMap();

  EXPECT_EQ(LocalizationManager::Instance->Localize("NEW_TEXT"), "New");
  EXPECT_EQ(LocalizationManager::Instance->Localize("LEVEL_ALLCAPS"), "Level");
  for (const auto& world : Services::Need<UniverseAccessor>().GetManager().GetUniverse()->Worlds) {
    if (world->UniqueIdentifier == "sunny-pier" || world->UniqueIdentifier == "berry-hills") {
      EXPECT_EQ(world->Nodes.size(), 11) << world->UniqueIdentifier;
    }
  }
  const auto offer = Services::Need<StoreManager>().GetExtraMoves(1, {});
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->GetCoinCost(), 50);
  SelectLevel("01");
  ASSERT_TRUE(StartLevel());
  EXPECT_EQ(Moves(), 16);
  GoToMap();
  SelectLevel("02");
  ASSERT_TRUE(StartLevel());
  EXPECT_GT(Moves(), 100) << "a good file of the same bundle";
}

TEST_F(NewContentTest, IsThereAfterAnAbsenceOfHalfAnHour) {
  ASSERT_TRUE(StartFirstLevel());
  Offer(Moves(), 7);
  GoToMap();
  // The clock is moved while the game is paused, so resuming looks like a return after that many
  // minutes. The offsets add up to 59 minutes, yet the absences count separately: 29 are too few,
  // 30 are enough.
  const auto comeBackAfter = [&](int minutes) {
    Game->SetPaused(true);
    TimeUtils::DevOffset += minutes * TimeUtils::MILLISECONDS_IN_A_MIN;
    Game->SetPaused(false);
    return RunUntil([&] { return IsOnMap(); });
  };
  const auto isNew = [] { return LocalizationManager::Instance->Localize("LEVEL_ALLCAPS") == "Stop"; };
  EXPECT_TRUE(comeBackAfter(29));
  EXPECT_FALSE(isNew());
  EXPECT_TRUE(comeBackAfter(30));
  EXPECT_TRUE(RunUntil(isNew));
}

TEST_F(NewContentTest, MayBeTheTextsInTheLanguageOfTheDevice) {
  std::filesystem::create_directories(Folder / "source/Localizations/French");
  std::ofstream(Folder / "source/Localizations/French/French.json") << R"({"LEVEL_ALLCAPS": "Niveau"})";
  BundlePublisher(Folder / "online").Publish("Level Bundle", Folder / "source");
  // Set before the map is loaded. The region CA plays no part in the folder name, which is just
  // French.
  setenv("LC_ALL", "fr_CA.UTF-8", 1);
  const auto isFrench = [] { return LocalizationManager::Instance->Localize("LEVEL_ALLCAPS") == "Niveau"; };
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] {
    if (IsOnMap() && Content().IsReadyToPromote()) Content().PromoteDLC(nullptr);
    return IsOnMap() && !Content().LocalManifest().bundles.empty();
  }));
  EXPECT_TRUE(isFrench());
  // A new engine has to find the installed French text again without another promotion.
  Restart();
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  EXPECT_TRUE(isFrench());
}

TEST_F(NewContentTest, OpensAnEventOnlyWithItsBox) {
  // These two changes belong together: the gift now names "picnic", and the other file supplies a
  // box of that name.
  Change("LiveOps/Actions/beach-gift.json", R"("Id": "coin")", R"("Id": "picnic")");
  Change("LiveOps/Defaults/Defaults_MysteryBoxes-Custom.json", "first_diamond", "picnic");
  // Publishes the same source for the given content version and repeats promoting and
  // synchronising until the local manifest holds exactly the expected number of bundles.
  const auto install = [&](int version, size_t bundles) {
    BundlePublisher(Folder / "online", version).Publish("Gift", Folder / "source");
    ASSERT_TRUE(RunUntil([&] {
      Content().PromoteDLC(nullptr);
      Content().Sync(nullptr);
      return Content().LocalManifest().bundles.size() == bundles;
    }));
    GoToMap();
  };
  const auto isOpen = [] { return !Services::Need<LiveOpsManager>().GetActiveEvents().empty(); };
  // Looks up the player at each call, so it can be used before and after Restart.
  const auto running = [] { return &Services::Need<PlayerManager>().PlayerData().LiveOpsData.ActiveEvents; };
  ASSERT_TRUE(StartFirstLevel());
  // The box is only for the next version of the game, in which the player has started the event.
  install(KQConstants::DlcConstants::DlcVersion + 1, 1);
  const auto event = std::make_shared<LiveOpsEventData>();
  event->Key = "Default_beach-gift";
  event->PersonalStartTime = TimeUtils::GetTimeNowInMilliseconds();
  running()->Set("beach-gift", event);
  // The next start takes a life unless an event makes them free, and therefore reads events early.
  Services::Need<PlayerManager>().SavePlayerInSession(true);
  // Has to happen before Restart, as the started event must outlive the engine.
  Services::Need<AccountManager>().SaveNow();
  Restart();
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  // The event stays closed without its box, but the player's progress in it must not be dropped.
  EXPECT_FALSE(isOpen());
  EXPECT_TRUE(running()->Contains("beach-gift"));

  install(KQConstants::DlcConstants::DlcVersion, 2);
  EXPECT_TRUE(isOpen());
}

TEST_F(NewContentTest, OfANewerGameStopsNoOlderOne) {
  OfferNextVersion();
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] {
    if (IsOnMap() && Content().IsReadyToPromote()) Content().PromoteDLC(nullptr);
    return IsOnMap() && !Content().LocalManifest().bundles.empty();
  }));

  // The first start with the promoted data, so loading at startup meets the unknown entries too.
  Restart();
  ASSERT_TRUE(StartFirstLevel());
  ASSERT_TRUE(MakeMove());
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  GoToMap();

  KnowsTutorials = false;
  Services::Need<PlayerManager>().PlayerData().TutorialProgress.Clear();
  Services::Need<LiveOpsManager>().Queue({"Default_beach-gift_gift", ""});
  GoToMap();
  // No expectation follows these frames; the test is that the game gets through them with the
  // queued gift and without tutorial progress.
  Run(300);
  KnowsTutorials = true;
  Services::Need<IStoreUIController>().OpenCoinStore("test");
  ASSERT_TRUE(RunUntil([&] { return Game->FindComponent<CoinStorePopup>(); }));
  // Unknown entries may be skipped, but they must not take the known products with them.
  EXPECT_GT(Services::Need<StoreManager>().GetCurrentStore().GetAllProducts().size(), 10u);
  Run(60);
  auto& deliveries = Services::Need<StoryMissionService>();
  Services::Need<PlayerManager>().PlayerData().StoryMissionSave.SystemIsAlreadyUnlocked = true;
  ASSERT_TRUE(RunUntil([&] { return deliveries.GetActiveChainMission(); }));
  Game->FindComponent<DrawerView>()->ChangeWindowViewState(NavigatorViewOptionKeys::Deliveries);
  Run(300);
}

}  // namespace
