/*
 * Tests a board view on a small text board, with element views that load no pictures, so that
 * placement, reuse of views and the bookkeeping of elements can be checked alone. The fixture
 * makes the rules board first, then the view, and fills the view from the creation package of the
 * rules board. The tests call the view's own methods to form, transform and delete elements and
 * look the results up by unique id or by cell. Animations only advance while the engine runs,
 * hence the runs between a call and its check.
 */
#include <gmock/gmock.h>

#include "engine/EngineFixture.h"
#include "engine/core/ComponentClasses.h"
#include "engine/utilities/EngineObjectPool.h"
#include "level/TextBoard.h"
#include "level/view/board/BoardView.h"

namespace {

// Loading and fading do nothing here; the rest of the behaviour is that of CellElementView.
class TestElementView : public CellElementView {
 public:
  static constexpr const char* ClassName = "TestElementView";
  void LoadAsset(const CellElementPtr&) override {}
  void SetAlpha(float) override {}
};

class TestBoardView : public BoardView {
 public:
  // The tests expect a cell length of 0.58 from this, a hundredth of the value.
  float GetCellSizeMultiplier() const override { return 58; }
  bool DoesViewRespondToPackage(const BaseUpdatePackage&) const override { return false; }
  bool DoUpdateOnView(const WatcherPtr&) override { return false; }
  bool DoesBlockReadyForStart() const override { return true; }
  void DoAwakeSetup() override {
    // The template sets these in the game.
    BoardContainer = &GetEngine().Create("cells", &Object()).GetTransform();
    ElementContainer = &GetEngine().Create("elements", &Object());
    EngineObject& example = GetEngine().Create("example");
    example.AddComponent<TestElementView>();
    PrefabElementView = ObjectTemplate::Capture(example);
    // Comes last, so that the base class finds the containers and the prefab in place.
    BoardView::DoAwakeSetup();
  }
};

}  // namespace

class BoardViewTest : public EngineTest {
 protected:
  // Rows count from the bottom: row 0 is "B Y" with a gap in column 1, and row 1 is "RG#". That
  // makes five cells in a field 3 wide and 2 high.
  BoardViewTest() : Source({"RG#", "B Y"}), Board(MakeView()) {
    Board.Initialize(Source.Factory, Point(3, 2));
    Board.CreateBoard(*Source.Board.MakeBoardCreationPackage());
  }
  TestBoardView& MakeView() {
    // Registered before the board component exists, because its setup builds an example object
    // with this class.
    Game->GetClasses().Add<TestElementView>();
    return Game->Create("board").AddComponent<TestBoardView>();
  }
  // Copies the piece in cell (0, 0) under another id, so the view takes it for a new element
  // although the rules board doesn't know it.
  std::shared_ptr<CellElementProfile> NewTile(int id) {
    auto profile = Source.At(0, 0).GetElementOnLayer<MainLayer>()->ExportProfile();
    profile->SetUniqueId(id);
    return profile;
  }
  ElementContainerPtr At(int row, int column) {
    return Board.GetElementOnCellOnLayer<MainLayer>(Board.GetCellView(CellPosition{row, column}));
  }

  TextBoard Source;
  TestBoardView& Board;
};

TEST_F(BoardViewTest, CellsStandACellApartAroundTheMiddleAndEveryElementHasItsView) {
  EXPECT_TRUE(Board.IsReadyForStart);
  EXPECT_EQ(Board.GetAllCellViews().size(), 5u);
  EXPECT_EQ(Board.GetCellView(CellPosition{0, 1}), nullptr);
  EXPECT_EQ(Board.ElementViewPool->Count(), 10);
  EXPECT_NEAR(Board.GetLengthOfCell(), 0.58, 1e-5);
  // The middle of the board is at 0, so columns 0 and 2 lie at -0.58 and 0.58, two cell lengths
  // apart.
  const Vec3 left = Board.GetCellView(CellPosition{1, 0})->CellOffset;
  const Vec3 right = Board.GetCellView(CellPosition{1, 2})->CellOffset;
  EXPECT_NEAR(right.X - left.X, 1.16, 1e-5);
  EXPECT_NEAR(right.X + left.X, 0, 1e-5);
  EXPECT_TRUE(At(1, 0)->GetView()->GetTransform().Position().IsNear(left));
  const Vec2 world = Board.ConvertImaginaryCellPositionToWorldPosition({1, 2});
  EXPECT_NEAR(world.X, right.X, 1e-5);
  EXPECT_NEAR(Board.ConvertWorldPositionToLayoutPosition(world).Y, 0.01, 1e-6);
  EXPECT_TRUE(
      Board.AreTheyNeighbors(Board.GetCellView(CellPosition{0, 0}), Board.GetCellView(CellPosition{1, 0})));
  // These two are in the same row, but the gap in column 1 lies between them.
  EXPECT_FALSE(
      Board.AreTheyNeighbors(Board.GetCellView(CellPosition{0, 0}), Board.GetCellView(CellPosition{0, 2})));
}

TEST_F(BoardViewTest, ElementsDeletedBeforeTheirCreationNeverAppear) {
  // Nothing has the id 900 yet, so the view must remember the deletion and drop the creation that
  // follows.
  Board.DeleteItem(900, false);
  Board.FormElement(NewTile(900).get(), CellPosition{0, 0});
  EXPECT_EQ(Board.GetElementView(900), nullptr);
  // The previous element was never shown; the new one appears in its cell.
  Board.TransformAttributes(901, false, *NewTile(902), CellPosition{0, 0});
  ASSERT_NE(Board.GetElementView(902), nullptr);
  // 901 has already been replaced by 902, so its late creation must not bring it back.
  Board.FormElement(NewTile(901).get(), CellPosition{0, 0});
  EXPECT_EQ(Board.GetElementView(901), nullptr);
}

/// Two colour changers that go off together repaint the same piece; their effects arrive in any order.
TEST_F(BoardViewTest, TheLastChangeOfAnElementCountsInWhateverOrderChangesArrive) {
  // Makes a tile with a colour and a revision. The revision decides which colour stays, not the
  // order of arrival.
  const auto paint = [&](int id, const char* color, int revision) {
    auto tile = NewTile(id);
    tile->VariantObjects.Set("match", std::string(color));
    tile->Revision = revision;
    return tile;
  };
  const auto colorOf = [&](int id) {
    return Board.GetElementView(id)->LastElement->GetTag<MatchableTag>()->MatchIdentifier;
  };
  Board.FormElement(paint(900, "RED", 1).get(), CellPosition{0, 0});
  Board.TransformAttributes(900, false, *paint(900, "GRN", 3), CellPosition{0, 0});
  // Revision 2 is older than the 3 that is already shown, so BLU is ignored.
  Board.TransformAttributes(900, false, *paint(900, "BLU", 2), CellPosition{0, 0});
  EXPECT_EQ(colorOf(900), "GRN");

  // 901 was never formed, so this change itself puts it on the board at revision 3. The next one
  // turns 900 into 901 with revision 2, which must not overwrite the newer state.
  Board.TransformAttributes(901, false, *paint(901, "GRN", 3), CellPosition{0, 0});
  Board.TransformAttributes(900, false, *paint(901, "BLU", 2), CellPosition{0, 0});
  ASSERT_NE(Board.GetElementView(901), nullptr);
  EXPECT_EQ(colorOf(901), "GRN");
}

TEST_F(BoardViewTest, ElementsGrowShrinkAndGiveTheirViewsBack) {
  // The number of views in use at the start, which has to be reached again once the new element is
  // gone.
  const int free = Board.ElementViewPool->CountInUse();
  Board.FormElement(NewTile(900).get(), CellPosition{0, 0});
  CellElementView* view = Board.GetElementView(900)->GetView();
  // A new view starts at scale 0 and grows during the following frames.
  EXPECT_EQ(view->GetTransform().LocalScale().X, 0);
  Game->RunFrame();
  // Deleted during its growth animation.
  Board.DeleteItem(900, false);
  // The id is forgotten at once, whereas the view goes back to the pool only after its animation,
  // which the run below leaves time for.
  EXPECT_EQ(Board.GetElementView(900), nullptr);
  Game->Run(5);
  EXPECT_EQ(Board.ElementViewPool->CountInUse(), free);
  Board.Clean();
  EXPECT_TRUE(Board.GetAllCellViews().empty());
  EXPECT_TRUE(Board.GetElementViewAssociativity().empty());
}

TEST_F(BoardViewTest, AnimationsOfAViewFollowEachOtherAndLetGoWhenItIsTakenAway) {
  const ElementContainerPtr piece = At(1, 0);
  std::vector<std::string> events;
  // Each group moves the view to the given x and records its begin and end, so the order of events
  // shows whether groups overlap.
  auto group = [&](const char* name, float x) {
    auto made = std::make_shared<TransformVectorAnimationGroup>();
    made->AddAnimation(std::make_shared<PositionAnimation>(
        Vec3{x, 0}, 0.2f, false, ElementAnimatorViewExtension::ElementContainerTransform));
    made->BeforeGroupBegin = [&events, name] { events.push_back(std::string(name) + " begins"); };
    made->OnGroupCompletion = [&events, name] { events.push_back(std::string(name) + " ends"); };
    return made;
  };
  Board.AddAnimations({group("one", 5), group("two", 9)}, piece);
  Game->Run(3);
  // The second group has waited for the first and hasn't begun yet.
  EXPECT_THAT(events, testing::ElementsAre("one begins", "one ends"));
  CellElementView* view = piece->GetView();
  // Only x and y are really checked, since z is taken from the view itself.
  EXPECT_TRUE(view->GetTransform().Position().IsNear({5, 0, view->GetTransform().Position().Z}));
  Game->RunFrame();

  // The view is reused for another element, which must stay in its cell.
  Board.DestroyItem(piece, true);
  Board.FormElement(NewTile(900).get(), CellPosition{1, 0});
  Game->Run(4);
  // The second group still reports its end after its piece is gone, so nobody is left waiting for
  // it.
  EXPECT_THAT(events, testing::ElementsAre("one begins", "one ends", "two begins", "two ends"));
  // If the second group had kept hold of the reused view, it would have drawn tile 900 to x = 9,
  // away from its cell.
  for (const auto& [id, element] : Board.GetElementViewAssociativity()) {
    EXPECT_TRUE(element->GetView()->GetTransform().Position().IsNear(element->GetCell()->CellOffset)) << id;
  }
}

TEST_F(BoardViewTest, AGlideThatIsCutShortStillGivesItsMark) {
  const auto watcher = BaseUpdatePackageWatcher::Wrap(std::make_shared<BaseUpdatePackage>(), {});
  const ElementContainerPtr piece = At(1, 0);
  // Placed away from its cell, so that there is a distance to glide.
  piece->GetView()->GetTransform().SetPosition({4, 4});
  piece->GetView()->MoveToCenter(watcher, 1);
  Game->Run(2);
  // The glide is still under way here, so the mark expected below comes from taking the piece
  // away.
  EXPECT_FALSE(watcher->IsMarkedForCompletion);
  Board.DestroyItem(piece, true);
  Game->Run(2);
  EXPECT_TRUE(watcher->IsMarkedForCompletion);
}
