/*
 * Drives gate, mystery box, diamond and shop popups the way a player does and checks what each
 * does to coins, progress and the selected level. Each test opens a popup through the game's own
 * entry points, taps its parts by their object paths and runs the game between taps so that the
 * next popup can appear. Balances are read before and after, because the tests care about one
 * price, one reward or none, whatever way a popup is left.
 */
#include <gtest/gtest.h>

#include "PopupStage.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/account/AccountData.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/PopupOpenings.h"
#include "presentation/popups/RewardPopups.h"
#include "ui/popups/gates/EnterGatePopup.h"

namespace {

using GatesAndBoxesTest = PopupStage;

}  // namespace

TEST_F(GatesAndBoxesTest, ABossIsSkippedForOnePriceAndTheTruckDrivesOn) {
  const auto node = Node<GateNodeProfile>("main_1_11");
  auto* gate =
      static_cast<EnterGatePopup*>(PopupOpenings::Show(MapPopups::GetGateEnterPopup(node, nullptr, nullptr)));
  ASSERT_TRUE(gate);
  Run(1);
  EXPECT_TRUE(gate->SkipButton->Object().IsActive());
  // Read before the skip, as the start of the distance that is checked at the end.
  const float before = gate->Truck->Container->AnchoredPosition().X;
  const int coins = Coins();
  TapOften("Window/Buttons/Skip");
  Run(2);
  ASSERT_NE(Shown(), gate);
  // The first try has to fail: without coins the tap must leave the gate's progress at zero.
  Player().WalletModule.SetCoins(0);
  TapOften("Window/Buttons/Coins");
  Run(2);
  ASSERT_EQ(Progress()->GetGateProgress(node.get(), true)->NumberOfDefeatedLevels, 0)
      << "skipped without enough coins";
  // Closes what the failed payment has opened, so that the same coin button can be tapped again.
  Shown()->GoBack();
  Run(2);
  Player().WalletModule.SetCoins(coins);
  TapOften("Window/Buttons/Coins");
  EXPECT_LT(Coins(), coins);
  // Measured directly after the taps and compared again after more time has run, so a second
  // charge that arrives late would be noticed.
  const int paid = coins - Coins();
  Run(3);
  EXPECT_EQ(coins - Coins(), paid);
  EXPECT_EQ(Progress()->GetGateProgress(node.get(), true)->NumberOfDefeatedLevels, 1);
  EXPECT_EQ(Shown(), gate);
  Run(1);
  EXPECT_GT(gate->Truck->Container->AnchoredPosition().X, before + 100);

  TapOften("Window/Buttons/Play");
  Run(1);
  ASSERT_TRUE(Shown());
  EXPECT_EQ(Shown()->Identifier, "EnterLevelPopup");
  // One of the gate's levels now counts as defeated, so playing continues with the second.
  EXPECT_EQ(Catalogue().GetSelector().GetActiveLevelSelection()->UniqueIdentifier, "boss-1-2");
}

TEST_F(GatesAndBoxesTest, ABoxGivesItsContentsOnceHoweverItEnds) {
  auto& rewards = Services::Need<KQRewardablesManager>();
  // The first pass opens and claims the box by touches; the second destroys the popup before the
  // box is opened. Both must pay.
  for (const bool isDestroyed : {false, true}) {
    const int coins = Coins();
    int claimed = 0;
    rewards.RewardAll({{"mystery_gold", 1}}, "test", [&] { ++claimed; });
    ASSERT_TRUE(Shown());
    Run(1);
    // Going back must neither close the unopened box nor pay it out: the lines below still need
    // the popup.
    Shown()->GoBack();
    EXPECT_EQ(Coins(), coins);
    if (isDestroyed) {
      Shown()->Object().Destroy();
    } else {
      TapOften("Screen/Stage/Box/Touch");
      Run(2);
      TapOften("Screen/Stage/Claim");
      EXPECT_EQ(claimed, 1);
    }
    Run(1);
    const int given = Coins() - coins;
    EXPECT_GE(given, 80);
    EXPECT_LE(given, 240);
    EXPECT_FALSE(Shown());
  }
}

TEST_F(GatesAndBoxesTest, TheLastShardTurnsTheDiamondIntoABox) {
  LiveOpsManager& events = Services::Need<LiveOpsManager>();
  // The profile is cached under its identifier before the event is queued, and the flush makes the
  // queue take effect. For "first-gold" the queued name is "Default_first-gold".
  const auto start = [&](const char* id, const char* event) {
    events.Cache(LiveOpsEventIdentifier(id), ProfileParser::ImportProfile<LiveOpsEventProfile>(event));
    events.Queue({std::string("Default_") + id, ""});
    events.Flush("");
  };
  // Fixes the first diamond's box to one that holds coins, so a higher balance shows that it was
  // opened.
  start("first-gold", R"({
        "Variables": {"MysteryBoxes.LevelTriggers": {"DefaultVariable":
          {"ClassId": "RewardsMysteryBoxTriggerPointsProfile", "DiamondBoxFTUEMysteryBoxIdentifier": "mystery_gold"}}},
        "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})");
  auto& fragments = Player().DiamondFragmentsModule;
  int done = 0;
  // The first diamond is full with 2 fragments, a later one with 6. So 1 and 4 only show the
  // popup, while 2 and 6 turn into a box.
  for (const int held : {1, 2, 4, 6}) {
    const bool isFirst = !fragments.HasOpenedADiamondBox();
    const int coins = Coins();
    fragments.SetFragments(held);
    RewardPopups::ShowGainDiamondFragmentPopup(isFirst, [&] { ++done; });
    Run(3);
    if (held == 2 || held == 6) {
      // The fragments are spent as soon as the diamond becomes a box, before the player touches
      // it.
      EXPECT_EQ(fragments.GetFragments(), 0);
      EXPECT_TRUE(Shown()->Object().Find("Window/Stage/Box/Diamond")->IsSelfActive());
      Shown()->GoBack();
      TapOften("Window/Stage/Box/Touch");
      Run(2.5f);
    }
    TapOften("Window/Next");
    Run(1);
    EXPECT_FALSE(Shown());
    EXPECT_EQ(Coins() > coins, held == 2 || held == 6);
  }
  EXPECT_EQ(done, 4);

  // Replaces the diamond's box by one without contents. Six fragments would fill the diamond, but
  // must be kept when there is nothing to give for them.
  start("no-diamonds", R"({
        "Variables": {"MysteryBoxes.Standard": {"DefaultVariable":
          {"ClassId": "StandardRewardsMysteryBoxesProfile", "MysteryBoxes": {"mystery_diamond": {}}}}},
        "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})");
  fragments.SetFragments(6);
  RewardPopups::ShowGainDiamondFragmentPopup(false, nullptr);
  Run(3);
  EXPECT_TRUE(Shown());
  EXPECT_EQ(fragments.GetFragments(), 6) << "an empty box costs nothing";
}

TEST_F(GatesAndBoxesTest, AShopIsLeftOnlyWithItsProgressLost) {
  LoadWorld(2);
  // One defeated level is the progress at stake, and it makes "shop-1-2" the selected level.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 1;
  const auto progress = Progress()->GetShopProgress(Node<ShopNodeProfile>("main_2_shop_1").get(), true);
  // Set beforehand to show that leaving resets the session's count but not the lasting completion.
  progress->Completed = true;
  Popup* entry = PopupOpenings::Show(
      MapPopups::GetEnterShopPopup(false, Node<ShopNodeProfile>("main_2_shop_1"), nullptr));
  ASSERT_TRUE(entry);
  EXPECT_EQ(Catalogue().GetSelector().GetActiveLevelSelection()->UniqueIdentifier, "shop-1-2");
  Run(1);
  // Going back asks first. Staying returns to the same popup with the count unchanged; leaving
  // sets it to 0.
  entry->GoBack();
  Run(1);
  TapOften("Window/Buttons/Stay");
  Run(1);
  EXPECT_EQ(Shown(), entry);
  EXPECT_EQ(Services::Need<ClientSessionData>().CurrentShopDefeatedLevels, 1);
  entry->GoBack();
  Run(1);
  TapOften("Window/Buttons/Leave");
  EXPECT_EQ(Services::Need<ClientSessionData>().CurrentShopDefeatedLevels, 0);
  EXPECT_TRUE(progress->Completed) << "what was finished once stays so";
  EXPECT_NE(Shown(), entry);
}
