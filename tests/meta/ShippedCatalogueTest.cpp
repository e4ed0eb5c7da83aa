/*
 * Loads the game's real data folder and compares the level ids in the worlds with the level files
 * on disk. The ids are collected node by node, and each must also yield a level profile. The end
 * checks the displayed level numbers and a universe that is cut off at a level.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/TextResources.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "meta/catalogue/UniverseAccessor.h"

// A new level needs an entry in a world and both of its files.
TEST(ShippedCatalogue, HasEveryLevelOnceWithItsFiles) {
  const std::string data = GAME_SOURCE_FOLDER "/data";
  TextResources::SetFolder(data);
  ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
  ProfileParser::AddConverters(KQUniverseLoader::MakeConverters());
  Provided<UniverseAccessor> accessor(nullptr);
  accessor.LoadManager(true, {});
  KQUniverseManager& manager = accessor.GetManager();
  ASSERT_TRUE(manager.GetUniverse());

  std::vector<std::string> listed;
  for (const auto& world : manager.GetUniverse()->Worlds) {
    for (const auto& node : world->GetAllNodes()) {
      for (const std::string& id : node->GetUniqueIds()) {
        SCOPED_TRACE(node->DisplayTitle() + ": " + id);
        listed.push_back(id);
        const auto level = node->GetConnectedLevelByUniqueId(id);
        // Ends the test at once, because the next line uses `level`.
        ASSERT_TRUE(level && level->Setup);
        EXPECT_TRUE(manager.MakeLevelProfile(id, level->Setup));
      }
    }
  }
  std::vector<std::string> files;
  for (const auto& file : std::filesystem::directory_iterator(data + "/Universes/Levels")) {
    const std::string name = file.path().stem().string();
    // "Level_" has six characters, so `Level_abc.json` becomes `abc`.
    if (name.starts_with("Level_")) files.push_back(name.substr(6));
  }
  std::ranges::sort(listed);
  std::ranges::sort(files);
  // Sorted lists are compared, not sets, so an id that is listed twice is also detected.
  EXPECT_EQ(listed, files);

  const auto node = [&](const char* location) {
    return manager.GetLoader().GetNodeByIndex(NodeLocation(std::string(location)));
  };
  EXPECT_EQ(node("main_1_10")->GetDisplayStringForUniqueId(""), "10");
  // Numbers continue in the next world, and the gate after the tenth level isn't counted.
  EXPECT_EQ(node("main_2_1")->GetDisplayStringForUniqueId(""), "11");
  const auto limited = UniverseLimiter("main_1_5_1").LimitedUniverse(manager.GetUniverse());
  ASSERT_EQ(limited->Worlds.size(), 1u);
  // The world ends with the node of the given level, so five nodes remain.
  EXPECT_EQ(limited->Worlds[0]->Nodes.size(), 5u);
}
