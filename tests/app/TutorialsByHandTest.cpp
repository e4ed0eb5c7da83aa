/*
 * Plays tutorials by doing what the active step points at, and checks that they are marked as seen
 * and leave the screen usable. Follow handles one tutorial: it waits for each step, and FindMove
 * and FindButton decide between a swipe and a tap. PlayFirstLevels and GoOn string several of them
 * together from the splash scene across the map. The other tests use MarkAllSeenExcept, so that
 * only the tutorials they name can appear, and jump to the place where these begin. Cheats shorten
 * the levels.
 */
#include <gmock/gmock.h>

#include "Film.h"
#include "GamePlayer.h"
#include "LogLines.h"
#include "app/level/LevelSceneController.h"
#include "app/scenes/SplashSceneController.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Services.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/view/board/BoardView.h"
#include "level/view/hud/MovesHudView.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/NodeLocation.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "ui/drawer/DrawerView.h"
#include "ui/map/MapSceneController.h"
#include "ui/popups/gates/YouWinShopLevelPopup.h"
#include "ui/popups/general/ClaimBoosterTutorialPopup.h"
#include "ui/popups/general/TutorialExplanationPopup.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/YouWinPopup.h"
#include "ui/video/VideoController.h"

namespace {

/// Plays the tutorials by following the animated hand. With PICTURES set to a folder, saves a screenshot of
/// each step there.
class TutorialsByHand : public testing::Test, protected GamePlayer {
 protected:
  TutorialsByHand() { LogControl::AddTarget(Log); }
  ~TutorialsByHand() override {
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, testing::IsEmpty());
  }
  static PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  // Null also while a popup opens or closes, so callers press buttons only on a popup that is
  // fully open.
  static Popup* Shown() {
    const KQPopupAccessor* popups = KQPopupAccessor::Instance();
    Popup* popup = popups ? popups->GetActivePopup() : nullptr;
    return popup && !popup->IsOpening && !popup->IsClosing ? popup : nullptr;
  }
  void Run(float seconds) {
    for (int i = 0; i < seconds * 30; ++i) Game->RunFrame();
  }
  void MarkAllSeenExcept(std::initializer_list<std::string> ideas) {
    ChooseLanguage();
    // Everything is marked as seen first and the named ideas are taken out again below. In the
    // other order they would be marked as well.
    LearnTutorials();
    KnowsTutorials = false;
    for (const std::string& idea : ideas)
      Player().PlayerData().TutorialProgress.Remove(idea + TutorialViewManager::TUTORIAL_COMPLETED_MAP_KEY);
  }
  /// Unlocks, selects and starts the level at this location on the map.
  bool Enter(const char* location, size_t index) { return Select(location, index) && StartLevel(); }
  // Selects without starting, so that a test can still change the additions of the level. Returns
  // false if the world doesn't load in time.
  bool Select(const char* location, size_t index) {
    KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
    const NodeLocation place(location);
    bool isLoaded = false;
    // The node can be looked up only after its world has loaded.
    catalogue.LoadWorldAsync(
        catalogue.GetUniverse()->GetWorldByNumber(place.World), [&] { isLoaded = true; }, false);
    if (!RunUntil([&] { return isLoaded; })) return false;
    Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->ForceUnlockToLevel(place);
    const auto node = catalogue.GetLoader().GetNodeByIndex(place);
    // A node can have several levels, and `index` picks one of them. An index beyond the last one
    // throws.
    const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().at(index));
    catalogue.SelectLevel(node, level->UniqueIdentifier, level->Setup);
    Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
    return true;
  }
  static void Cheat(LevelCheatType type) {
    InputManager::Find<LevelCheatInputExtension>()->SendCheatInput(type);
  }

  // Null without a tutorial. The shared pointer lets TapAllElse keep a step and compare it later,
  // even if the tutorial has moved on.
  static std::shared_ptr<TutorialStep> Step() {
    const auto* tutorials = TutorialViewManager::Instance();
    return tutorials ? tutorials->GetActiveStep() : nullptr;
  }
  /// The button to tap: the popup's button, the target of the hand, or the button that confirms the text.
  static Component* FindButton() {
    // A tutorial may explain itself or hand over a gift in a popup. Its button comes before
    // whatever the overlay shows.
    if (auto* explanation = dynamic_cast<TutorialExplanationPopup*>(Shown()))
      return explanation->OkayButton.Get();
    if (auto* gift = dynamic_cast<ClaimBoosterTutorialPopup*>(Shown())) return gift->ClaimButton.Get();
    // Needs an existing TutorialViewManager, so this is called only after a tutorial has begun.
    const auto& overlay = *TutorialViewManager::Instance()->GetOverlayController();
    // The hand's container may also hold buttons that are switched off, and these are passed over.
    for (Component* button : overlay.PointerContainer->GetComponentsInChildren<ClickyButton>(false)) {
      if (button->IsRunning()) return button;
    }
    // May be null while a step is still building up, which makes WaitForStep wait on.
    return overlay.Object().GetComponentInChildren<ClickyButton>();
  }
  /// The swap that the current step waits for. Null if it doesn't wait for one.
  static BoardInteractionTutorialExtension* FindMove() {
    const auto step = Step();
    const auto board = step ? step->GetExtensionType<BoardInteractionTutorialExtension>() : nullptr;
    // The step owns the extension, so the plain pointer is meant for immediate use and not to be
    // kept over frames.
    return board && board->IsWaitingForPlayerMove() ? board.get() : nullptr;
  }
  // Also succeeds when no tutorial is active any more, so callers have to check that before they
  // follow a step.
  bool WaitForStep() {
    return RunUntil([&] { return !TutorialViewManager::IsActive() || FindMove() || FindButton(); });
  }
  void FollowTutorialStep() {
    // A swap goes before a button, so a step that waits for a move isn't answered with a tap.
    // Without a move there must be a button, which WaitForStep ensures.
    if (const auto* move = FindMove()) {
      const auto& cells = move->TouchableBoardLocations;
      const auto& board = *Game->FindComponent<BoardView>();
      // Swipes from the first to the last touchable cell. For a swap of two cells these are the
      // two to exchange.
      Swipe(*board.GetCellView(cells.front()), *board.GetCellView(cells.back()));
    } else {
      Tap(*FindButton());
    }
    Run(0.3f);
  }
  /// Follows the tutorial from its first to its last step.
  void Follow(const std::string& idea) {
    // Compares the name of the active tutorial, so the loop below also ends when another one
    // follows directly.
    const auto isTaught = [&] {
      const auto* tutorials = TutorialViewManager::Instance();
      return tutorials && tutorials->GetActiveConcept() == idea;
    };
    ASSERT_TRUE(RunUntil(isTaught)) << idea;
    for (int step = 1; isTaught(); ++step) {
      ASSERT_TRUE(WaitForStep()) << idea << ", step " << step;
      // Gives the animations time before the picture and the tap. The tutorial may end meanwhile,
      // and then there is no button left to follow, hence the second check.
      Run(1.5f);
      if (!isTaught()) break;
      TakePicture(fmt::format("{}-{}", idea, step));
      // Comes before the step is followed, because the step must still be waiting after all the
      // other taps.
      if (TapsAllElse) TapAllElse();
      FollowTutorialStep();
    }
    EXPECT_TRUE(TutorialViewManager::HasSeenLimitedToOneTimeTutorial(idea));
    // The overlay needs a moment to fade out before it is checked.
    Run(1);
    TakePicture(idea + "-after");
    const AnimatedDimmer& plane = *TutorialViewManager::Instance()->GetOverlayController()->CutoutPlane;
    // The dark overlay must be gone, unless the next tutorial has begun.
    EXPECT_TRUE(TutorialViewManager::IsActive() || !plane.IsActive());
  }
  /// Taps outside the highlighted area, which must have no effect.
  void TapAllElse() {
    const auto step = Step();
    const Vec2 size = Game->ScreenSize();
    // Covers the screen with 9 by 16 points, each in the middle of its field. On a screen of 540
    // by 960 they lie 60 apart and start at 30.
    for (float y = size.Y / 32; y < size.Y; y += size.Y / 16) {
      for (float x = size.X / 18; x < size.X; x += size.X / 9) {
        // Asked again for each point, because the openings move while the frames run.
        if (IsShown({x, y})) continue;
        // Press and release get a frame each, so that the game sees a complete tap.
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
          Game->GetInput().PushTouch(0, phase, {x, y});
          Game->RunFrame();
        }
      }
    }
    // Leaves time for a late reaction. Then the very same step must still be active and have
    // something to follow.
    Run(0.5f);
    EXPECT_EQ(Step(), step);
    EXPECT_TRUE(FindMove() || FindButton());
  }
  /// Whether the point is in an opening of the dark overlay or on the highlighted button. Both are animated,
  /// so a margin of a tenth of their size counts as inside.
  static bool IsShown(Vec2 place) {
    // The touch is in screen coordinates, but the button and the openings are compared in world
    // coordinates.
    const Vec2 touched = Camera::Main()->ScreenToWorld({place.X, place.Y, 0}).XY();
    const auto& plane = TutorialViewManager::Instance()->GetOverlayController()->CutoutPlane;
    const auto isIn = [&](const RectTransform& area) {
      const Rect rect = area.WorldRect();
      const Vec2 edge = rect.Size() * 0.1f;
      // Widens the area on all sides. A width of 100 starting at 50 gets an edge of 10 and reaches
      // from 40 to 160, instead of 50 to 150.
      return Rect{rect.X - edge.X, rect.Y - edge.Y, rect.Width + 2 * edge.X, rect.Height + 2 * edge.Y}
          .Contains(touched);
    };
    Component* button = FindButton();
    // A step that waits for a swap may have no button, and entries of Cutouts may be null.
    return (button && isIn(*button->GetRect())) || std::ranges::any_of(plane->Cutouts, [&](const auto& hole) {
             return hole && isIn(hole->MakeRect());
           });
  }
  /// Plays the first levels from a new save.
  void PlayFirstLevels() {
    KnowsTutorials = false;
    Game->GetScenes().Load(KQConstants::SplashSceneName);
    const Handle<SplashSceneController> title = Game->FindComponent<SplashSceneController>();
    ASSERT_TRUE(RunUntil([&] {
      // The film may start some frames after the scene, so each check looks for it again and skips
      // it until the play button works.
      if (auto* film = Game->FindComponent<VideoController>()) film->Skip();
      return title->PlayBtn->IsRunning();
    }));
    ChooseLanguage();
    Recording.Start(*Game);
    Tap(*title->PlayBtn);
    // One entry for each level, with its tutorials in the order they appear. The first entry
    // spells out its type, because bare braces alone give the loop nothing to deduce it from.
    for (const std::vector<std::string>& ideas :
         {std::vector<std::string>{"first-swap", "complete-orders"}, {"missicles"}, {"collect-mode"}}) {
      for (const std::string& idea : ideas) Follow(idea);
      // The swap may cause a long cascade, which may even win the level.
      const auto hasWon = [] { return dynamic_cast<YouWinPopup*>(Shown()) != nullptr; };
      // Waits for either outcome. The cheat may be sent only if the cascade hasn't won the level
      // already.
      ASSERT_TRUE(RunUntil([&] { return hasWon() || MayPlayerMove(); }));
      if (!hasWon()) Cheat(LevelCheatType::Win);
      ASSERT_TRUE(RunUntil(hasWon));
      Run(2);
      // hasWon has checked the type of this popup, so a static cast is enough.
      Tap(*static_cast<YouWinPopup*>(Shown())->NextBtn);
      // The last level has no successor in the list, so the test doesn't continue over the map
      // after it.
      ASSERT_TRUE(ideas.front() == "collect-mode" || GoOn());
    }
  }
  /// Continues over the map into the next level and closes the popups on the way.
  bool GoOn() {
    // Keeps hold of the level that was just won. The handle turns false when that scene is gone,
    // which tells the next level from this one.
    const Handle<LevelSceneController> last = Scene();
    // 1.5 seconds between two taps, like a player.
    const int framesBetween = 45;
    return RunUntil([&, frame = 0]() mutable {
      // Checked on every frame, while the actions below happen once in 45 frames and one at a
      // time. The branches are ordered by what blocks the player first: tutorial, conversation,
      // popup, drawer, map.
      if (!last && Scene()) return true;
      if (++frame % framesBetween != 0) return false;
      const auto* chat = DeliveryNarrativeViewManager::Instance();
      auto* drawer = Game->FindComponent<DrawerView>();
      if (TutorialViewManager::IsActive()) {
        // If the step isn't ready, nothing happens in this turn. The other branches must not act
        // while a tutorial is active.
        if (FindMove() || FindButton()) FollowTutorialStep();
      } else if (DeliveryNarrativeViewManager::IsActive()) {
        // `chat` may be null, so it is used only where a conversation is known to be active.
        if (chat->NextButton->IsRunning()) Tap(*chat->NextButton);
      } else if (const auto* entry = dynamic_cast<EnterLevelPopup*>(Shown())) {
        Tap(*entry->EnterLevelButton);
      } else if (drawer && drawer->IsOpen()) {
        drawer->Close();
      } else if (IsOnMap() && !KQPopupAccessor::Instance()->IsActive()) {
        // Asks for any active popup instead of using Shown, which is also null while a popup
        // opens. A tap on the map at that moment would come too early.
        const auto progress = Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
        // Selecting the highest unlocked node leads to the entry popup, which a later turn
        // confirms.
        Game->FindComponent<MapSceneController>()->SagaMap->SelectNode(*progress->HighestNodeUnlocked);
      }
      return false;
    });
  }
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
  /// Taps outside the highlighted area before following the hand.
  bool TapsAllElse = false;
  Film Recording;
};

}  // namespace

TEST_F(TutorialsByHand, LeadThroughTheFirstLevels) {
  PlayFirstLevels();
}

TEST_F(TutorialsByHand, TakeNoOtherTouches) {
  // The same levels once more, now with taps all over the darkened area before each step.
  TapsAllElse = true;
  PlayFirstLevels();
}

TEST_F(TutorialsByHand, FrequentLossesTriggerTheBoosterReminder) {
  ASSERT_TRUE(StartFirstLevel());
  const std::string idea = "generic-mid-game-booster-reminder";
  MarkAllSeenExcept({idea});
  Player().PlayerData().BoosterInventory.Set(BoosterOptions::TilePop, 1);
  ASSERT_TRUE(Enter("main_1_6", 0));
  const auto selection =
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  // Writes two losses into the history of the selected level instead of losing it twice. The
  // selection exists only after Enter.
  Player()
      .PlayerData()
      .History.Game
      .GetLevelHistory(selection->Node.get(),
                       LevelLocation(selection->Node.get(), selection->UniqueIdentifier))
      ->NumberOfLossesBeforeWinning = 2;
  // A reference, so the loop sees each change of the label. It is valid as long as this level
  // stays loaded.
  const auto& moves = Game->FindComponent<MovesHudView>()->Label->Text;
  while (std::atoi(moves.c_str()) > 6) {
    const std::string before = moves;
    Cheat(LevelCheatType::UseMove);
    // Waits until the counter has changed before the next cheat. Otherwise several could be sent
    // for one displayed value and take away more moves than intended.
    ASSERT_TRUE(RunUntil([&] { return moves != before; }));
  }
  // The cheats stop at 6 moves. The reminder has to come after a real move from there.
  ASSERT_TRUE(MakeMove());
  Follow(idea);
  EXPECT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
}

TEST_F(TutorialsByHand, ComeOnceTheMovesOfABoosterWereCounted) {
  ASSERT_TRUE(StartFirstLevel());
  MarkAllSeenExcept({"conveyor-belts"});
  ASSERT_TRUE(Select("main_2_4", 0));
  const auto selection =
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  // Adds the booster between selecting and starting the level, which is why this test uses Select
  // and not Enter.
  dynamic_cast<KQLevelAdditions&>(*selection->Additions).IncludedPreBoosters = {BoosterOptions::Moves};
  BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  ASSERT_TRUE(RunUntil([] { return TutorialViewManager::IsActive(); }));
  // When the tutorial begins, the counter must already include the moves of the booster. A
  // tutorial that came too early would find a smaller number.
  EXPECT_EQ(Game->FindComponent<MovesHudView>()->Label->Text, "25");
}

TEST_F(TutorialsByHand, TheFirstBossLeavesABox) {
  ASSERT_TRUE(StartFirstLevel());
  MarkAllSeenExcept({"mystery-box"});
  ASSERT_TRUE(Enter("main_1_10", 0));
  Cheat(LevelCheatType::Win);
  ASSERT_TRUE(RunUntil([] { return dynamic_cast<YouWinPopup*>(Shown()); }));
  Run(1);
  // The tutorial belongs to the way back from the level, so it is expected only after the popup
  // has been left.
  Tap(*static_cast<YouWinPopup*>(Shown())->NextBtn);
  Follow("mystery-box");
}

TEST_F(TutorialsByHand, TheSecondLevelOfAShopFollowsTheFirst) {
  ASSERT_TRUE(StartFirstLevel());
  MarkAllSeenExcept({"shop-enter-second-level"});
  ASSERT_TRUE(Enter("main_2_shop_1", 0));
  Cheat(LevelCheatType::Win);
  // Levels of a shop end in a popup of their own type, so waiting for YouWinPopup would not work
  // here.
  ASSERT_TRUE(RunUntil([] { return dynamic_cast<YouWinShopLevelPopup*>(Shown()); }));
  Run(1);
  Tap(*static_cast<YouWinShopLevelPopup*>(Shown())->NextBtn);
  Follow("shop-enter-second-level");
  // The test never starts the second level itself. That the player may move shows that the
  // tutorial has led into it.
  EXPECT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
}

TEST_F(TutorialsByHand, TheFirstDiamondBoxLeadsToTheInventory) {
  // The map must be running before the player's tutorials and progress are changed.
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  MarkAllSeenExcept({"unlimited-booster-intro", "inventory"});
  // Shops give diamond shards, and the first shop is in the second world.
  Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->ForceUnlockToLevel(
      NodeLocation("main_2_3"));
  Player().DiamondFragmentsModule.SetFragments(2);
  // Loads the map again, so that it starts with the changed progress and fragments and opens the
  // popup for them.
  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([] { return Shown() && Shown()->Identifier == "Meta2_Puzzle_Popup"; }));
  Run(2.5f);
  Tap(*Shown()->Object().Find("Window/Stage/Box/Touch")->GetComponent<Button>());
  Follow("unlimited-booster-intro");
  // The second tutorial has to follow the first without another tap in between.
  Follow("inventory");
}
