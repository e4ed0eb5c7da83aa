/*
 * Plays the level files from the data folder with a computer player and checks that they load,
 * end, score and log nothing. The fixture registers the converters and loads the global presets
 * before each test; Import then builds a level from its two files. One test also turns whole plays
 * into text, compares them by seed and reads the packages back.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>

#include "LogLines.h"
#include "level/match3/elements/MatchableTag.h"
#include "level/match3/input/SwapAiResponder.h"
#include "level/match3/stages/StageCommunicator.h"
#include "level/rules/board/KQCellElementFactory.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/modes/FulfillOrdersSessionProfile.h"
#include "level/rules/modes/UnattendedPlay.h"
#include "level/rules/session/KQRequiredLevelDataProfile.h"

namespace {

class Writer : public SessionResponder {
 public:
  KIND(Writer, SessionResponder)
  void RespondToPackageContainer(const std::shared_ptr<BaseUpdatePackage>& container) override {
    // One container gives one line, which lets the test below split the text at line breaks and
    // read the packages one by one.
    Text += WriteJson(*container) + "\n";
  }
  std::string Text;
};

class ShippedLevels : public testing::Test {
 protected:
  ShippedLevels() {
    ProfileParser::AddConverters(KQLevelProfileParser::Instance().MakeConverters());
    // The cast yields null if the import gives nothing or another class, so the tests assert Data
    // before they use it.
    Data = std::dynamic_pointer_cast<KQRequiredLevelDataProfile>(
        KQGlobalProfileParser().Import(Read("Presets/RequiredGlobalPresets.json")));
  }

  // A file that can't be opened gives an empty string, not an error; the failure shows up later as
  // a null profile.
  static std::string Read(const std::string& name) {
    std::ifstream file(std::string(GAME_SOURCE_FOLDER "/data/") + name);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  /// Null if the files can't be read.
  static std::shared_ptr<const KQSessionProfile> Import(const std::string& name) {
    // A level needs two files: Level_01 is read from MiniLevel_01.json and Level_01.json. The
    // small one comes first, because its setup decides how the other is parsed.
    const auto mini =
        ProfileParser::ImportProfile<MiniLevelProfile>(Read("Universes/Levels/Mini" + name + ".json"));
    if (!mini) return nullptr;
    return std::dynamic_pointer_cast<KQSessionProfile>(KQLevelProfileParser::Instance().ImportLevel(
        mini->Setup, Read("Universes/Levels/" + name + ".json")));
  }
  // Has to be called before the play runs, as nobody else answers the player input sequence.
  static void LetTheComputerPlay(LevelSession& session) {
    const auto player = session.AddResponder<SwapAiResponder>();
    player->SequencePlayerInput = KQLevelSession::SequencePlayerInput;
    player->AiLevel = AiResponder::AiLevelToddler;
  }
  /// Every package of a whole play, one tree per line.
  std::string PlayAsText(const std::shared_ptr<const KQSessionProfile>& level, int32_t seed) const {
    // The session, its player and the writer are made anew for each call, so two threads can call
    // this at once. They share just the level and Data, which the play must not change.
    UnattendedPlay play(level, Data, seed);
    LetTheComputerPlay(*play.Session);
    const auto writer = play.Session->AddResponder<Writer>();
    play.Run();
    return writer->Text;
  }

  std::shared_ptr<KQRequiredLevelDataProfile> Data;
};

}  // namespace

TEST_F(ShippedLevels, ArePlayedToTheirEnd) {
  ASSERT_TRUE(Data);
  const auto log = std::make_shared<LogLines>();
  // Collects the log of all the plays; a single line from any level fails the test at the end.
  LogControl::AddTarget(log);
  int levels = 0;
  for (const auto& entry : std::filesystem::directory_iterator(GAME_SOURCE_FOLDER "/data/Universes/Levels")) {
    const std::string name = entry.path().stem().string();
    // The prefix skips the Mini files, which Import reads along with their levels.
    if (!name.starts_with("Level_")) continue;
    SCOPED_TRACE(name);
    ++levels;
    const auto level = Import(name);
    ASSERT_TRUE(level);
    EXPECT_GE(level->Moves, 10);
    EXPECT_TRUE(std::ranges::is_sorted(level->StarGoals)) << "stars in the wrong order";
    if (const auto* orders = dynamic_cast<const FulfillOrdersSessionProfile*>(level.get())) {
      for (const auto& customer : orders->Customers) {
        EXPECT_TRUE(Data->GetElementSetForCustomer(customer->CustomerName)) << customer->CustomerName;
      }
    }
    UnattendedPlay play(level, Data, 1);
    LetTheComputerPlay(*play.Session);
    EXPECT_GT(play.Run().Score, 0);
    EXPECT_TRUE(play.Session->GetCommunicator<StageCommunicator>()->HasGoal());
  }
  // Without this a wrong or empty folder would pass, since the loop would check nothing.
  EXPECT_GE(levels, 15);
  LogControl::RemoveTarget(log);
  EXPECT_THAT(log->Lines, testing::IsEmpty());
}

TEST_F(ShippedLevels, GivePointsForAllThatCanBeCleared) {
  ASSERT_TRUE(Data);
  for (const CellElementPtr& element : KQCellElementFactory().GetAllElements()) {
    if (!element->HasTag<ClearableTag>()) continue;
    EXPECT_GT(Data->ScoreRules.GetClearScoreForElement(*element), 0) << element->ElementId;
  }
}

/// A level of each mode that has shipped levels.
TEST_F(ShippedLevels, RepeatTheirPackagesFromTheSeedWhichReadBack) {
  ASSERT_TRUE(Data);
  for (const char* name : {"Level_01", "Level_03", "Level_05", "Level_10", "Level_12", "Level_16"}) {
    SCOPED_TRACE(name);
    const auto level = Import(name);
    ASSERT_TRUE(level);
    const std::string alone = PlayAsText(level, 1);
    std::string beside;
    // The second play runs with another seed on its own thread while the first is repeated. The
    // repeat matches only if the plays share no random state. The join must come before the
    // comparison reads the other text.
    std::thread other([&] { beside = PlayAsText(level, 2); });
    const std::string again = PlayAsText(level, 1);
    other.join();
    // Compares inside EXPECT_TRUE so that a failure doesn't print two whole plays.
    EXPECT_TRUE(alone == again);
    EXPECT_FALSE(alone == beside);

    // Skips the first package. It contains the level, whose class can't be read back from the text.
    std::istringstream lines(alone.substr(alone.find('\n') + 1));
    const ConverterList converters = KQLevelProfileParser::Instance().MakeConverters(level->GetSetup());
    std::string last;
    // The last line is copied in the loop's step, so after the loop it holds the final package and
    // not the failed read.
    for (std::string line; std::getline(lines, line); last = line) {
      const auto package = ProfileParser::ImportProfileWith<BaseUpdatePackage>(line, converters);
      ASSERT_TRUE(package) << line;
      ASSERT_EQ(WriteJson(*package), line);
    }
    EXPECT_THAT(last, testing::HasSubstr("GameSummaryUpdate"));
  }
}
