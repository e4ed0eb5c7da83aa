/*
 * Opens the level entry popup in a running game and checks which boosters go into the level and
 * what happens to the player's stock. The tests open the popup with OpenEntry, press the play
 * button through TapOften and read IncludedPreBoosters from the active level selection. The
 * fixture starts every test on the map and collects log lines from then on, and a single collected
 * line fails the test. Within a test the order of steps matters, because stock and progress carry
 * over from one visit to the map to the next.
 */
#include <gtest/gtest.h>

#include "GamePlayer.h"
#include "LogLines.h"
#include "app/level/LevelSceneController.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "guidance/story/KQStoryMissionService.h"
#include "level/engine/session/LevelSession.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"

namespace {

/// Popups of the map in the running game.
class RoadPopupsTest : public testing::Test, protected GamePlayer {
 protected:
  // The log target comes first, so that lines written while the map loads count too. A constructor
  // can't use ASSERT_TRUE, which returns from the function, so a map that doesn't load is reported
  // with EXPECT_TRUE.
  RoadPopupsTest() {
    LogControl::AddTarget(Log);
    Game->GetScenes().Load(KQConstants::MapSceneName);
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
  }
  ~RoadPopupsTest() override {
    LogControl::RemoveTarget(Log);
    // GoogleTest evaluates the streamed message only when the check fails, so front() is not
    // called on an empty list.
    EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
  }

  static PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  static Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  /// Opens the popup of a level in the second world.
  Popup* OpenEntry(int number) {
    KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
    const auto world =
        std::dynamic_pointer_cast<KQWorldProfile>(catalogue.GetUniverse()->GetWorldByNumber(2));
    bool isLoaded = false;
    // The nodes of the world are read only after the callback has set the flag, so frames have to
    // run in between.
    catalogue.LoadWorldAsync(
        world, [&] { isLoaded = true; }, false);
    EXPECT_TRUE(RunUntil([&] { return isLoaded; }));
    const auto node = world->GetMainPathNodeById(number);
    // Takes the first level of the node, which must therefore have at least one.
    const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().front());
    Popup* popup = PopupOpenings::Show(MapPopups::GetLevelEnterPopup(level, node, world));
    Run(1);
    return popup;
  }
  void Run(float seconds) {
    // Runs 30 frames for each second and drops a remaining fraction of a frame.
    for (int i = 0; i < static_cast<int>(seconds * 30); ++i) Game->RunFrame();
  }
  static void TapOften(Popup& popup, const char* button) {
    // Invokes the button four times without a frame in between. A popup that handled each tap anew
    // would, for example, spend the booster more than once.
    for (int i = 0; i < 4; ++i) popup.Object().Find(button)->GetComponent<Button>()->Invoke();
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(RoadPopupsTest, BoostersAreSpentOnlyWhenTheyGoIntoTheLevel) {
  const char* id = "booster_color-clear";
  // Starts a delivery that unlocking levels can't complete, because a reward box would interrupt the test.
  ASSERT_TRUE(Services::Need<KQStoryMissionService>().StartFreshStoryMission("pier-breakfast"));
  // Progress up to level 9 of the second world unlocks the booster, which choose() requires.
  // Without this step its button is locked, as the next test shows.
  Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->ForceUnlockToLevel(
      NodeLocation("main", 2, "", 9));
  Player().PlayerData().BoosterInventory.Set(id, 2);
  Popup* popup = OpenEntry(8);
  // Captures popup by reference, so it works on the popup that OpenEntry returned last. A failed
  // ASSERT leaves only this lambda, not the test.
  const auto choose = [&] {
    auto* row = dynamic_cast<EnterLevelPopup*>(popup)->BoosterWheel.Get();
    ASSERT_FALSE(row->GetBoosterButton(id)->IsLocked());
    row->GetBoosterButton(id)->Btn->Invoke();
    EXPECT_TRUE(row->GetBoosterButton(id)->IsSelected);
  };
  // Selects the booster but backs out of the popup. The next popup is played without a selection,
  // so a choice that outlived GoBack would show up in taken().
  choose();
  Run(1);
  popup->GoBack();
  Run(1);
  // Looks up the active selection on each call and returns a copy of the list. The cast to a
  // reference throws if the additions have another type.
  const auto taken = [] {
    const auto selection =
        Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
    return dynamic_cast<KQLevelAdditions&>(*selection->Additions).IncludedPreBoosters;
  };
  popup = OpenEntry(8);
  TapOften(*popup, "Window/Play");
  EXPECT_TRUE(taken().empty());
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 2);
  EXPECT_TRUE(RunUntil([&] { return MayPlayerMove(); }));

  Game->GetScenes().Load(KQConstants::MapSceneName);
  ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
  popup = OpenEntry(8);
  choose();
  TapOften(*popup, "Window/Play");
  EXPECT_EQ(taken(), std::vector<std::string>{id});
  // One of the two boosters is gone, although the button was pressed four times.
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 1);
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  // The selection only says what was asked for. The running session must have received the same
  // booster.
  const auto& session = *Scene()->SessionBuilder.GetSession();
  EXPECT_EQ(dynamic_cast<const KQLevelAdditions&>(*session.GetAdditions()).IncludedPreBoosters,
            std::vector<std::string>{id});

  // Selected boosters are returned if the player leaves before the first move, but not later.
  const auto leave = [&] {
    Game->GetScenes().Load(KQConstants::MapSceneName);
    ASSERT_TRUE(RunUntil([&] { return IsOnMap(); }));
    Run(1);
  };
  leave();
  // No move was made, so the spent booster comes back: 1 + 1 = 2.
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 2);
  popup = OpenEntry(8);
  choose();
  TapOften(*popup, "Window/Play");
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  // One move is enough to make the booster final. The stock goes from 2 to 1 at the start and
  // stays there after leaving.
  ASSERT_TRUE(MakeMove());
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  leave();
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 1);
}

TEST_F(RoadPopupsTest, AnEventLendsABoosterThatIsStillLocked) {
  const char* id = "booster_color-clear";
  Popup* popup = OpenEntry(1);
  EXPECT_TRUE(dynamic_cast<EnterLevelPopup*>(popup)->BoosterWheel->GetBoosterButton(id)->IsLocked());
  popup->GoBack();
  Run(1);
  // The same booster now comes as a timed reward. Nothing is selected in the popup below, yet the
  // level must include it.
  Player().TimedRewardInventoryModule.AddNewlyActiveTimeReward("time-limited!booster_color-clear!60");
  popup = OpenEntry(1);
  TapOften(*popup, "Window/Play");
  const auto selection =
      Services::Need<UniverseAccessor>().GetManager().GetSelector().GetActiveLevelSelection();
  EXPECT_EQ(dynamic_cast<KQLevelAdditions&>(*selection->Additions).IncludedPreBoosters,
            std::vector<std::string>{id});
  // Lets the level finish starting, so that lines logged meanwhile still reach the check in the
  // destructor.
  EXPECT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
}
