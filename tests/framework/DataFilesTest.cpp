/*
 * Parses the .json files below the data folder, so that one with a syntax error fails here with
 * its path.
 */
#include <filesystem>

#include "framework/core/Json.h"
#include "framework/engine/TextResources.h"

TEST(DataFiles, AllParse) {
  int count = 0;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(GAME_SOURCE_FOLDER "/data")) {
    if (entry.path().extension() != ".json") continue;
    ++count;
    const auto text = TextResources::ReadFile(entry.path());
    ASSERT_TRUE(text) << entry.path();
    EXPECT_NO_THROW(ParseJson(*text)) << entry.path();
  }
  // A folder without JSON files would otherwise pass.
  EXPECT_GT(count, 0);
}
