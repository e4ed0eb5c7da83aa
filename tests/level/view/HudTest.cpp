/*
 * Runs the real HUD template with shipped data and checks what the player would see after a given
 * number of frames. Some tests call the overlay extension directly. Others wrap a package in a
 * watcher, hand it to a `HudView` linked to that extension, and follow the watcher's completion
 * mark. Time moves only through `Game.Run`, so an expectation placed straight after a call checks
 * its immediate effect, and one after a run checks the animation.
 */
#include <gmock/gmock.h>

#include "ShippedData.h"
#include "engine/StandardParts.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/platform/Input.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/UiImage.h"
#include "level/match3/boosters/PlusMoveBooster.h"
#include "level/match3/input/ValidMoveSearchMechanic.h"
#include "level/match3/matching/BigMatchFeedbackMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"
#include "level/view/LevelViewComponents.h"
#include "level/view/hud/HudView.h"
#include "presentation/PresentationComponents.h"

namespace {

/// The shipped HUD at 60 frames a second.
class HudTest : public testing::Test {
 protected:
  // The component classes are registered before the template is instantiated, because
  // `GetComponent` must find the HUD's parts on the new object.
  HudTest() : Game(WithShippedData(1 / 60.0f)) {
    AddStandardParts(Game);
    AddPresentationComponents(Game.GetClasses());
    AddLevelViewComponents(Game.GetClasses());
    EngineObject& made = Game.GetResources().Load<ObjectTemplate>("level/hud")->Instantiate();
    Hud = made.GetComponent<GeneralHudOverlayExtensionView>();
    Game.Run(2);
  }
  /// Creates the view that shows the level's packages in the HUD.
  HudView& MakeView() {
    HudView& view = Game.Create("view").AddComponent<HudView>();
    // The view sits on an object of its own, outside the HUD template, so the link has to be set
    // by hand.
    view.HudExtension = Hud;
    return view;
  }
  // Calls the view without a controller, so the check that a controller would make first is
  // repeated here. The watcher is returned so that the test can see when the package is released.
  static WatcherPtr Show(HudView& view, std::shared_ptr<const BaseUpdatePackage> package) {
    const WatcherPtr watcher = BaseUpdatePackageWatcher::Wrap(std::move(package), {});
    EXPECT_TRUE(view.DoesViewRespondToPackage(*watcher->Package));
    view.DoUpdate(watcher);
    return watcher;
  }
  static std::shared_ptr<BigMatchFeedbackPackage> BigMatch(int level) {
    auto package = std::make_shared<BigMatchFeedbackPackage>();
    package->Level = level;
    return package;
  }
  bool IsWordShown(const char* word) const { return Hud->BigWordsHud->BigWords.Get(word)->IsActive(); }
  std::string Score() {
    std::string text;
    // The digits come with the units first, so each text goes in front: "0", "0", "0", "1" gives
    // "1000".
    for (const auto& digit : Hud->ScoreHud->DigitObjects()) text = digit->Lbl->Text + text;
    return text;
  }
  /// The texts that a label shows during the given frames.
  std::vector<std::string> Watch(const Label& label, int frames) {
    // The list starts with the text from before the first frame and grows only on a change. A text
    // that stays between two calls therefore ends one list and begins the next, as "6" does below.
    std::vector<std::string> shown{label.Text};
    while (frames-- > 0) {
      Game.Run(1);
      if (label.Text != shown.back()) shown.push_back(label.Text);
    }
    return shown;
  }

  Engine Game;
  // Not owned. The object belongs to the engine, so a test that destroys it must not use this
  // pointer afterwards.
  GeneralHudOverlayExtensionView* Hud = nullptr;
};

}  // namespace

TEST_F(HudTest, MovesFlipToEachCountInTurn) {
  const Label& label = *Hud->MovesHud->Label;
  const Color normal = label.Style.Color;
  // The first count appears without a frame passing, while the three that follow are queued and
  // flip one after another.
  Hud->RespondToMovesUpdate(8);
  for (int moves : {7, 6, 5}) Hud->RespondToMovesUpdate(moves);
  EXPECT_THAT(Watch(label, 30), testing::ElementsAre("8", "7", "6"));
  EXPECT_EQ(label.Style.Color, normal);
  EXPECT_THAT(Watch(label, 30), testing::ElementsAre("6", "5"));
  // The colour belongs to the count on display: it is still normal at 6 and changes with 5,
  // although 5 was reported long before.
  EXPECT_EQ(label.Style.Color, Hud->MovesHud->LowMovesColor);

  // 10 is the new total, not the number of moves added. The label climbs from 5 in single steps,
  // and the 11 reported meanwhile waits its turn.
  Hud->MovesHud->ShowPlusBooster(10);
  Hud->RespondToMovesUpdate(11);
  EXPECT_THAT(Watch(label, 120), testing::ElementsAre("5", "6", "7", "8", "9", "10", "11"));
}

TEST_F(HudTest, BoostersFadeWhileNoMovesAreLeft) {
  const auto* buttons = Hud->MidGameBoosterHud->BoosterContainer->GetComponent<UiGroup>();
  Hud->RespondToMovesUpdate(0);
  // No frame runs before either check, so the fade must be set within the call itself.
  EXPECT_LT(buttons->Alpha, 1);
  Hud->ShowPlusBooster(5);
  EXPECT_EQ(buttons->Alpha, 1);
}

TEST_F(HudTest, LeftoverMovesAreCountedDownToZero) {
  for (const int moves : {4, 3, 2}) Hud->RespondToMovesUpdate(moves);
  Hud->MovesHud->TurnOffMovesUpdateQueue();
  // Each call takes one from the last reported count, 2, and so ends at 0. Counting from the 4
  // still on the label would end at 2.
  for (int i = 0; i < 2; ++i) Hud->MovesHud->TakeOne();
  Game.Run(60);
  EXPECT_EQ(Hud->MovesHud->Label->Text, "0");
}

TEST_F(HudTest, TheLatestScoreShowsOnceTheDigitsRest) {
  Hud->DisplayTotalScore(0);
  Game.Run(30);
  EXPECT_EQ(Score(), "0");
  Hud->DisplayTotalScore(999);
  // No frame has passed since 999, so this total arrives before its digits have turned, and it
  // also needs a fourth digit.
  Hud->DisplayTotalScore(1000);
  // An older total that arrives late must not replace the latest one.
  Hud->DisplayTotalScore(400);
  Game.Run(60);
  EXPECT_EQ(Score(), "1000");
  Hud->DisplayTotalScore(1050);
  int flipping = 0;
  // From 1000 to 1050 only the tens differ, so one digit plays and three stay still.
  for (const auto& digit : Hud->ScoreHud->DigitObjects()) flipping += digit->IsPlaying;
  EXPECT_EQ(flipping, 1) << "only what changes flips";
}

TEST_F(HudTest, TheStarMeterNeverFalls) {
  const auto meter = [&] {
    return Hud->StarsHud->Object().Find("Fill")->GetComponent<UiImage>()->FillAmount;
  };
  Hud->AnimateStars(1, 0.5f);
  Game.Run(10);
  EXPECT_LT(meter(), 0.2f) << "it rises smoothly";
  Game.Run(60);
  EXPECT_NEAR(meter(), 0.455f, 0.001f);
  // A lower target than the one already reached must leave the meter where it is.
  Hud->AnimateStars(0, 0.5f);
  Game.Run(60);
  EXPECT_NEAR(meter(), 0.455f, 0.001f);
  Hud->AnimateStars(3, 0);
  Game.Run(90);
  EXPECT_NEAR(meter(), 1, 0.001f);
}

TEST_F(HudTest, BiggerMatchesEarnBiggerWords) {
  // Tier -1 stands for no word. The pairs 10, 11 and 12, 13 pin down where tiers 3 and 4 begin,
  // and 20 shows that the last tier has no upper end.
  for (const auto& [level, tier] :
       {std::pair(4, -1), {5, 0}, {6, 0}, {7, 1}, {10, 2}, {11, 3}, {12, 3}, {13, 4}, {20, 4}}) {
    EXPECT_EQ(BoardCenterBigWordsHudView::DetermineTier(level), tier) << level;
  }
}

TEST_F(HudTest, APackageIsHeldUntilItsWordStartsToShow) {
  HudView& view = MakeView();
  // With no word to wait for, the package is completed within the call, before any frame runs.
  EXPECT_TRUE(Show(view, BigMatch(4))->IsMarkedForCompletion) << "no word";
  const WatcherPtr first = Show(view, BigMatch(5));
  auto shuffling = std::make_shared<BoardShuffleUpdatePackage>();
  shuffling->IsShuffling = true;
  const WatcherPtr second = Show(view, shuffling);
  EXPECT_FALSE(first->IsMarkedForCompletion);
  // Half a second is enough for "Match" to start, which releases the first package. The second
  // stays held because its word cannot start until "Match" has gone.
  Game.Run(30);
  EXPECT_TRUE(first->IsMarkedForCompletion);
  EXPECT_FALSE(second->IsMarkedForCompletion);
  EXPECT_TRUE(IsWordShown("Match"));
  EXPECT_FALSE(IsWordShown("Shuffle"));
  Game.Run(60);
  EXPECT_TRUE(second->IsMarkedForCompletion);
  EXPECT_FALSE(IsWordShown("Match"));
  EXPECT_TRUE(IsWordShown("Shuffle"));

  const WatcherPtr third = Show(view, BigMatch(5));
  // The third word is still waiting behind "Shuffle". Destroying the HUD must release its package,
  // or playback would wait for it forever.
  Hud->Object().Destroy();
  Game.Run(2);
  EXPECT_TRUE(third->IsMarkedForCompletion) << "nobody is left to show it";
}

TEST_F(HudTest, TheGameStartsWhenTheBannerIsGone) {
  HudView& view = MakeView();
  Hud->RespondToMovesUpdate(20);
  auto start = std::make_shared<KQGameStartUpdatePackage>();
  auto more = std::make_shared<PlusBoosterUpdate>();
  more->Moves = 25;
  start->PreBoosterUpdates.push_back(more);
  const WatcherPtr watcher = Show(view, start);
  Game.Run(90);
  EXPECT_TRUE(Hud->ObjectiveBanner->Object().IsActive());
  EXPECT_FALSE(watcher->IsMarkedForCompletion);
  // The booster's 25 moves travel inside the start package and must not show before the banner has
  // left.
  EXPECT_EQ(Hud->MovesHud->Label->Text, "20");
  Game.Run(150);
  EXPECT_FALSE(Hud->ObjectiveBanner->Object().IsActive());
  EXPECT_TRUE(watcher->IsMarkedForCompletion);
  EXPECT_EQ(Hud->MovesHud->Label->Text, "25");
  // Going from 20 to 25 is a booster's gift, not a move; only the drop to 24 counts as one.
  EXPECT_FALSE(Hud->HasMoved());
  Hud->RespondToMovesUpdate(24);
  EXPECT_TRUE(Hud->HasMoved()) << "the pause popup must warn that leaving costs a life";

  const WatcherPtr cutOff = Show(view, start);
  // After one second the banner is still up, so the package is cut off halfway and must be
  // completed all the same.
  Game.Run(60);
  view.Object().Destroy();
  Hud->Object().Destroy();
  Game.Run(2);
  EXPECT_TRUE(cutOff->IsMarkedForCompletion);
}
