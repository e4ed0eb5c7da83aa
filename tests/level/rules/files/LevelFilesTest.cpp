/*
 * Checks how the setup of a level, meaning its mode and whether pieces are pushed, decides what is
 * made for it. The same setup picks the factories for elements, the contents of a default board
 * and the classes into which a level's text is read. The tests therefore go through the shared
 * parser or the board factory with different setups and compare the resulting classes and counts.
 * One test also reads the same weights under two schema versions.
 */
#include <gmock/gmock.h>

#include "level/match3/cascade/CascadePushExtension.h"
#include "level/match3/cascade/GeneratorController.h"
#include "level/match3/elements/LayeredObstacles.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/board/KQCellElementFactory.h"
#include "level/rules/elements/GatherGeneratorController.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/rules/session/KQSessionProfile.h"

namespace {

const KQLevelProfileParser& Parser() {
  return KQLevelProfileParser::Instance();
}

// The mode is the last part of the session id, so "basic" becomes "profile_level_basic".
std::shared_ptr<const KQSessionSetup> MakeSetup(const char* mode, bool isPushEnabled = false) {
  return std::make_shared<KQSessionSetup>(std::string("profile_level_") + mode, isPushEnabled);
}

// Each comparison adds 1 or 0, so the result is the number of cascade generators on all the cells
// together.
int CountGenerators(const BoardProfile& board) {
  int count = 0;
  for (const auto& cell : board.Cells) {
    for (const auto& element : cell->ElementExports)
      count += element->ClassId == "element_cell_cascade-generator";
  }
  return count;
}

}  // namespace

TEST(LevelKinds, HaveTheirOwnElements) {
  struct Case {
    std::shared_ptr<const KQSessionSetup> Setup;
    bool IsPushing;
    bool HasCollectables;
    bool HasController;
  };
  // The last case has no setup. Its factory still makes collectables, but it has no generator
  // controller.
  const Case cases[] = {{MakeSetup("basic"), false, false, true},
                        {MakeSetup("fulfill-orders", true), true, false, true},
                        {MakeSetup("collection"), false, true, true},
                        {nullptr, false, true, false}};
  for (const Case& kind : cases) {
    SCOPED_TRACE(kind.Setup ? kind.Setup->GetDisplayName() : "any");
    const auto factory = Parser().GetFactoryForSessionSetup(kind.Setup.get());
    const auto generator = factory->ElementFactory->Make("element_cell_cascade-generator");
    // The id is the same in each case and only the class behind it changes, so the test has to
    // look at the type.
    EXPECT_EQ(As<PushCascadingElementGenerator>(generator.get()) != nullptr, kind.IsPushing);
    EXPECT_EQ(factory->ElementFactory->Make<UnderlayCollectable>() != nullptr, kind.HasCollectables);
    EXPECT_EQ(factory->ElementBoardFactory->Make("element_board_generator-controller") != nullptr,
              kind.HasController);
  }
}

TEST(DefaultBoard, IsRefilledWherePiecesComeIn) {
  const auto falling = KQBoardFactory::MakeDefaultBoardProfileWithoutInstance(MakeSetup("fulfill-orders"));
  // The 72 cells are 8 rows of 9, and the 9 generators are one for each column, as pieces come in
  // only from the top.
  EXPECT_EQ(falling->Cells.size(), 72u);
  EXPECT_EQ(CountGenerators(*falling), 9);
  ASSERT_EQ(falling->BoardElements.size(), 1u);
  EXPECT_EQ(falling->BoardElements[0]->ShortUniqueId, "default");
  EXPECT_EQ(static_cast<GeneratorControllerProfile&>(*falling->BoardElements[0]).WeightedOptions.size(), 6u);

  const auto pushing = KQBoardFactory::MakeDefaultBoardProfileWithoutInstance(MakeSetup("basic", true));
  // When pieces are pushed they can come in from every side, so the whole border has generators: 2
  // * 9 + 2 * 8 - 4 = 30, with the corners counted once.
  EXPECT_EQ(CountGenerators(*pushing), 30);
  // The generator is the last element of the first cell. This cell is a corner, so it allows two
  // directions where pieces can enter.
  const auto* corner = As<PushElementProfile>(pushing->Cells[0]->ElementExports.back().get());
  ASSERT_TRUE(corner);
  EXPECT_THAT(corner->AllowedGravityDirections, testing::ElementsAre(3, 1));

  const auto gathering = KQBoardFactory::MakeDefaultBoardProfileWithoutInstance(MakeSetup("gather", true));
  ASSERT_EQ(gathering->BoardElements.size(), 1u);
  EXPECT_TRUE(As<GatherGeneratorControllerProfile>(gathering->BoardElements[0].get()));
}

TEST(CarryingDirections, TurnTheirPictures) {
  const auto directions = KQCellElementFactory::MakeCarryingDirections();
  std::vector<float> angles;
  for (const auto& direction : directions) angles.push_back(direction.Angle);
  EXPECT_THAT(angles, testing::ElementsAre(0, 0, 0, 0, 0, 90, 90, 180, 270, 0, 180, 270));
  // Index 5 is the first direction with an angle of 90, so this ties the name to its place in the
  // list.
  EXPECT_EQ(directions[5].Name, "angled-up-left-cc");
  EXPECT_EQ(directions[5].H, 1);
}

TEST(LevelFiles, ChooseElementProfilesByTheirSetup) {
  // Both imports read this same text, so only the setup can make the difference between the two
  // profile classes.
  const std::string text =
      R"({"Board":{"Cells":[{"Position":{"A":0,"B":0},"ElementExports":[)"
      R"({"ClassId":"element_cell_cascade-generator","AllowedGravityDirections":[7]}]}]}})";
  const auto isPushProfile = [&](bool isPushEnabled) {
    const auto level = Parser().ImportLevel(MakeSetup("basic", isPushEnabled), text);
    return As<PushElementProfile>(level->GetBoardProfile()->Cells[0]->ElementExports[0].get()) != nullptr;
  };
  EXPECT_TRUE(isPushProfile(true));
  EXPECT_FALSE(isPushProfile(false));
}

TEST(LevelFiles, OfAnOldVersionGetTheirWeightsConverted) {
  const auto readWeight = [](int version) {
    const auto level = Parser().ImportLevel(
        MakeSetup("basic"),
        fmt::format(R"({{"SchemaVersion":{},"Board":{{"BoardElements":[)"
                    R"({{"ClassId":"element_board_generator-controller","WeightedOptions":)"
                    R"({{"a":{{"Weight":10}},"b":{{"Weight":20}},"c":{{"Weight":30}}}}}}]}}}})",
                    version));
    const auto* generator =
        As<GeneratorControllerProfile>(level->GetBoardProfile()->BoardElements.at(0).get());
    return generator->WeightedOptions.At("c").Weight;
  };
  // Version 0 turns the weight of 30 into 0.6, which isn't its plain share of the sum, 30 / 60 =
  // 0.5. From version 1 on the number is kept as it is written.
  EXPECT_NEAR(readWeight(0), 0.6f, 1e-4f);
  EXPECT_EQ(readWeight(1), 30);
}
