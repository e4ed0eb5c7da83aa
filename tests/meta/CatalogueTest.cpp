/*
 * Checks how places on the map are named and ordered, how boosters are locked, and how the
 * catalogue of universes, worlds and levels is loaded. The fixture writes a small catalogue as
 * JSON files, and Load reads it through a background runner while the test runs frames. Nothing is
 * read before Load, so a test can first replace or remove files or put downloaded content in front
 * of them. Later tests load the catalogue a second time and check that the one in use is replaced
 * as a whole or not at all.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "TestFolder.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/KQProfileLoader.h"
#include "framework/resources/TextResources.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/threading/BaseTaskQueueRunner.h"
#include "level/rules/boosters/BoosterUnlockRequirementsAccessor.h"
#include "meta/catalogue/LevelBoosterLocks.h"
#include "meta/catalogue/UniverseAccessor.h"

TEST(NodeLocation, IsNamedByAText) {
  // Three parts are universe, world and level. With four parts, the third one names a side path
  // such as a shop.
  for (const char* text : {"main_3_12", "main_2_shop_1", "u-8225_1_1"}) {
    EXPECT_EQ(NodeLocation(std::string(text)).Export(), text);
  }
  EXPECT_EQ(NodeLocation(std::string("main_2_shop_1")), NodeLocation("main", 2, "shop", 1));
  // A wrong number of parts gives the empty location instead of an error.
  for (const char* text : {"", "main", "main_3", "a_b_c_d_e"}) {
    EXPECT_EQ(NodeLocation(std::string(text)), NodeLocation()) << text;
  }
  // The number of parts is right here, but the world is no number, and that throws. Callers that
  // read texts from elsewhere have to expect it.
  EXPECT_THROW(NodeLocation(std::string("main_x_3")), std::invalid_argument);
  // A level's location has one more number than its node's. "main_3_12_1" is therefore level 1 of
  // node 12 and not a node on a path called "12".
  EXPECT_EQ(LevelLocation("main_3_12_1"), LevelLocation(NodeLocation("main", 3, "", 12), 1));
  EXPECT_EQ(LevelLocation("main"), LevelLocation());
  EXPECT_EQ(LevelLocation("main_2_shop_1_2").Export(), "main_2_shop_1_2");

  // The whole text is compared, so the names and the order of the fields are fixed, and an empty
  // path is written as well.
  const auto stored = WriteJson(NodeLocation("main", 3, "", 7));
  EXPECT_EQ(stored, R"({"Level":7,"World":3,"Universe":"main","Path":""})");
}

TEST(NodeLocation, SortsAsThePlayerTravels) {
  // Universe, world, path and number count in this order. Upper and lower case are equal: "a" with
  // "shop" 1 comes before "A" with "SHOP" 2. Numbers compare as numbers, so 2 comes before 10, and
  // the main path comes before a shop.
  const std::vector<NodeLocation> sorted = {{"A", 1, "", 2},     {"a", 1, "", 10}, {"a", 1, "shop", 1},
                                            {"A", 1, "SHOP", 2}, {"a", 2, "", 1},  {"b", 1, "", 1}};
  for (size_t i = 0; i < sorted.size(); ++i) {
    // Compares each pair in both directions. An entry compared with itself must be neither smaller
    // nor greater.
    for (size_t j = 0; j < sorted.size(); ++j) {
      EXPECT_EQ(sorted[i].CompareTo(sorted[j]) < 0, i < j) << i << " " << j;
      EXPECT_EQ(sorted[i].CompareTo(sorted[j]) > 0, i > j) << i << " " << j;
    }
  }
}

TEST(LevelBoosters, AreLockedByTheLevelAndByTheNumberOfTheNode) {
  class Progress : public IBoosterUnlockProgress {
   public:
    int GetLevelUnlockForBooster(const std::string& id) const override {
      // With the node's number 7 below, one booster is exactly reached and the other is one level
      // short.
      return id == "booster_tile-pop" ? 8 : 7;
    }
    // The player is already past both unlock levels. The locks below must follow the number of the
    // node that is played, not this one.
    std::string GetAnalyticsNumberForHighestAchievedNode() const override { return "20"; }
    bool KnowsPlace(const BoosterLevelPlace&) const override { return true; }
  };
  const Progress progress;
  const BoosterUnlockRequirementsAccessor locks(progress);
  LevelNodeProfile node;
  node.LevelIdentifier = "a";
  node.DisplayNumber = 7;
  KQMiniLevelProfile level;
  level.UniqueIdentifier = "a";
  level.LockedPreBoosters = {"booster_color-clear"};
  // The level's own list locks this booster, although its unlock level 7 has been reached.
  EXPECT_EQ(GetLockedPreBoosters(locks, &node, &level), level.LockedPreBoosters);
  // The level doesn't list this one. It is locked because it needs 8 and the node has 7.
  EXPECT_EQ(GetLockedMidBoosters(locks, &node, &level), std::vector<std::string>{"booster_tile-pop"});
  // Without a node nothing is locked, not even what the level lists.
  EXPECT_TRUE(GetLockedPreBoosters(locks, nullptr, &level).empty());
}

namespace {

/// Two small worlds with all kinds of nodes.
class CatalogueTest : public testing::Test {
 protected:
  // The members exist before this body runs, so Accessor is created while the folder is still
  // empty. It works because the files are read later, in Load.
  CatalogueTest() {
    std::filesystem::create_directories(Folder / "Universes/Levels");
    // "other" has no file of its own and must be left out when the universes are loaded.
    Write("UniverseKey", R"({"Ids": ["main", "other"], "NextPackNumber": 4})");
    Write("Universe_main",
          R"({"ClassId": "universe", "Id": "main", "WorldUniqueIds": ["w1", "w2"], "InBuild": true})");
    Write("World_w1", R"({"ClassId": "world", "UniqueIdentifier": "w1", "Nodes": [
      {"ClassId": "node_level", "UniqueIdentifer": "a"},
      {"ClassId": "node_gate", "UniqueIdentifiers": ["b1", "b2", "b3"]},
      {"ClassId": "node_level", "UniqueIdentifer": "c"}]})");
    Write("World_w2", R"({"ClassId": "world", "UniqueIdentifier": "w2", "ThemeName": "pier",
      "Nodes": [{"ClassId": "node_gate", "UniqueIdentifiers": ["e1"]}, {"ClassId": "node_level", "UniqueIdentifer": "d"}],
      "Shops": [{"ClassId": "node_shop", "LevelIdentifiers": ["s1", "s2"], "NumberOfStarsNeededToUnlock": 5},
                {"ClassId": "node_shop", "LevelIdentifiers": ["s3"]}]})");
    // All levels are marked as hard, which the test of the hard level indicator relies on.
    for (const char* id : {"a", "b1", "b2", "b3", "c", "d", "e1", "s1", "s2", "s3"}) {
      Write(std::string("Levels/MiniLevel_") + id,
            std::string(R"({"ClassId": "mini", "UniqueIdentifier": ")") + id + R"(", "IsHardLevel": true})");
    }
    TextResources::SetFolder(Folder);
    ProfileParser::AddConverters(KQUniverseLoader::MakeConverters());
  }

  void Write(const std::string& name, const std::string& text) {
    std::ofstream(Folder / "Universes" / (name + ".json")) << text;
  }
  /// Runs frames until the flag is set. Returns false after a timeout.
  bool Wait(const bool& isDone) {
    for (int i = 0; i < 60000 && !isDone; ++i) {
      Frames.Update(0.01f);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return isDone;
  }
  // The callback has to arrive on the main thread, although the work goes through the background
  // runner. A failing ASSERT leaves this method but not the test that called it.
  void Load() {
    bool isDone = false;
    Accessor.LoadManager(false, [&] {
      EXPECT_TRUE(BaseTaskQueueRunner::IsMainThread());
      isDone = true;
    });
    ASSERT_TRUE(Wait(isDone));
  }
  // Returns null for a place that the loaded map doesn't have.
  std::shared_ptr<NodeProfile> Node(const char* location) {
    return Accessor.GetManager().GetLoader().GetNodeByIndex(NodeLocation(std::string(location)));
  }

  const std::filesystem::path Folder = MakeTestFolder();
  // Declared before Accessor, so the frames outlive the accessor whose callbacks they run.
  BaseTaskQueueRunner Frames;
  Provided<UniverseAccessor> Accessor{std::make_shared<BackgroundThreadRunner>("Test")};
};

}  // namespace

TEST_F(CatalogueTest, NumbersWhatItLoads) {
  Load();
  KQUniverseManager& manager = Accessor.GetManager();
  const UniverseLoader& loader = manager.GetLoader();
  EXPECT_EQ(manager.GetKey().NextPackNumber, 4);
  // The key names two universes, but one of them has no file.
  EXPECT_EQ(loader.GetAllUniverses().size(), 1u);

  // Gates don't advance the level numbers.
  ASSERT_TRUE(Node("main_1_3") && Node("main_2_2") && Node("main_2_shop_2"));
  // "a" is level 1, and "c" is level 2 although it is the third node. In the next world "d"
  // follows a gate and is level 3.
  EXPECT_EQ(Node("main_1_3")->DisplayNumber, 2);
  EXPECT_EQ(Node("main_2_2")->DisplayNumber, 3);
  // The second world has two nodes on its main path. Its shops don't count as further ones.
  EXPECT_EQ(Node("main_2_3"), nullptr);
  // A gate's level is named by the number of the last level before it and its own position: "b2"
  // is second after level 1.
  EXPECT_EQ(Node("main_1_2")->GetAnalyticsIdForUniqueId("b2"), "1.2");
  EXPECT_EQ(Node("main_2_1")->GetAnalyticsIdForUniqueId("e1"), "2.1");
  EXPECT_EQ(KQUniverseManager::GetAnalyticsNumberForLevel(Node("main_1_2").get(), 2), "1.2");
  // The second number runs on through the shops of a world. The first shop takes 1 and 2, so "s3"
  // in the second shop gets 3.
  EXPECT_EQ(Node("main_2_shop_1")->GetAnalyticsIdForUniqueId("s2"), "2.2");
  EXPECT_EQ(Node("main_2_shop_2")->GetAnalyticsIdForUniqueId("s3"), "2.3");

  // The way leads from the last node of a world to the first one of the next world.
  EXPECT_EQ(loader.GetNextNodeAfter(Node("main_1_3")), Node("main_2_1"));
  // The very last node has no successor and is returned itself, so callers can't use null to
  // detect the end.
  EXPECT_EQ(loader.GetNextNodeAfter(Node("main_2_2")), Node("main_2_2"));
  EXPECT_EQ(loader.GetHighestLevelInUniverse(nullptr), NodeLocation("main", 2, "", 2));
  EXPECT_EQ(manager.GetLocationForLevelIdentifier("s2"), LevelLocation("main_2_shop_1_2"));
  // Display number 3 is found at node 2 of the second world, because the gate before it has no
  // number.
  EXPECT_EQ(manager.GetLocationForDisplayNumber("main", 3), LevelLocation("main_2_2_1"));

  // The limit is the gate of the second world, so "d" behind it drops out. The gate and the two
  // shops remain, which makes three nodes.
  UniverseLimiter limiter("main_2_1_1");
  const auto limited = limiter.LimitedUniverse(manager.GetUniverse());
  EXPECT_EQ(limited->Worlds[1]->GetAllNodes().size(), 3u);
  // The limiter works on a copy. The loaded universe still has its four nodes.
  EXPECT_EQ(manager.GetUniverse()->Worlds[1]->GetAllNodes().size(), 4u);
  EXPECT_EQ(limited->Worlds[1]->FindNodeByIdAndPath(1, "shop")->DisplayTitle(),
            "Universe main - World 2 - Shop 1");
}

TEST_F(CatalogueTest, ReadsTheLevelsOfAWorldWhenItIsShown) {
  Load();
  KQUniverseManager& manager = Accessor.GetManager();
  const auto world = manager.GetUniverse()->Worlds[1];
  // Loading the catalogue reads the worlds but none of their levels.
  EXPECT_TRUE(manager.GetLoader().GetAllMiniLevelProfiles().empty());
  // The first load and a forced reload both finish later, in a frame. The count stays at the
  // world's five levels, so a reload adds no duplicates.
  for (const bool reload : {false, true}) {
    bool isDone = false;
    manager.LoadWorldAsync(
        world, [&] { isDone = true; }, reload);
    EXPECT_FALSE(isDone);
    ASSERT_TRUE(Wait(isDone));
    EXPECT_EQ(manager.GetLoader().GetAllMiniLevelProfiles().size(), 5u);
  }
  // The world is loaded and no reload is requested, so the callback runs before the call returns.
  bool isDone = false;
  manager.LoadWorldAsync(
      world, [&] { isDone = true; }, false);
  EXPECT_TRUE(isDone);

  // Works at once because the levels of this world have been read above.
  const auto selection =
      manager.SelectLevel(Node("main_2_shop_1"), "s2", std::make_shared<SessionSetup>("x"));
  ASSERT_TRUE(selection->Mini());
  EXPECT_TRUE(Accessor.ShouldShowHardLevelIndicator(
      dynamic_cast<KQMiniLevelProfile*>(selection->Mini().get()), true));
  EXPECT_EQ(manager.GetSelector().GetActiveLevelSelection(), selection);
  // Once an override is set, the earlier selection no longer counts as the active one.
  manager.GetSelector().OverrideInGameSelection("preview");
  EXPECT_EQ(manager.GetSelector().GetActiveLevelSelection(), nullptr);
}

TEST_F(CatalogueTest, LeavesOutEntriesThatAreNoNodes) {
  // Replaces the fixture's first world before it is read. The null and the unknown ClassId must be
  // dropped without taking the valid node along.
  Write("World_w1", R"({"ClassId": "world", "UniqueIdentifier": "w1",
    "Nodes": [null, {"ClassId": "node_level", "UniqueIdentifer": "a"}], "Shops": [{"ClassId": "kiosk"}]})");
  Load();
  EXPECT_EQ(Accessor.GetManager().GetUniverse()->Worlds[0]->GetAllNodes().size(), 1u);
  // The first world now has one level, so "d" moves from 3 to 2.
  EXPECT_EQ(Node("main_2_2")->DisplayNumber, 2);
}

TEST_F(CatalogueTest, AReloadChangesTheCatalogueInOneStep) {
  Load();
  // Holding on to the old universe keeps its address in use, so a new universe can't be mistaken
  // for it below.
  const auto before = Accessor.GetManager().GetUniverse();
  bool isDone = false;
  Accessor.ApplyDownloadedContent(true, [&] { isDone = true; });
  // Looks at the catalogue before every frame. Until the callback has run, the old universe must
  // be in place, complete with both worlds.
  while (!isDone) {
    const auto universe = Accessor.GetManager().GetUniverse();
    EXPECT_EQ(universe, before);
    EXPECT_EQ(universe->Worlds.size(), 2u);
    Frames.Update(0.01f);
  }
  EXPECT_NE(Accessor.GetManager().GetUniverse(), before);
  EXPECT_EQ(Node("main_2_2")->DisplayNumber, 3);
}

TEST_F(CatalogueTest, ABrokenDownloadTakesNothingAway) {
  /// Downloaded content with a truncated world file.
  class Broken : public IDownloadedContent {
   public:
    // The loader has one place for downloads. The constructor takes it and the destructor clears
    // it, so two such objects must not overlap.
    Broken() { KQProfileLoader::Downloads = this; }
    ~Broken() { KQProfileLoader::Downloads = nullptr; }
    // Returning nothing for the other paths makes the loader use the shipped files.
    std::optional<std::string> LoadContent(const std::string& path) override {
      if (path.ends_with("World_w2.json")) return R"({"ClassId": "world", "Nodes": [)";
      return std::nullopt;
    }
  };
  {
    const Broken atStart;
    Load();
  }
  EXPECT_TRUE(Node("main_1_1") && Node("main_2_2")) << "the shipped map";
  // The reload must keep this very object, not merely an equal one.
  const auto before = Accessor.GetManager().GetUniverse();
  const Broken later;
  bool isDone = false;
  Accessor.ApplyDownloadedContent(true, [&] { isDone = true; });
  ASSERT_TRUE(Wait(isDone));
  EXPECT_EQ(Accessor.GetManager().GetUniverse(), before);
}

TEST_F(CatalogueTest, AWorldOfANewerGameIsLeftOut) {
  /// Downloaded content with a changed first world, and a third world whose file is missing.
  class Newer : public IDownloadedContent {
   public:
    Newer() { KQProfileLoader::Downloads = this; }
    ~Newer() { KQProfileLoader::Downloads = nullptr; }
    std::optional<std::string> LoadContent(const std::string& path) override {
      if (path.ends_with("Universe_main.json")) {
        // The third world can't be found, and the fourth entry names the first world again. Both
        // have to go.
        return R"({"ClassId": "universe", "Id": "main", "WorldUniqueIds": ["w1", "w2", "w3", "w1"]})";
      }
      if (!path.ends_with("World_w1.json")) return std::nullopt;
      return R"({"ClassId": "world", "UniqueIdentifier": "w1", "Nodes": [
        {"ClassId": "node_gate", "UniqueIdentifiers": ["b1"]}, {"ClassId": "node_level", "UniqueIdentifer": "a"}]})";
    }
  };
  const Newer content;
  Load();
  const auto universe = Accessor.GetManager().GetUniverse();
  // A world's number is its position in the list. If the third were skipped, the entry after it
  // would become world 3 instead of 4, so the list ends before the gap.
  ASSERT_EQ(universe->Worlds.size(), 2u) << "the last one would have a wrong number";
  // Two nodes instead of the shipped three show that the downloaded file of this world was used.
  EXPECT_EQ(universe->Worlds[0]->Nodes.size(), 2u);
  EXPECT_TRUE(Node("main_2_2"));
}

TEST_F(CatalogueTest, AMissingFileLeavesTheRestInOrder) {
  std::filesystem::remove(Folder / "Universes/World_w1.json");
  Load();
  // The second world still has its file, but it would move up to number 1. Hence no world is left.
  EXPECT_TRUE(Accessor.GetManager().GetUniverse()->Worlds.empty());
  // A level's id must never refer to a file outside its folder.
  bool isDone = false;
  Accessor.GetManager().MakeLevelProfileAsync("../../UniverseKey", std::make_shared<SessionSetup>("x"),
                                              [&](const std::shared_ptr<LevelProfile>& level) {
                                                EXPECT_FALSE(level);
                                                isDone = true;
                                              });
  // The id is refused before the call returns, so no frames have to run.
  EXPECT_TRUE(isDone);
}
