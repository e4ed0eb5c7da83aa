/*
 * Instantiates shipped templates and checks that pictures and border meshes can be found in them.
 * The fixture replaces the engine of its base class with one that has the shipped data and the
 * component classes of the level. The tests also expect an empty log, so a resource that is
 * missing with a message is noticed even if no check asks for it.
 */
#include "ShippedData.h"
#include "engine/EngineFixture.h"
#include "engine/StandardParts.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "level/view/LevelViewComponents.h"
#include "level/view/board/BorderedGrid.h"
#include "level/view/content/CellElementContent.h"
#include "presentation/PresentationComponents.h"
#include "presentation/scenes/BaseSceneContentLoader.h"

class TestScene : public BaseSceneContentLoader {
 public:
  const char* GetClassName() const override { return "TestScene"; }
};

/// An engine with the shipped data.
class LevelContent : public EngineTest {
 protected:
  LevelContent() {
    // Destroys the first engine before the second is built; the assignment alone would have both
    // alive for a moment.
    Game.reset();
    Game = std::make_unique<Engine>(WithShippedData(0.1f, Folder / "kept"));
    AddStandardParts(*Game);
    AddPresentationComponents(Game->GetClasses());
    AddLevelViewComponents(Game->GetClasses());
  }
  EngineObject& Make(const char* name) {
    return Game->GetResources().Load<ObjectTemplate>(name)->Instantiate();
  }
};

TEST_F(LevelContent, OneAccessorFindsWhatIsLoaded) {
  // The packs only load in a scene, which checks their progress each frame.
  Game->Create("scene").AddComponent<TestScene>();
  Make("level/content");
  ContentAccessor* first = ContentAccessor::Instance();
  // The second instance has to give way: the first stays the answer of Instance, and after some
  // frames it is the only one left.
  Make("level/content");
  Game->Run(3);
  EXPECT_EQ(ContentAccessor::Instance(), first);
  EXPECT_EQ(Game->FindComponents<ContentAccessor>().size(), 1u);

  auto* images = first->GetContent<DisplayCellElementContent>();
  ASSERT_TRUE(images);
  // An element without a picture gives an empty name instead of a null access.
  const auto image = [&](const char* key) {
    const auto sprite = images->GetSpriteForElementSet(ElementSet::MakeFromKey(key));
    return sprite ? sprite->ResourceName : "";
  };
  EXPECT_EQ(image("element_cell_tile!match_RED"), "board/piece-red");
  EXPECT_EQ(image("element_cell_powerup_color-clear!match_RED"), "powerups/color-clear");
  EXPECT_EQ(image("element_cell_nothing"), "");
  // The first line is read only if the check fails, so an empty log is never indexed.
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines[0];
}

TEST_F(LevelContent, TheBorderHasAPieceForEverySideAndCorner) {
  SquareBorderedGridCreationSetup setup;
  setup.Borders = Game->GetResources().Load<ObjectTemplate>("level/board-border");
  setup.MakeBorderMeshes();
  // Directions are numbered around the cell from 0 to 7, with sides at the odd numbers and corners
  // at the even ones.
  for (const int side : {1, 3, 5, 7}) EXPECT_TRUE(setup.GetMeshBorderForDirection(side).Mesh) << side;
  for (const int corner : {0, 2, 4, 6}) EXPECT_TRUE(setup.GetMeshCornerForDirection(corner).Mesh) << corner;
  EXPECT_NE(setup.GetMeshMiddle({0, 0}).Mesh, setup.GetMeshMiddle({0, 1}).Mesh);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines[0];
}
