/*
 * Sends event messages to the running game and follows each event to its end, by a claim, a
 * purchase, the clock or a change from another device. Deliver queues a message and waits for the
 * popup, Shown gives access to that popup, and CountBadges tells what stays on the map. Several
 * tests first put an event of their own into the cache of the LiveOpsManager, so that the queued
 * message finds it. The clock offset and the automatic billing answer are static and outlive a
 * test, so the code here sets them back.
 */
#include <gtest/gtest.h>

#include "MapPlayer.h"
#include "context/ApplicationContext.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "framework/core/Services.h"
#include "framework/values/TimeUtils.h"
#include "guidance/missions/MissionLifecycle.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/SocialPopups.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/billing/BillingPlugin.h"
#include "services/ads/AdsManager.h"
#include "services/online/GameSparksService.h"
#include "ui/map/BadgesHudView.h"
#include "ui/map/MapSceneController.h"
#include "ui/player/LivesView.h"
#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsMissionProgressPopup.h"
#include "ui/popups/liveops/LiveOpsPromoPopup.h"
#include "ui/popups/liveops/LiveOpsRewardPopup.h"
#include "ui/popups/missions/ToastOverlayController.h"
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"
#include "ui/popups/social/SocialLoginPopup.h"
#include "ui/store/CoinStorePopup.h"
#include "ui/store/PaymentSuccessPopup.h"

namespace {

/// The shipped events, from the incoming message to their end.
class EventsOnMapTest : public MapPlayer {
 protected:
  // The offset applies to the whole process, so tests that move the clock forward would otherwise
  // change the time for those after them.
  ~EventsOnMapTest() override { TimeUtils::DevOffset = 0; }

  // Looks at the active popup alone and returns null while it is opening or if it has another
  // type. That makes it usable both as a condition to wait for and as access to the popup
  // afterwards.
  template <class T>
  T* Shown() const {
    auto* popup = dynamic_cast<T*>(KQPopupAccessor::Instance()->GetActivePopup());
    return popup && popup->IsRunning() && !popup->IsOpening ? popup : nullptr;
  }
  /// Delivers a message and returns whether its popup opens.
  template <class T>
  bool Deliver(const std::string& message) {
    // The event's key stands in the middle of the message and the prompt at the end, so
    // "Default_free-hour_gift" means the prompt "gift" of the event "free-hour". A message without
    // a prompt opens no popup to wait for and is queued directly instead.
    Services::Need<LiveOpsManager>().Queue({message, ""});
    return RunUntil([&] { return Shown<T>(); });
  }
  size_t CountBadges() const { return Game->FindComponents<BadgeView>().size(); }
  static PlayerData& Player() { return *Services::Need<AccountManager>().PlayerData; }
};

}  // namespace

TEST_F(EventsOnMapTest, AGiftIsTakenAndGone) {
  ASSERT_TRUE(OpenMap());
  const int32_t coins = Player().CoinBalance;
  ASSERT_TRUE(Deliver<LiveOpsRewardPopup>("Default_beach-gift_gift"));
  // The handle becomes false when the popup is destroyed, which can be checked where a plain
  // pointer would dangle.
  const Handle<LiveOpsRewardPopup> gift = Shown<LiveOpsRewardPopup>();
  gift->GoBack();
  EXPECT_TRUE(gift && !gift->IsClosing);
  // Taps again while the popup is still there, because repeated taps must not pay more than once:
  // the balance below rises by 60, not by 180.
  for (int i = 0; i < 3; ++i) {
    if (gift) Tap(*gift->Claim->Btn);
  }
  ASSERT_TRUE(ComeToRest());
  EXPECT_EQ(Player().CoinBalance, coins + 60);
  EXPECT_EQ(CountBadges(), 0u);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(EventsOnMapTest, AnEventTakesItsPopupAndBadgeWithIt) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Deliver<LiveOpsSimplePopup>("Default_new-friends_connect"));
  Shown<LiveOpsSimplePopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  ASSERT_EQ(CountBadges(), 1u);
  // The badge is the way back to a popup that has been sent away, and must open the same kind
  // again.
  Tap(*Game->FindComponent<BadgeView>());
  ASSERT_TRUE(RunUntil([&] { return Shown<LiveOpsSimplePopup>(); }));
  // Moves the clock past the end of the event while its popup is open. Popup and badge must both
  // go without any input.
  TimeUtils::DevOffset += 4 * TimeUtils::MILLISECONDS_IN_A_DAY;
  ASSERT_TRUE(RunUntil([] { return !KQPopupAccessor::Instance()->IsActive(); })) << "nobody closes it";
  EXPECT_EQ(CountBadges(), 0u);

  ASSERT_TRUE(Deliver<LiveOpsSimplePopup>("Default_happy-hour_start"));
  Shown<LiveOpsSimplePopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  EXPECT_EQ(CountBadges(), 1u) << "that of the booster";
  TimeUtils::DevOffset += TimeUtils::MILLISECONDS_IN_A_MIN * 61;
  ASSERT_TRUE(RunUntil([&] { return CountBadges() == 0; }));
  // No frame runs between the reward and the count, so the badge has to appear within the call.
  Services::Need<KQRewardablesManager>().RewardAll({{"time-limited!booster_tile-pop!30", 1}}, "test",
                                                   nullptr);
  EXPECT_EQ(CountBadges(), 1u) << "won while the map is seen";

  // The timed extension has no duration here, so the view shows ∞ instead of a countdown. The
  // event has no prompt either, which is why the message is queued without waiting for a popup.
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("free-lives"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({"Extensions": [
        {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}},
        {"DefaultExtension": {"ClassId": "UnlimitedTimeframeLiveOpsExtension", "Item": "lives_unrestricted"}}]})"));
  Services::Need<LiveOpsManager>().Queue({"Default_free-lives", ""});
  const auto& rewards = Services::Need<PlayerManager>().TimedRewardInventoryModule;
  ASSERT_TRUE(RunUntil([&] { return rewards.IsUnlimitedLivesActive(); })) << "an event without an end";
  EXPECT_EQ(Game->FindComponent<LivesView>()->InfiniteLivesTimer->Text, "∞");
  // Ending the run by its unique id must take the unlimited lives away at once, since no frame
  // follows before the check.
  Services::Need<LiveOpsManager>().EndRun(Player().LiveOpsData.ActiveEvents.Get("free-lives")->UniqueId);
  EXPECT_FALSE(rewards.IsUnlimitedLivesActive());
}

TEST_F(EventsOnMapTest, ConnectingIsPaidForAndEndsTheOffer) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(RunUntil([] { return Services::Need<GameSparksService>().IsLoggedIn(); }));
  const int32_t coins = Player().CoinBalance;
  // Looks up the map on each call, because connecting loads the scene again and the earlier
  // objects are gone by then.
  const auto place = [&] {
    return Game->FindComponent<MapSceneController>()->SagaMap->ScrollView->NormalizedPosition().Y;
  };
  const float truck = place();
  // Plants a last played location for this session. The check of place() at the end compares with
  // the view from before, and so shows that the map doesn't move here after the connection.
  Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession =
      NodeLocation("main", 1, "", 10);
  ASSERT_TRUE(Deliver<LiveOpsSimplePopup>("Default_new-friends_connect"));
  Shown<LiveOpsSimplePopup>()->ButtonContainer->GetComponentInChildren<Button>(false)->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return Shown<SocialLoginPopup>(); }));
  // Leaves the field first, so that the editing state seen after the click comes from the refused
  // login and not from the popup's opening.
  Shown<SocialLoginPopup>()->NameField->EndEdit();
  Shown<SocialLoginPopup>()->LoginButton->HandleClick();
  EXPECT_TRUE(Shown<SocialLoginPopup>()->NameField->IsEditing()) << "nobody connects without a name";
  Shown<SocialLoginPopup>()->NameField->Type("Ann\U0001F98A");
  EXPECT_EQ(Shown<SocialLoginPopup>()->NameField->Text(), "Ann") << "the font has no fox";
  Game->RunFrame();
  Shown<SocialLoginPopup>()->NameField->Type("\n");
  ASSERT_TRUE(RunUntil([&] { return Player().CoinBalance > coins; }));
  EXPECT_EQ(Player().CoinBalance, coins + 50);
  ASSERT_TRUE(RunUntil([&] {
    const Popup* thanks = Shown<Popup>();
    return IsOnMap() && thanks && thanks->Identifier == "FBSuccessPopup";
  }));
  ASSERT_TRUE(ComeToRest());
  EXPECT_EQ(CountBadges(), 0u);
  EXPECT_NEAR(place(), truck, 0.01f) << "the map opens at another player's last level";
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(EventsOnMapTest, ConnectingDuringAnEventBringsItsBoxOnce) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(RunUntil([] { return Services::Need<GameSparksService>().IsLoggedIn(); }));
  // The event supplies the reward for connecting through a variable: one box in place of the coins
  // of the test above.
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("friends-box"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
        "Variables": {"Rewards.Facebook": {"DefaultVariable": {"ClassId": "FacebookRewardsProfile",
          "ConnectionRewards": [{"Id": "mystery_silver", "Amount": 1}]}}},
        "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})"));
  Services::Need<LiveOpsManager>().Queue({"Default_friends-box", ""});
  // The event must be active before the login starts, or its reward would not apply.
  ASSERT_TRUE(RunUntil([] { return !Player().LiveOpsData.ActiveEvents.empty(); }));
  SocialPopups::DoConnectToFacebookPopupFlow("test", nullptr);
  ASSERT_TRUE(RunUntil([&] { return Shown<SocialLoginPopup>(); }));
  Shown<SocialLoginPopup>()->NameField->Type("Ann\n");
  ASSERT_TRUE(RunUntil([&] { return Shown<MysteryBoxOpenPopup>(); }));
  const Handle<MysteryBoxOpenPopup> box = Shown<MysteryBoxOpenPopup>();
  // The map loads behind the popup.
  for (int i = 0; i < 120; ++i) Game->RunFrame();
  // The popup must outlive the loading of the map, so the handle is checked before it is used.
  ASSERT_TRUE(box);
  box->Close();
  ASSERT_TRUE(RunUntil([&] { return !box; }));
  EXPECT_TRUE(Player().UnclaimedBoxes.empty());
  // Watches for a while after the map has loaded, as a box still kept as unclaimed could be
  // offered again there.
  for (int i = 0; i < 60; ++i) {
    Game->RunFrame();
    ASSERT_FALSE(Shown<MysteryBoxOpenPopup>()) << "the same box again";
  }
}

TEST_F(EventsOnMapTest, AFilmIsPaidForOnce) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(RunUntil(
      [] { return Services::Get<AdsManager>() && Services::Need<AdsManager>().IsVideoAdAvailable(); }));
  const int32_t coins = Player().CoinBalance;
  // A reference, so the two checks below see the list as it is at that moment: one message while
  // the popup is open, none after it was sent away.
  const auto& unclaimed = Services::Need<AccountManager>().AccountData.LiveOpsQueue.UnclaimedInputMessages;
  ASSERT_TRUE(Deliver<LiveOpsSimplePopup>("Default_cone-cinema_film"));
  EXPECT_EQ(unclaimed.size(), 1u) << "the game may end before the player has decided";
  Shown<LiveOpsSimplePopup>()->GoBack();
  EXPECT_TRUE(unclaimed.empty());
  ASSERT_TRUE(ComeToRest());
  EXPECT_EQ(CountBadges(), 1u);
  Tap(*Game->FindComponent<BadgeView>());
  ASSERT_TRUE(RunUntil([&] { return Shown<LiveOpsSimplePopup>(); }));
  Shown<LiveOpsSimplePopup>()->ButtonContainer->GetComponentInChildren<Button>(false)->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return Game->FindComponent<AdFilm>(); }));
  ASSERT_TRUE(RunUntil([&] {
    // Found anew on each poll and left as soon as it shows its close mark. The result refers to
    // the pointer from before Leave, so the wait ends on a later poll, when no film is found any
    // more.
    auto* film = Game->FindComponent<AdFilm>();
    if (film && film->CloseMark->IsActive()) film->Leave();
    return !film;
  }));
  ASSERT_TRUE(RunUntil([&] { return Player().CoinBalance > coins; }));
  ASSERT_TRUE(ComeToRest());
  EXPECT_EQ(CountBadges(), 0u);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(EventsOnMapTest, ABadgeGoesWhenAnotherDeviceHasTakenItsReward) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Deliver<LiveOpsSimplePopup>("Default_cone-cinema_film"));
  Shown<LiveOpsSimplePopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  ASSERT_EQ(CountBadges(), 1u);
  // As after a sync.
  Player().LiveOpsData.ActiveEvents.Get("cone-cinema")->HasTakenReward = true;
  // The flag was written straight into the player's data, so the listeners have to be told
  // separately before the badge can react.
  Services::Need<PlayerManager>().NotifyListenersSomethingAboutThePlayerChanged();
  Game->RunFrame();
  EXPECT_EQ(CountBadges(), 0u);
}

TEST_F(EventsOnMapTest, AMissionPaysEachTierOnce) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Deliver<LiveOpsMissionProgressPopup>("Default_berry-harvest_harvest"));
  Shown<LiveOpsMissionProgressPopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  EXPECT_EQ(CountBadges(), 1u);

  const int32_t coins = Player().CoinBalance;
  // One advance of 120 reaches two tiers at once, and each has to be shown and claimed by itself.
  Services::Need<MissionLifecycle>().AdvanceObjective("EVENT-berry-harvest-5b1e07c4", 120);
  for (int tier = 0; tier < 2; ++tier) {
    // The back key doesn't interrupt the progress towards a reward.
    ASSERT_TRUE(RunUntil([&] {
      if (auto* progress = Shown<LiveOpsMissionProgressPopup>()) progress->GoBack();
      return Shown<LiveOpsRewardPopup>();
    })) << tier;
    Tap(*Shown<LiveOpsRewardPopup>()->Claim->Btn);
    ASSERT_TRUE(RunUntil([&] { return Shown<LiveOpsMissionProgressPopup>(); })) << tier;
  }
  EXPECT_EQ(Player().CoinBalance, coins + 25);
  EXPECT_EQ(Player().BoosterInventory.Get("booster_tile-pop"), 2);
  Shown<LiveOpsMissionProgressPopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  for (int i = 0; i < 100; ++i) Game->RunFrame();
  const Popup* more = KQPopupAccessor::Instance()->GetActivePopup();
  // The pointer is dereferenced only when the check fails, and then it isn't null.
  EXPECT_FALSE(more) << "nothing new was reached, but there is " << more->Identifier;
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(EventsOnMapTest, AnEndedMissionGrantsEarnedRewards) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Deliver<LiveOpsMissionProgressPopup>("Default_berry-harvest_harvest"));
  Shown<LiveOpsMissionProgressPopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  const int32_t coins = Player().CoinBalance;
  // With 200 the progress goes beyond the 120 of the test above: besides the same 25 coins and two
  // boosters there is a box.
  Services::Need<MissionLifecycle>().AdvanceObjective("EVENT-berry-harvest-5b1e07c4", 200);
  ASSERT_TRUE(RunUntil([&] { return Game->FindComponent<DeliveryTaskToastPopup>(); }));
  EXPECT_TRUE(Game->FindComponent<DeliveryTaskToastPopup>()->DeliveryTaskRewards->ActiveContent.empty())
      << "the event gives what it shows itself";
  // Lets the event run out before anything has been claimed. Coins and boosters must then arrive
  // without a tap, and the popup that follows leads to the box. The repeated check of the balance
  // shows that its button doesn't pay the coins again.
  TimeUtils::DevOffset += 365 * TimeUtils::MILLISECONDS_IN_A_DAY;
  ASSERT_TRUE(RunUntil([&] { return CountBadges() == 0 && Player().CoinBalance != coins; }));
  EXPECT_EQ(Player().CoinBalance, coins + 25);
  EXPECT_EQ(Player().BoosterInventory.Get("booster_tile-pop"), 2);
  ASSERT_TRUE(RunUntil([&] { return Shown<LiveOpsRewardPopup>(); })) << "nobody tells what it is for";
  Tap(*Shown<LiveOpsRewardPopup>()->Claim->Btn);
  ASSERT_TRUE(RunUntil([&] { return Shown<MysteryBoxOpenPopup>(); }));
  EXPECT_EQ(Player().CoinBalance, coins + 25);
}

TEST_F(EventsOnMapTest, ASaleIsOverWhenItIsPaidThoughNothingHasCome) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(RunUntil([] { return StoreManager::IsConnectedToIAPProvider(); }));
  ASSERT_TRUE(Deliver<LiveOpsPromoPopup>("Default_sundae-sale_offer"));
  EXPECT_EQ(CountBadges(), 1u);
  // The fault is limited to one kind of request, so the payment itself succeeds while the goods
  // don't come. The sale must end nevertheless.
  Services::Need<OnlineStore>().AddFault(
      {.Kind = OnlineFault::Kinds::Away, .Request = "GooglePlayBuyGoodsRequest"});
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pay;
  const int32_t coins = Player().CoinBalance;
  Shown<LiveOpsPromoPopup>()->BuyButton->Btn->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return Player().LiveOpsData.ActiveEvents.empty(); }));
  // The answer is static, so it goes back to asking once the purchase is through.
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Ask;
  EXPECT_EQ(Player().CoinBalance, coins);
  ASSERT_TRUE(RunUntil([&] { return CountBadges() == 0; }));
}

TEST_F(EventsOnMapTest, AnOfferWithoutATimerIsSoldOnce) {
  ASSERT_TRUE(OpenMap());
  const std::string message = "Default_snack_offer";
  // The product costs 5 coins and brings 9, so the balance goes from 100 to 100 - 5 + 9 = 104. The
  // event has no timed extension, so the purchase has to end the offer.
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier(message),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
        "PromptsById": {"offer": {"DefaultPrompt": {"ClassId": "PromoLiveOpsPrompt",
          "BuyButton": {"Action": {"ClassId": "PurchaseLiveOpsPromptAction"}}}}},
        "Extensions": [{"DefaultExtension": {"ClassId": "ProductLiveOpsExtension", "OverrideProduct":
          {"UniqueId": "snack", "CostType": 0, "CostAmount": 5, "Rewards": [{"Id": "coin", "Amount": 9}]}}}]})"));
  Player().CoinBalance = 100;
  ASSERT_TRUE(Deliver<LiveOpsPromoPopup>(message));
  Shown<LiveOpsPromoPopup>()->BuyButton->Btn->HandleClick();
  ASSERT_TRUE(RunUntil([] { return Player().CoinBalance == 104; }));
  ASSERT_TRUE(ComeToRest());
  Services::Need<LiveOpsManager>().Queue({message, ""});
  Services::Need<LiveOpsManager>().Flush("");
  Game->RunFrame();
  // Searches for the component instead of using Shown, which would miss a popup that is still
  // opening.
  EXPECT_FALSE(Game->FindComponent<LiveOpsPromoPopup>());
}

TEST_F(EventsOnMapTest, TheStoreRefreshesOnceWhenAnotherDeviceEndsASale) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Deliver<LiveOpsPromoPopup>("Default_sundae-sale_offer"));
  Shown<LiveOpsPromoPopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  Services::Need<IStoreUIController>().OpenCoinStore("test");
  ASSERT_TRUE(RunUntil([&] { return Shown<CoinStorePopup>(); }));
  int refreshes = 0;
  const Subscription changes = Services::Need<StoreManager>().StoreChanged.Listen([&] { ++refreshes; });
  LiveOpsTrackingData& events = Player().LiveOpsData;
  // Stands for the other device, which has ended this run of the sale. A refresh in each of the
  // ten frames would give ten, so the limit of 2 tells a single change from an endless repetition.
  events.InvalidatedUniqueIds.push_back(events.ActiveEvents.Get("sundae-sale")->UniqueId);
  for (int i = 0; i < 10; ++i) Game->RunFrame();
  EXPECT_LE(refreshes, 2) << "it must not refresh each frame";
  EXPECT_FALSE(Shown<CoinStorePopup>()->PromoWindow->PromoView->IsRunning());
}

TEST_F(EventsOnMapTest, ASaleIsInTheStoreUntilItIsBought) {
  ASSERT_TRUE(OpenMap());
  ASSERT_TRUE(Deliver<LiveOpsPromoPopup>("Default_sundae-sale_offer"));
  EXPECT_EQ(CountBadges(), 1u);
  Shown<LiveOpsPromoPopup>()->GoBack();
  ASSERT_TRUE(ComeToRest());
  ASSERT_TRUE(RunUntil([] { return StoreManager::IsConnectedToIAPProvider(); }));

  Services::Need<IStoreUIController>().OpenCoinStore("test");
  ASSERT_TRUE(RunUntil([&] { return Shown<CoinStorePopup>(); }));
  const Handle store = Shown<CoinStorePopup>();
  const Handle banner = store->PromoWindow->PromoView;
  ASSERT_TRUE(banner->IsRunning());
  EXPECT_TRUE(banner->Character->IsRunning()) << "who promotes it";
  EXPECT_FALSE(store->PromoWindow->NormalContainer->IsActive());
  // The banner doesn't buy directly but opens the offer, where the purchase is made.
  Tap(*banner->BuyButton);
  ASSERT_TRUE(RunUntil([&] { return Shown<LiveOpsPromoPopup>(); }));

  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pay;
  const int32_t coins = Player().CoinBalance;
  const Handle offer = Shown<LiveOpsPromoPopup>();
  // Three clicks must lead to one purchase, so the coins rise by 2400 and not by 7200.
  for (int i = 0; i < 3; ++i) offer->BuyButton->Btn->HandleClick();
  ASSERT_TRUE(RunUntil([&] { return Shown<PaymentSuccessPopup>(); }));
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Ask;
  EXPECT_EQ(Player().CoinBalance, coins + 2400);
  EXPECT_EQ(Player().BoosterInventory.Get("booster_color-change"), 2);
  Shown<PaymentSuccessPopup>()->Close();
  ASSERT_TRUE(RunUntil([&] { return Shown<CoinStorePopup>(); }));
  EXPECT_FALSE(banner->IsRunning());
  EXPECT_EQ(CountBadges(), 0u);
  EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
}

TEST_F(EventsOnMapTest, TheClockOfAGiftStartsWhenItIsTaken) {
  ASSERT_TRUE(OpenMap());
  // The event has a duration of its own, 500 minutes. Its start must not start the time of the
  // unlimited lives, which is to run from the claim.
  Services::Need<LiveOpsManager>().Cache(
      LiveOpsEventIdentifier("free-hour"),
      ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({"PromptsById": {
        "gift": {"DefaultPrompt": {"ClassId": "RewardLiveOpsPrompt"}}}, "Extensions": [
        {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 500}},
        {"DefaultExtension": {"ClassId": "RewardLiveOpsExtension",
         "Rewards": [{"Id": "time-limited!lives_unrestricted!60", "Amount": 1}]}}]})"));
  ASSERT_TRUE(Deliver<LiveOpsRewardPopup>("Default_free-hour_gift"));
  // As after the end of the game.
  const Handle<LiveOpsRewardPopup> untaken = Shown<LiveOpsRewardPopup>();
  untaken->Close();
  Game->GetScenes().Load(KQConstants::MapSceneName);
  // Waits until the old popup is destroyed too, because otherwise it could be mistaken for the one
  // that the reloaded map opens.
  ASSERT_TRUE(RunUntil([&] { return !untaken && Shown<LiveOpsRewardPopup>(); }));
  const auto& rewards = Services::Need<PlayerManager>().TimedRewardInventoryModule;
  EXPECT_FALSE(rewards.IsUnlimitedLivesActive()) << "the player hasn't taken it yet";
  Tap(*Shown<LiveOpsRewardPopup>()->Claim->Btn);
  ASSERT_TRUE(ComeToRest());
  EXPECT_TRUE(rewards.IsUnlimitedLivesActive());
}

TEST_F(EventsOnMapTest, ALongTextLeavesRoomForTheCountdown) {
  ASSERT_TRUE(OpenMap());
  Services::Need<LiveOpsManager>().Cache(
      LiveOpsEventIdentifier("offer"), ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({"PromptsById": {
        "text": {"DefaultPrompt": {"ClassId": "SimpleLiveOpsPrompt"}}}, "Extensions": [
        {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 5000,
         "OptionalBeforeTimerText": {"DefaultTitle": "Das Sonderangebot endet schon in"}}}]})"));
  ASSERT_TRUE(Deliver<LiveOpsSimplePopup>("Default_offer_text"));
  const EngineObject& timer = *Shown<LiveOpsSimplePopup>()->TimerContainer;
  // Equal widths mean that the timer's container fills its parent and isn't pushed beyond it by
  // the long text.
  EXPECT_FLOAT_EQ(timer.GetRect()->Size().X, timer.Parent()->GetRect()->Size().X);
}
