#include <gmock/gmock.h>

#include <set>

#include "DeveloperGame.h"
#include "LogLines.h"
#include "context/ApplicationContext.h"
#include "debug/DebugLevelPopupComponentView.h"
#include "debug/ReplayDesk.h"
#include "debug/menu/DebugPopup.h"
#include "debug/menu/DebugScenes.h"
#include "debug/menu/SimpleDebugWindowPanel.h"
#include "engine/graphics/Graphics.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/view/hud/MovesHudView.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "ui/popups/road/EnterLevelPopup.h"

namespace {

/// The developers' menu, used as they use it.
class DebugMenu : public testing::Test, protected DeveloperGame {
 protected:
  DebugMenu() { LogControl::AddTarget(Log); }
  ~DebugMenu() override { LogControl::RemoveTarget(Log); }

  void Run(float seconds) {
    const int frames = static_cast<int>(seconds / Game->Options().FixedFrameTime + 0.5f);
    for (int i = 0; i < frames; ++i) Game->RunFrame();
  }
  static Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  DebugContentWindow* Window() const {
    return dynamic_cast<DebugPopup*>(Shown()) ? Shown()->Object().GetComponentInChildren<DebugContentWindow>()
                                              : Game->FindComponent<DebugContentWindow>();
  }
  DebugContentWindowPanel* Panel() const { return Window() ? Window()->GetActivePanel() : nullptr; }

  /// Opens the menu by its key, and then the pages with these titles.
  void Open(const std::vector<std::string>& pages) {
    if (Shown()) KQPopupAccessor::CloseAllPopupsOfType<Popup>();
    ASSERT_TRUE(RunUntil([&] {
      return !Shown() && !KQPopupAccessor::Instance()->IsBlockedFromDisplaying() &&
             !BaseSceneTransitionController::IsTransitioning();
    }));
    Game->GetInput().PushToolsKey();
    ASSERT_TRUE(RunUntil([&] { return Window() && !KQPopupAccessor::Instance()->IsAnimating(); }));
    for (const std::string& row : pages) Press(Find(row));
  }
  std::vector<std::string> Titles() const {
    std::vector<std::string> titles;
    for (const auto& row : List().ScrollerEntryList) titles.push_back(row->Title);
    return titles;
  }
  int Find(const std::string& title) const {
    const std::vector<std::string> titles = Titles();
    const auto found =
        std::ranges::find_if(titles, [&](const std::string& one) { return one.starts_with(title); });
    EXPECT_NE(found, titles.end()) << title;
    return static_cast<int>(found - titles.begin());
  }
  /// By a tap on the row, which is scrolled into sight.
  void Press(int row) {
    DebugScrollablePanel& list = List();
    list.Scroller->JumpTo(row);
    Game->RunFrame();
    for (ListCell* cell : list.Scroller->ActiveCells()) {
      if (cell->DataIndex != row) continue;
      if (auto* view = dynamic_cast<DebugCellView*>(cell); view && view->SelectionButton)
        view->SelectionButton->HandleClick();
      break;
    }
    Run(0.2f);
  }
  void Press(const std::string& row) { Press(Find(row)); }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  DebugScrollablePanel& List() const {
    return *Panel()->Object().GetComponentInChildren<DebugScrollablePanel>(true);
  }
};

}  // namespace

TEST_F(DebugMenu, ARunningLevelLosesMoves) {
  ASSERT_TRUE(StartFirstLevel());
  const auto moves = [&] { return std::atoi(Game->FindComponent<MovesHudView>()->Label->Text.c_str()); };
  const int before = moves();
  Open({"Level Play Options"});
  Press("Force Level Use A Move");
  EXPECT_TRUE(RunUntil([&] { return moves() == before - 1; })) << moves();
  Press("Force Level To 1 Move");
  EXPECT_TRUE(RunUntil([&] { return moves() == 1; })) << moves();
  EXPECT_THAT(Log->Lines, testing::IsEmpty());
}

TEST_F(DebugMenu, ATutorialThatIsTriedOutComesHoweverOftenItWasSeen) {
  ASSERT_TRUE(StartFirstLevel());
  const auto isTaught = [] { return TutorialViewManager::Instance()->GetActiveConcept() == "first-swap"; };
  EXPECT_FALSE(isTaught());
  Open({"Tutorials", "Read Files Again", "first-swap (enter_level): seen"});
  Find("first-swap (enter_level): always");
  KQPopupAccessor::CloseActivePopup();
  ASSERT_TRUE(StartLevel());
  EXPECT_TRUE(RunUntil(isTaught));
  EXPECT_THAT(Log->Lines, testing::IsEmpty());
}

TEST_F(DebugMenu, ALevelIsPlayedUnseenOrWonWhereItIsEntered) {
  ASSERT_TRUE(GoToMap());
  Open({"Level Play Options", "Player", "AutoWatch"});
  KQPopupAccessor::CloseActivePopup();
  ASSERT_TRUE(RunUntil([&] { return !Shown(); }));
  Game->FindComponent<MapSceneController>()->SagaMap->SelectNode(NodeLocation("main_1_1"));
  ASSERT_TRUE(RunUntil([&] { return dynamic_cast<EnterLevelPopup*>(Shown()) && Shown()->IsRunning(); }));
  Run(1);
  const Handle<EnterLevelPopup> popup = dynamic_cast<EnterLevelPopup*>(Shown());
  const auto* node = dynamic_cast<DebugLevelPopupComponentView*>(popup->DebugView.Get());
  popup->EnterLevelButton->HandleClick();
  EXPECT_EQ(node->DescriptionText->Text, "Running...");
  EXPECT_TRUE(RunUntil([&] { return node->DescriptionText->Text.starts_with("Done"); }));
  node->BeatThisLevelButton->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return !popup && IsOnMap(); }));
  EXPECT_EQ(Services::Get<PlayerManager>()
                ->UniverseProgressModule.GetActiveSagaMapProgressProfile()
                ->HighestNodeUnlocked->Export(),
            "main_1_2");
  EXPECT_THAT(Log->Lines, testing::IsEmpty());
}
