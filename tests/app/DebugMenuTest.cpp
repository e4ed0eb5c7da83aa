#include <gmock/gmock.h>

#include <csignal>
#include <deque>
#include <set>

#include "DeveloperGame.h"
#include "LogLines.h"
#include "app/level/LevelSceneController.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "debug/DebugLevelPopupComponentView.h"
#include "debug/DynamicDifficultyExtensionView.h"
#include "debug/LazyAiPlayer.h"
#include "debug/menu/DebugPopup.h"
#include "debug/menu/DebugScenes.h"
#include "debug/menu/SimpleDebugWindowPanel.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Json.h"
#include "framework/core/Services.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/session/LevelSession.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/rules/powerups/KQBoardCommunicator.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/view/hud/MovesHudView.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/online/OnlineStore.h"
#include "service/SqliteConnection.h"
#include "service/requests/ReplayRequests.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/video/VideoController.h"

namespace {

/// Opens the pages of the developers' menu and taps their rows.
class DebugMenu : public testing::Test, protected DeveloperGame {
 protected:
  DebugMenu() { LogControl::AddTarget(Log); }
  ~DebugMenu() override { LogControl::RemoveTarget(Log); }
  void SetUp() override {
    if (!DeviceInfo::IsDeveloperBuild) GTEST_SKIP() << "a release has no such menu";
  }

  void Run(float seconds) {
    const int frames = static_cast<int>(seconds / Game->Options().FixedFrameTime + 0.5f);
    for (int i = 0; i < frames; ++i) Game->RunFrame();
  }
  static Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  /// The window with the pages, in the menu or in an open debug scene. Null if there is none.
  DebugContentWindow* Window() const {
    const auto* scene = Game->FindComponent<DebugSceneExit>();
    const Component* around = dynamic_cast<DebugPopup*>(Shown());
    if (!around) around = scene;
    return around ? around->Object().GetComponentInChildren<DebugContentWindow>() : nullptr;
  }
  DebugContentWindowPanel* Panel() const { return Window() ? Window()->GetActivePanel() : nullptr; }

  /// Closes all popups, opens the menu with its key, and taps these rows one after another.
  void Open(const std::vector<std::string>& rows) {
    KQPopupAccessor::CloseAllPopupsOfType<Popup>();
    ASSERT_TRUE(RunUntil([&] {
      const KQPopupAccessor& popups = *KQPopupAccessor::Instance();
      if (popups.IsBlockedFromDisplaying() || BaseSceneTransitionController::IsTransitioning()) return false;
      if (!Shown()) Game->GetInput().PushToolsKey();
      if (Shown() && !popups.IsAnimating()) {
        if (Panel()) return true;
        KQPopupAccessor::CloseAllPopupsOfType<Popup>();
      }
      return false;
    }));
    for (const std::string& row : rows) Press(Find(row));
  }
  std::vector<std::string> Titles() const {
    std::vector<std::string> titles;
    for (const auto& row : List().ScrollerEntryList) titles.push_back(row->Title);
    return titles;
  }
  std::vector<std::string> Tappable() const {
    std::vector<std::string> titles;
    for (const auto& row : List().ScrollerEntryList) {
      if (row->EntryAction || row->OnEdited) titles.push_back(row->Title);
    }
    return titles;
  }
  bool Has(const std::string& title) const { return std::ranges::count(Titles(), title) > 0; }
  /// Index of the first row whose title starts with this text. Without such a row the test fails and the
  /// result is -1.
  int Find(const std::string& title) const {
    const std::vector<std::string> titles = Titles();
    const auto found =
        std::ranges::find_if(titles, [&](const std::string& one) { return one.starts_with(title); });
    EXPECT_NE(found, titles.end()) << title;
    return found == titles.end() ? -1 : static_cast<int>(found - titles.begin());
  }
  /// Scrolls the row into view and taps it, or types 5 into its text field.
  void Press(int row) {
    ASSERT_GE(row, 0);
    DebugScrollablePanel& list = List();
    list.Scroller->JumpTo(row);
    Game->RunFrame();
    const auto cells = list.Scroller->ActiveCells();
    const auto cell = std::ranges::find(cells, row, &ListCell::DataIndex);
    ASSERT_NE(cell, cells.end());
    const auto& view = dynamic_cast<DebugCellView&>(**cell);
    if (view.SelectionButton) {
      view.SelectionButton->HandleClick();
    } else {
      view.Field->BeginEdit();
      view.Field->Type("5\n");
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

TEST_F(DebugMenu, TheNextLevelSteersItsNewPiecesWhenAsked) {
  ASSERT_TRUE(StartFirstLevel());
  Open({"Level Play Options", "NOT [Dynamic Difficulty]"});
  Find("Dynamic Difficulty");
  KQPopupAccessor::CloseActivePopup();
  SelectLevel(Scene()->SessionBuilder.GetSession()->GetUniqueLevelId());
  ASSERT_TRUE(StartLevel());
  const auto* view = Game->FindComponent<DynamicDifficultyExtensionView>();
  view->ToggleButton->HandleClick();
  // The label stays empty until the dynamic difficulty first influences a new piece, which may take several
  // moves.
  for (int i = 0; i < 5 && view->CurveLbl->Text.empty(); ++i) {
    ASSERT_TRUE(MakeMove());
    ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }) && RunUntil([&] { return MayPlayerMove(); }));
  }
  EXPECT_NE(view->CurveLbl->Text, "");
  if (const char* folder = std::getenv("PICTURES")) {
    Game->GetService<Graphics>()->SaveScreenshot(std::string(folder) + "/difficulty.png");
  }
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

namespace {

/// The final board and result of a play.
std::string EndOf(LevelSession& play) {
  const auto result = play.GetUpdateResponder<GameResultsResponder>()->GetResults()->Summary;
  const auto* board = play.GetCommunicator<KQBoardCommunicator>();
  return result ? WriteJson(*result) + WriteJson(*board->Layout().ExportProfile()) : "";
}

}  // namespace

TEST_F(DebugMenu, APlayIsWatchedAgainFromTheMenuAndWhenSomebodySendsIt) {
  ASSERT_TRUE(StartFirstLevel());
  const auto play = Scene()->SessionBuilder.GetSession();
  const auto isOver = [&] {
    if (Shown() && !Shown()->IsOpening && !IsOnMap()) Shown()->GoBack();
    return IsOnMap();
  };
  for (int moves = 1; !IsOnMap(); ++moves) {
    ASSERT_TRUE(MakeMove());
    ASSERT_TRUE(RunUntil([&] { return !MayPlayerMove(); }));
    ASSERT_TRUE(RunUntil([&] { return isOver() || MayPlayerMove(); }));
    if (moves != 4 || IsOnMap()) continue;
    Open({"Level Play Options", "Force Level To 1 Move"});
    KQPopupAccessor::CloseActivePopup();
    // Waits until the menu has closed, because a closing menu still receives touches.
    ASSERT_TRUE(RunUntil([&] { return !Game->FindComponent<DebugPopup>() && MayPlayerMove(); }));
    Run(0.5f);
    // Plays are recorded and sent even while the developer tools are off.
    DeviceInfo::AreDeveloperToolsOn = false;
  }
  const std::string end = EndOf(*play);
  EXPECT_NE(end, "");

  const auto watch = [&] {
    ASSERT_TRUE(RunUntil([&] { return Scene() && Scene()->SessionBuilder.GetSession(); }));
    EXPECT_TRUE(Scene()->SessionBuilder.IsInstantReplay);
    const auto replay = Scene()->SessionBuilder.GetSession();
    bool isTaught = false;
    ASSERT_TRUE(RunUntil([&] {
      isTaught = isTaught || TutorialViewManager::IsActive();
      return isOver();
    }));
    EXPECT_FALSE(isTaught) << "nobody plays here";
    EXPECT_EQ(EndOf(*replay), end);
  };
  // Makes this tutorial appear in every play. A replay must not show it.
  Open({"Tutorials", "complete-orders (mid_level)"});
  Open({"Instant Replays", "Watch Replay Last"});
  watch();
  DeviceInfo::AreDeveloperToolsOn = false;
  // Simulates another computer that sends the last play to this game.
  // The game uploads the play a short time after it has ended.
  SqliteConnection online(Services::Need<OnlineStore>().Folder() + "/service.sqlite");
  ASSERT_TRUE(RunUntil([&] {
    Run(1);
    try {
      ReplayRequests::SendLast(online, "", "");
      return true;
    } catch (const OnlineRefusal&) {
      return false;
    }
  }));
  watch();
  EXPECT_THAT(Log->Lines, testing::IsEmpty());
}

namespace {

/// Visits every page of the menu and taps every row that can be tapped.
class EveryDebugPage : public DebugMenu {
 protected:
  /// Titles of the rows that lead to a page, starting in the main menu.
  using Way = std::vector<std::string>;

  EveryDebugPage() {
    _crashes = 0;
    _onRealCrash = std::signal(SIGSEGV, [](int) {
      // The menu's crash row causes one expected crash. Any further crash is real.
      ++_crashes;
      std::signal(SIGSEGV, _onRealCrash);
    });
  }

  /// Returns from any state that a tap may have caused: to the map, or into a new play of the level.
  void ComeBack() {
    // Some rows start the automated player.
    LazyAiPlayer::Stop();
    UniverseSelector& selector = Services::Need<UniverseAccessor>().GetManager().GetSelector();
    dynamic_cast<KQLevelAdditions&>(*selector.GetLevelAdditions()).DisableAi();
    ASSERT_TRUE(RunUntil([&] {
      if (auto* film = Game->FindComponent<VideoController>()) film->Skip();
      if (auto* film = Game->FindComponent<AdFilm>()) film->Close();
      if (BaseSceneTransitionController::IsTransitioning() || !ApplicationContext::IsGameReady())
        return false;
      if (!Level.empty()) return true;
      if (auto* scene = Game->FindComponent<DebugSceneExit>()) {
        scene->CloseButton->HandleClick();
      } else if (!Game->FindComponent<MapSceneController>()) {
        BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
      }
      return IsOnMap();
    }));
    if (Level.empty()) return;
    SelectLevel(Level);
    ASSERT_TRUE(StartLevel());
  }
  void PressAll(const Way& way) {
    ComeBack();
    Open(way);
    const std::string page = Page();
    ASSERT_NE(page, "");
    Pages.insert(page);
    for (const std::string& row : Tappable()) {
      SCOPED_TRACE(page + ": " + row);
      if (Page() != page) {
        ComeBack();
        Open(way);
      }
      const int place = Find(row);
      Press(place);
      Settle();
      // Some rows disconnect the service, which logs this error.
      std::erase(Log->Lines, "the service can't be reached");
      EXPECT_THAT(std::exchange(Log->Lines, {}), testing::SizeIs(row == "Fake Error" ? 2 : 0));
      Services::Need<OnlineStore>().ClearFaults();
      if (!Page().empty() && Pages.insert(Page()).second) {
        _ways.push_back(way);
        _ways.back().push_back(row);
      }
      // Restores the previous state of a switch.
      for (int i = 0; i < 10 && Page() == page && !Has(row); ++i) Press(place);
    }
  }
  void PressAllBehind(const Way& way) {
    _ways = {way};
    for (; !_ways.empty(); _ways.pop_front()) PressAll(_ways.front());
  }

  /// Level in which the pages are opened. Empty: the map.
  std::string Level;
  std::set<std::string> Pages;
  static inline int _crashes = 0;

 private:
  std::string Page() const { return Panel() ? Panel()->PanelId : ""; }
  /// Waits for the answers to requests that the tap has sent.
  void Settle() {
    for (int i = 0; i < 2; ++i) {
      Services::Need<OnlineStore>().WaitUntilIdle(std::chrono::minutes(1));
      Run(0.3f);
    }
  }

  std::deque<Way> _ways;
  static inline void (*_onRealCrash)(int) = nullptr;
};

}  // namespace

TEST_F(EveryDebugPage, TakesEachTap) {
  ASSERT_TRUE(GoToMap());
  PressAllBehind({});
  Open({});
  for (const AvailablePanel& page : Window()->Panels) EXPECT_TRUE(Pages.contains(page.Key)) << page.Key;
  EXPECT_EQ(_crashes, 1);
}

TEST_F(EveryDebugPage, TakesEachTapInALevel) {
  ASSERT_TRUE(StartFirstLevel());
  Level = Scene()->SessionBuilder.GetSession()->GetUniqueLevelId();
  for (const char* page : {"Level Play Options", "Unlock Levels"}) PressAll({page});
}
