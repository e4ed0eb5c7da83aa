#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "level/match3/input/SwapAiResponder.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

namespace {

std::string ReadData(const std::string& name) {
  std::ifstream file(std::string(GAME_SOURCE_FOLDER "/data/") + name);
  return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

TEST(ShippedLevels, ArePlayedToTheirEnd) {
  ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
  const auto data = std::dynamic_pointer_cast<KQRequiredLevelDataProfile>(
      KQGlobalProfileParser().Import(ReadData("Presets/RequiredGlobalPresets.json")));
  ASSERT_TRUE(data);
  int levels = 0;
  for (const auto& entry : std::filesystem::directory_iterator(GAME_SOURCE_FOLDER "/data/Universes/Levels")) {
    const std::string name = entry.path().stem().string();
    if (!name.starts_with("Level_")) continue;
    SCOPED_TRACE(name);
    ++levels;
    const auto mini =
        ProfileParser::ImportProfile<MiniLevelProfile>(ReadData("Universes/Levels/Mini" + name + ".json"));
    ASSERT_TRUE(mini);
    const auto level =
        std::dynamic_pointer_cast<KQSessionProfile>(KQLevelProfileParser::Instance().ImportLevel(
            mini->Setup, ReadData("Universes/Levels/" + name + ".json")));
    ASSERT_TRUE(level);
    if (const auto* orders = dynamic_cast<const FulfillOrdersSessionProfile*>(level.get())) {
      EXPECT_FALSE(orders->Customers.empty());
      for (const auto& customer : orders->Customers) {
        EXPECT_TRUE(data->GetElementSetForCustomer(customer->CustomerName)) << customer->CustomerName;
      }
    }
    UnattendedPlay play(level, data, 1);
    const auto player = play.Session->AddResponder<SwapAiResponder>();
    player->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
    player->AiLevel = AiResponder::AiLevelToddler;
    EXPECT_GT(play.Run().Score, 0);
  }
  EXPECT_GE(levels, 15);
}
