/*
 * Leads the map, its shop tips, the drawer and the delivery chats through several window shapes
 * and two languages, and fails wherever FindLostTexts() reports a text. Each test brings the game
 * into a state, runs some frames so that the layout can follow, and then looks. Look() names the
 * state and the screen size in its failure and in the optional picture. Progress, language and
 * window size carry over from one pass to the next, so the order of the steps matters.
 */
#include <gmock/gmock.h>

#include "LostTexts.h"
#include "MapPlayer.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/story/KQStoryMissionService.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/views/ToolTip.h"
#include "ui/drawer/DeliveriesNavigatorWindow.h"
#include "ui/drawer/DrawerView.h"
#include "ui/map/ShopNodeButton.h"
#include "ui/popups/missions/ToastOverlayController.h"

namespace {

/// The map of every world and the drawer. With PICTURES set to a folder, saves screenshots there.
class MapTextsTest : public MapPlayer {
 protected:
  void Run(int frames) {
    for (int i = 0; i < frames; ++i) Game->RunFrame();
  }
  void Look(const std::string& what) {
    const Vec2 size = Game->ScreenSize();
    const std::string name = fmt::format("{}-{}x{}", what, size.X, size.Y);
    // An expectation and not an assertion, so the tour goes on and one run reports all states with
    // faults. A name such as 1-way-400x900 tells them apart and keeps the pictures from replacing
    // each other.
    EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty()) << name;
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }
  // Changes the size of the screen and doesn't restore it, so the game goes on in the last shape,
  // 1920x1080.
  void LookInEveryWindow(const std::string& what) {
    for (const Vec2 size : WindowShapes) {
      Game->SetScreenSize(size);
      Run(2);
      Look(what);
    }
  }
  /// Opens the map of this world. Boxes earned on the way are discarded.
  bool OpenWorld(int world) {
    // Reports the box as done at once, so whatever waits for it can go on without a popup.
    Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>()->ShowBox =
        [](const auto&, const auto& done) { done(); };
    // Starts a delivery that isn't completed by unlocking levels.
    Services::Need<KQStoryMissionService>().StartFreshStoryMission("pier-breakfast");
    PlayerManager& player = Services::Need<PlayerManager>();
    player.UniverseProgressModule.GetActiveSagaMapProgressProfile()->ForceUnlockToLevel(
        NodeLocation("main", world, "", 2));
    // Lets the unlocking take effect first, so that boxes which arrive during these frames are
    // cleared as well.
    Run(30);
    player.PlayerData().UnclaimedBoxes.clear();
    // Gives each booster a count of five digits, so the long numbers have to fit too.
    for (const std::string& booster : BoosterOptions::Available())
      player.PlayerData().BoosterInventory.Set(booster, 23456);
    Game->GetScenes().Load(KQConstants::MapSceneName);
    if (!RunUntil([&] { return IsOnMap(); })) return false;
    // Waits until all notifications about completed goals have been shown.
    int quietFrames = 0;
    return RunUntil([&] {
      // Only 61 frames in a row without a note end the wait, so a short gap between two notes
      // doesn't.
      quietFrames = ToastOverlayController::Instance()->GetActivePopup() ? 0 : quietFrames + 1;
      return quietFrames > 60;
    });
  }
  static void ShowTip(const ShopNodeButton& shop) {
    auto* way = shop.Object().GetComponentInParent<ScrollView>();
    const Rect screen = way->GetRect()->WorldRect();
    const auto isSeen = [&] { return screen.Contains(shop.GetTransform().Position().XY()); };
    // Scrolls in steps of a tenth until the shop lies in the view. The condition is tested before
    // each step, so a shop that is already visible isn't moved.
    for (float at = 0; at < 1 && !isSeen(); at += 0.1f) way->SetVerticalPosition(at);
    shop.ToolTip->DisplayToolTip(LocalizationManager::Instance->Localize("SHOP_TOOLTIP_LOCKED"));
  }
};

}  // namespace

TEST_F(MapTextsTest, CanBeReadInEveryWindow) {
  ASSERT_TRUE(OpenMap());
  const size_t worlds = Services::Need<UniverseAccessor>().GetManager().GetUniverse()->Worlds.size();
  for (int world = 1; world <= static_cast<int>(worlds); ++world) {
    LocalizationManager::Instance->SwitchToLanguageIfAvailable(world == 1 ? "English" : "German");
    ASSERT_TRUE(OpenWorld(world));
    // Fetched for each world, because OpenWorld() has loaded the scene again.
    DrawerView& drawer = *Game->FindComponent<DrawerView>();
    for (const Vec2 size : WindowShapes) {
      Game->SetScreenSize(size);
      Run(2);
      Look(fmt::format("{}-way", world));
      for (const ShopNodeButton* shop : Game->FindComponents<ShopNodeButton>()) {
        ShowTip(*shop);
        Run(10);
        Look(fmt::format("{}-shop", world));
        // Hides the tip so that it isn't part of the next look.
        shop->ToolTip->Object().SetActive(false);
      }
      // The deliveries tab is left out, because opening it starts a dialogue.
      for (const char* window : {NavigatorViewOptionKeys::Settings, NavigatorViewOptionKeys::Inventory,
                                 NavigatorViewOptionKeys::Map, NavigatorViewOptionKeys::Inbox}) {
        if (!drawer.Nav->GetButtonForOption(window)) continue;
        drawer.ChangeWindowViewState(window);
        Run(12);
        Look(fmt::format("{}-{}", world, window));
      }
      drawer.Close();
      Run(20);
    }
  }
}

TEST_F(MapTextsTest, DeliveriesCanBeReadInEveryWindow) {
  ASSERT_TRUE(OpenMap());
  auto& story = Services::Need<PlayerManager>().PlayerData().StoryMissionSave;
  story.SystemIsAlreadyUnlocked = story.HasSeenFirstMissionStory = true;
  auto& deliveries = Services::Need<KQStoryMissionService>();
  DrawerView& drawer = *Game->FindComponent<DrawerView>();
  for (const std::string language : {"German", "English"}) {
    LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    ASSERT_TRUE(deliveries.StartFreshStoryMission("pier-breakfast"));
    // A reward of several boosters has an icon for each.
    const auto& task = deliveries.GetActiveChainMission()->ProgressesList.back();
    // Changes a copy, so the reward is added for this task without touching the mission data it
    // came from.
    const auto generous = std::static_pointer_cast<Mission>(task->MissionData->Copy());
    generous->OptionalRewards.emplace().RewardList = {{BoosterOptions::TilePop, 4}};
    task->AttachMission(generous);
    drawer.ChangeWindowViewState(NavigatorViewOptionKeys::Deliveries);
    const auto* talk = DeliveryNarrativeViewManager::Instance();
    ASSERT_TRUE(RunUntil([&] { return talk->IsActive() && talk->NextButton->IsRunning(); }));
    Run(15);
    LookInEveryWindow("chat-" + language);
    talk->NextButton->Invoke();
    ASSERT_TRUE(RunUntil([&] { return !talk->IsActive(); }));
    Run(30);
    LookInEveryWindow("tasks-" + language);
    // Moves the end to the present, so the window shows the expired state without a long wait.
    deliveries.GetActiveChainMission()->FinishUnixTime = TimeUtils::GetTimeNowInMilliseconds();
    const auto* window = Game->FindComponent<DeliveriesNavigatorWindow>();
    ASSERT_TRUE(RunUntil([&] { return window->OutOfTimeContainer->IsActive(); }));
    LookInEveryWindow("late-" + language);
    drawer.Close();
    Run(20);
    // Replaces the expired delivery with a new one, whose first task can be completed to bring up
    // the note.
    ASSERT_TRUE(deliveries.StartFreshStoryMission("pier-breakfast"));
    Services::Need<MissionLifecycle>().AdvanceObjective("pier-breakfast-1", 40);
    ASSERT_TRUE(RunUntil([] { return ToastOverlayController::Instance()->GetActivePopup(); }));
    Run(12);
    LookInEveryWindow("done-" + language);
    // Otherwise the note could still be on the screen in the pass for the next language.
    ASSERT_TRUE(RunUntil([] { return !ToastOverlayController::Instance()->GetActivePopup(); }));
  }
}
