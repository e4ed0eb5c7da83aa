/*
 * Checks that a tutorial asking for a swap limits the board to the shown cells and releases it
 * afterwards, and that a gift of boosters is saved together with its tutorial. The swap tests
 * count the touchable cells, search the current board with FindSwap and start the test tutorial
 * through AskFor. They end in ExpectAllGivenBack, which needs the count from before the tutorial.
 * The gift test works on a popup and reads the save files back to see what was really stored.
 */
#include <gtest/gtest.h>

#include "PopupStage.h"
#include "context/ApplicationContext.h"
#include "engine/graphics/Graphics.h"
#include "engine/widgets/Label.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/view/board/BoardView.h"
#include "level/view/board/SwapViewExtension.h"
#include "level/view/hud/HudView.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "level/view/tutorials/TutorialLevelHudView.h"
#include "meta/account/KQDataStore.h"
#include "meta/account/PlayerDataStore.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/MissionPopups.h"
#include "ui/popups/general/ClaimBoosterTutorialPopup.h"

namespace {

using testing::IsEmpty;
using testing::SizeIs;

/// Starts a tutorial that asks for one swap in a running level. If the environment variable PICTURES names a
/// folder, saves screenshots there.
class TutorialViewsTest : public testing::Test, protected GamePlayer {
 protected:
  using Cells = std::vector<CellPosition>;

  // Options is static because it runs before the base class is constructed.
  TutorialViewsTest() : GamePlayer(Options()) {
    KnowsTutorials = false;
    LogControl::AddTarget(Log);
  }
  ~TutorialViewsTest() override {
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, IsEmpty());
  }
  static EngineOptions Options() {
    EngineOptions options = MakeOptions();
    // Makes the tutorials of the tests available next to the game's own data. GAME_SOURCE_FOLDER
    // has to be a string literal, because it is joined with the path at compile time.
    options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data/tutorials"};
    return options;
  }
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }
  void Run(float seconds) {
    // Compares with a fraction, so a started frame counts in full: 0.25 seconds are 7.5 and run 8
    // frames.
    for (int i = 0; i < seconds * 30; ++i) Game->RunFrame();
  }

  // Looks the view up on each call, because starting another level brings another board. A level
  // must be running.
  BoardView& Board() const { return *Game->FindComponent<BoardView>(); }
  TutorialOverlayController& Overlay() const {
    return *TutorialViewManager::Instance()->GetOverlayController();
  }
  /// Finds two adjacent cells whose swap makes a match, or no match if `isMatch` is false. Ignores the cells
  /// in `without`. Empty if there are no such cells.
  Cells FindSwap(bool isMatch, const Cells& without = {}) const {
    const BoardView& board = Board();
    for (const CellContainerPtr& cell : board.GetAllCellViews()) {
      const CellPosition from = cell->GetBoardPosition();
      // Looks at only two of the four neighbors. The other two pairs come up when the neighbor
      // itself is `from`, so no pair is tried twice.
      for (const CellPosition to : {CellPosition{from.A, from.B + 1}, CellPosition{from.A + 1, from.B}}) {
        // Both cells need a color. This also drops neighbors beyond the last row or column.
        if (ColorAt(board, from).empty() || ColorAt(board, to).empty()) continue;
        if (std::ranges::count(without, from) || std::ranges::count(without, to)) continue;
        // A swap moves two pieces, and a match of either one is enough. With `isMatch` false,
        // neither may match in its new place.
        if ((Matches(board, from, to) || Matches(board, to, from)) == isMatch) return {from, to};
      }
    }
    return {};
  }
  void AskFor(const Cells& swap) {
    const auto tutorial =
        Services::Need<TutorialManagerService>().GetSelectedTutorialSequenceByConceptKey("zzz-Test-1");
    // The cells must be in the step before the tutorial is triggered below. They stay there until
    // the next call replaces them.
    tutorial->Steps[0]->GetExtensionType<BoardInteractionTutorialExtension>()->TouchableBoardLocations = swap;
    auto* level = Game->FindComponent<TutorialLevelHudView>();
    ASSERT_TRUE(
        TutorialViewManager::AttemptToTriggerTutorial(std::make_shared<LevelTutorialTriggerExecutionData>(
            "enter_level", "zzz-Test-1", level, level->GetLevelFacts())));
  }
  // A cell accepts touches while its collider is running, so this shows what a tutorial has
  // blocked.
  Cells TouchableCells() const {
    Cells cells;
    for (const CellContainerPtr& cell : Board().GetAllCellViews()) {
      if (cell->CellCollider->IsRunning()) cells.push_back(cell->GetBoardPosition());
    }
    return cells;
  }
  // Checks that an ended tutorial has left no trace. `cells` is the number of touchable cells
  // before it began.
  void ExpectAllGivenBack(size_t cells) {
    EXPECT_FALSE(TutorialViewManager::IsActive());
    EXPECT_THAT(TouchableCells(), SizeIs(cells));
    EXPECT_FALSE(SwapViewExtension::DisableSwapFailAnimations);
    EXPECT_FALSE(Game->FindComponent<HudView>()->IsTutorialActive);
    // Everything above has to be restored at once. The overlay gets a second to disappear.
    Run(1);
    EXPECT_FALSE(Overlay().CutoutPlane->IsActive());
    EXPECT_THAT(Overlay().PointerContainer->Children(), SizeIs(1));
    EXPECT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
    EXPECT_TRUE(MakeMove());
    // A move that was really accepted keeps the board busy, which shows as MayPlayerMove turning
    // false.
    EXPECT_TRUE(RunUntil([&] { return !MayPlayerMove(); })) << "the player can't move any more";
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(TutorialViewsTest, OnlyTheShownSwapCanBeMade) {
  ASSERT_TRUE(StartFirstLevel());
  // Uses another level, because the first one starts with only one possible move.
  SelectLevel("04");
  ASSERT_TRUE(StartLevel());
  // Has to be counted before AskFor, because the tutorial blocks the cells outside the swap.
  const size_t all = TouchableCells().size();
  const Cells swap = FindSwap(true);
  AskFor(swap);
  Run(1.5f);
  EXPECT_THAT(TouchableCells(), testing::UnorderedElementsAreArray(swap));
  TakePicture("swap");
  // The overlay has to follow the board when the screen changes, so upright and wide formats are
  // tried while the tutorial is open. The width goes into the name of the picture.
  for (const Vec2 size : {Vec2{768, 1024}, Vec2{360, 640}, Vec2{1366, 768}}) {
    Game->SetScreenSize(size);
    Run(0.6f);
    TakePicture(fmt::format("swap-{}", size.X));
  }
  Game->SetScreenSize({540, 960});
  Run(0.2f);

  // Swipes outside the highlighted cells must have no effect.
  const Cells other = FindSwap(false, swap);
  ASSERT_THAT(other, SizeIs(2));
  // This pair shares no cell with the highlighted swap. Afterwards the board must be idle and the
  // tutorial still waiting.
  Swipe(*Board().GetCellView(other[0]), *Board().GetCellView(other[1]));
  Run(0.5f);
  EXPECT_TRUE(MayPlayerMove());
  EXPECT_TRUE(TutorialViewManager::IsActive());

  Swipe(*Board().GetCellView(swap[0]), *Board().GetCellView(swap[1]));
  ASSERT_TRUE(RunUntil([] { return !TutorialViewManager::IsActive(); }));
  TakePicture("swapped");
  // Only a swap that was made marks the tutorial as seen. The next test expects the opposite for a
  // tutorial that gave up.
  EXPECT_TRUE(TutorialViewManager::HasSeenLimitedToOneTimeTutorial("zzz-Test-1"));
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  ExpectAllGivenBack(all);
}

TEST_F(TutorialViewsTest, ASwapThatCannotBeMadeIsNotAskedFor) {
  ASSERT_TRUE(StartFirstLevel());
  const size_t all = TouchableCells().size();
  // The swap makes no match, so waiting for it would lock the player in. The tutorial has to end
  // by itself and stay unseen.
  AskFor(FindSwap(false));
  ASSERT_TRUE(RunUntil([] { return !TutorialViewManager::IsActive(); }));
  EXPECT_FALSE(TutorialViewManager::HasSeenLimitedToOneTimeTutorial("zzz-Test-1"));
  ExpectAllGivenBack(all);
  // A tutorial can't ask for a cell outside the board either.
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  // ExpectAllGivenBack has just made a move, so the board had to settle first. The second cell is
  // far beyond the edge, and the tutorial must end without waiting for it.
  AskFor({{3, 3}, {3, 30}});
  ASSERT_TRUE(RunUntil([] { return !TutorialViewManager::IsActive(); }));
  ExpectAllGivenBack(all);
}

// Compares the game's memory with its save files. Kept opens a second store on the same folder, so
// it sees only what has been written.
class BoosterGiftTest : public PopupStage {
 protected:
  /// Saved number of boosters, and whether the tutorial is saved as seen.
  std::pair<int, bool> Kept() const {
    KQDataStore store(Folder);
    const auto player = PlayerDataStore(store).LoadPlayer();
    return {
        player->BoosterInventory.Get(BoosterOptions::SnowCone),
        player->TutorialProgress.Get(std::string("idea") + TutorialViewManager::TUTORIAL_COMPLETED_MAP_KEY)};
  }
};

TEST_F(BoosterGiftTest, IsSavedTogetherWithItsRecord) {
  const int before = Player().PlayerData().BoosterInventory.Get(BoosterOptions::SnowCone);
  // Claiming by button and leaving with GoBack must both give the boosters.
  for (const bool isByButton : {true, false}) {
    // Puts the stock, the seen tutorials and the payment records back, so that the second round
    // starts like the first and its gift isn't taken for a repeated one.
    Player().PlayerData().BoosterInventory.Set(BoosterOptions::SnowCone, before);
    Player().PlayerData().TutorialProgress.Clear();
    Player().PlayerData().LiveOpsData.Payments = {};
    auto* popup = MissionPopups::OpenClaimBoostersTutorialPopup(BoosterOptions::SnowCone, 2, true, [] {
      TutorialViewManager::MarkSeeOnlyOnceTutorialAsComplete("idea");
    });
    Run(1);
    EXPECT_EQ(popup->AmountToRewardLabel->Text, "3");
    // Writes the state before the claim. The check that follows proves that opening the popup
    // gives nothing yet.
    Services::Need<IPlayerSaving>().SaveNow();
    EXPECT_EQ(Kept(), std::pair(before, false));
    if (isByButton) {
      TapOften("Window/Claim");
    } else {
      popup->GoBack();
    }
    // Nothing here calls SaveNow after the claim, so the popup itself must have saved. Boosters
    // and tutorial have to arrive together: one without the other would lose the gift or repeat
    // it.
    EXPECT_EQ(Kept(), std::pair(before + 2, true));
    Run(1);
    EXPECT_FALSE(Shown());
  }
  // The last round has already given this gift, so closing a second popup for it leaves the stock
  // at before + 2.
  MissionPopups::OpenClaimBoostersTutorialPopup(BoosterOptions::SnowCone, 2, false, nullptr)->GoBack();
  EXPECT_EQ(Kept().first, before + 2) << "another device has given them since the popup opened";
  auto* next = MissionPopups::OpenClaimBoostersTutorialPopup(BoosterOptions::SnowCone, 2, false, nullptr);
  // Under the name of another tutorial the gift is a new one: before + 2 + 2 = before + 4.
  next->Tutorial = "another tutorial";
  next->GoBack();
  EXPECT_EQ(Kept().first, before + 4);
}
