/*
 * Opens popups on a test stage, presses their buttons or changes the world behind them, and checks
 * the answer: which popup is on top, what the player owns and which input the level receives.
 * Count hands out callbacks whose calls are tallied by name in Calls, and Session.Inputs collects
 * the answers to the level. Tests of events cache a parsed profile under an identifier and then
 * call Receive with a key that joins variant, event and, if there is one, prompt. Popups open,
 * close and refresh over time, so Run lets seconds pass between a step and its check.
 */
#include "PopupStage.h"
#include "RestoredStage.h"
#include "SentEvents.h"
#include "context/KQConstants.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/widgets/Button.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ProfileParser.h"
#include "guidance/missions/MissionLifecycle.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/view/hud/ContinueGameInput.h"
#include "level/view/input/InputManager.h"
#include "liveops/events/ContentReferences.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/controls/LocalImage.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/MissionPopups.h"
#include "presentation/popups/QuestionPopups.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/billing/BillingWindow.h"
#include "sdk/social/SocialNetwork.h"
#include "services/ads/AdsManager.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/general/ForceUpdatePopup.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/popups/level/PauseGamePopup.h"
#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsPromoPopup.h"
#include "ui/popups/liveops/LiveOpsSimplePopup.h"
#include "ui/popups/rating/RateThisAppPopup.h"
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/OutOfLivesPopup.h"
#include "ui/rewards/RewardableItemView.h"
#include "ui/social/FacebookButtonRig.h"
#include "ui/store/CoinStorePopup.h"

namespace {

using Popups = PopupOpenings;

class PopupAnswers : public RestoredStage {};

}  // namespace

TEST_F(PopupAnswers, TheWaitingAndTheForcedUpdateStayAndABannerGoes) {
  for (const bool isUpdate : {false, true}) {
    Popup* popup = isUpdate ? GeneralPopups::OpenForcedUpdateAvailablePopup()
                            : StorePopups::ShowPaymentProcessingPopup([] {});
    Run(1);
    // Going back must leave both popups in place, while Close from code still removes them. The
    // second round therefore starts without the first popup.
    popup->GoBack();
    EXPECT_EQ(Shown(), popup);
    popup->Close();
    Run(1);
  }
  LivesPopups::ShowLivesFullBanner(Count("gone"));
  // 0.3 s delay before the popup opens, 0.3 s opening animation, 1.2 s display time.
  Run(1.5f);
  // The delays add up to 1.8 s, so the banner is still there after 1.5 s. One second later, at 2.5
  // s, its closing must be finished too and have reported once.
  EXPECT_EQ(Calls["gone"], 0);
  Run(1);
  EXPECT_EQ(Calls["gone"], 1);
  EXPECT_FALSE(Shown());
}

TEST_F(PopupAnswers, WithoutAPageForPlayersARequiredUpdateEndsTheGame) {
  ASSERT_STREQ(KQConstants::AppURL, "");
  Reset();
  QuestionPopups::OpenRateThisAppPopup();
  Run(1);
  // Casting to a reference throws if another popup is on top, so the test stops instead of
  // pressing a wrong button.
  dynamic_cast<RateThisAppPopup&>(*Shown()).GiveHighRating->Invoke();
  Run(1);
  EXPECT_EQ(Player().PlayerData().History.AppRating.RatingGiven, 2);
  EXPECT_FALSE(Shown());
  GeneralPopups::OpenForcedUpdateAvailablePopup();
  Run(1);
  dynamic_cast<ForceUpdatePopup&>(*Shown()).OkayButton->Invoke();
  // Checked without another Run, so the button has to end the game within its own call.
  EXPECT_TRUE(Game->IsQuitting());
}

TEST_F(PopupAnswers, APaymentStartsOnceThoughAnotherPopupCoversTheWaitingMessage) {
  Reset();
  IStoreUIController::Buy(Services::Need<StoreManager>().GetProduct("coins-scoop"), "test", nullptr);
  Run(2);
  ASSERT_EQ(Game->FindComponents<BillingWindow>().size(), 1u);
  // Covers the waiting message while the payment is open. When the cover closes, the message comes
  // to the front again, and that must not count as a new opening that starts a second payment.
  Popup* cover = StorePopups::ShowVideoFailedPopup();
  Run(1);
  cover->Close();
  // Leaves time for a second billing window to appear, so that the count below would notice it.
  Run(3);
  EXPECT_EQ(Shown()->Identifier, "PaymentProcessingPopup");
  EXPECT_EQ(Game->FindComponents<BillingWindow>().size(), 1u);
  // The payment was never answered, so its window is cleared away before the next test.
  Reset();
}

TEST_F(PopupAnswers, TheTestShopNamesAProductThatOnlyAnEventSells) {
  Reset();
  // Built by hand instead of being taken from the store, so the title in the product itself is the
  // name to show.
  const auto product = std::make_shared<Product>();
  product->Sku = "promo.499";
  product->OptionalTitle.DefaultTitle = "Big bowl";
  IStoreUIController::Buy(product, "test", nullptr);
  Run(2);
  const auto* shop = Game->FindComponent<BillingWindow>();
  ASSERT_TRUE(shop);
  EXPECT_EQ(shop->Product->Text, "Big bowl");
  Reset();
}

TEST_F(PopupAnswers, AnEventSellsAProductOfItsOwnStore) {
  Reset();
  // The same basket exists twice: 700 coins by default and 300 in variant B. The texts of the
  // popup thus reveal which variant was used. The extension asks for "basket", while both products
  // carry the id "default_basket".
  const auto event = ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "Variants": ["B"],
    "Variables": {"Store.IAP.Custom": {
      "DefaultVariable": {"ClassId": "StoreProductsProfile", "AvailableProducts": [
        {"UniqueId": "default_basket", "Sku": "promo.499", "Rewards": [{"Id": "coin", "Amount": 700}]}]},
      "Variants": {"B": {"ClassId": "StoreProductsProfile", "AvailableProducts": [
        {"UniqueId": "default_basket", "Sku": "promo.299", "Rewards": [{"Id": "coin", "Amount": 300}]}]}}}},
    "PromptsById": {"offer": {"DefaultPrompt": {"ClassId": "PromoLiveOpsPrompt",
      "SaleBadgeText": {"DefaultTitle": "Halber Preis"}}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}},
      {"DefaultExtension": {"ClassId": "ProductLiveOpsExtension", "ExternalProductId": "basket"}}]})");
  EXPECT_TRUE(ContentReferences::HasAll(*event)) << "the game hides such events";
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("picnic"), event);
  // Chooses variant B of the event "picnic" and its prompt "offer", hence the 300 coins below.
  Receive("B_picnic_offer");
  Run(1);
  const auto* offer = dynamic_cast<LiveOpsPromoPopup*>(Shown());
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->ItemDescriptions->Text, "300 Coins");
  // The badge has to break its text at the space, one word per line.
  EXPECT_EQ(offer->DiscountLabel->LineCount(), 2) << "one line is cut off";
  Reset();
}

TEST_F(PopupAnswers, AnOpenedBoxStaysOpenBehindAnotherPopup) {
  Reset();
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  RewardPopups::OpenMysteryBoxOpenPopup(boxes->Open("mystery_gold", "test"), nullptr);
  Run(1);
  // A reference into the popup, used again after the cover has gone. The popup must therefore stay
  // alive while it is covered.
  const MysteryBoxView& box = *dynamic_cast<MysteryBoxOpenPopup&>(*Shown()).Box;
  box.TouchMysteryBoxBtn->HandleClick();
  Run(2);
  Popup* cover = StorePopups::ShowVideoFailedPopup();
  Run(1);
  cover->Close();
  Run(1);
  // The picture of the closed box has shrunk to nothing during the opening. Showing the popup
  // again must not bring it back to its size.
  const EngineObject* picture = box.MysteryBoxes.Get("mystery_gold")->Find("Whole");
  EXPECT_NEAR(picture->GetTransform().LocalScale().X, 0, 0.01f) << "covers the rewards";
}

TEST_F(PopupAnswers, APurchaseIsStillPossibleAfterTheCoinStoreWasClosed) {
  Reset();
  // Takes the offer on top through both outcomes: without coins the tap leads to the coin store,
  // and after going back the same offer must be on top and sell for real. Comparing pointers makes
  // sure that it wasn't closed and opened anew.
  const auto buy = [&] {
    Run(1);
    const Popup* offer = Shown();
    Player().WalletModule.SetCoins(0);
    TapOften("Window/Buy");
    Run(2);
    const auto* store = dynamic_cast<CoinStorePopup*>(Shown());
    ASSERT_TRUE(store) << "the player needs coins";
    EXPECT_EQ(store->TitleLbl->Text, "Not enough coins");
    Shown()->GoBack();
    Run(2);
    ASSERT_EQ(Shown(), offer);
    // Coins are granted directly, as the store was left without buying. 100 are enough for either
    // offer; the lives, for example, cost 50.
    Player().WalletModule.SetCoins(100);
    TapOften("Window/Buy");
    Run(2);
  };
  StorePopups::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", nullptr);
  buy();
  EXPECT_EQ(Player().PlayerData().BoosterInventory.Get("booster_color-clear"), 2);
  // One life leaves room for the refill to five; with full lives the offer would have its button
  // disabled.
  Player().PlayerData().Lives = 1;
  LivesPopups::OpenBuyMoreLivesPopup("HUD");
  buy();
  EXPECT_EQ(Player().PlayerData().Lives, 5);
}

TEST_F(PopupAnswers, TheOfferOfMovesGoesWhenTheLevelGoesOnWithoutIt) {
  Reset();
  OfferMoves(1, false);
  Run(1);
  ASSERT_TRUE(Shown());
  // The level returns to the player's turn without an answer from the popup. The popup has to
  // notice this and close silently, because an input sent now would answer a question the level no
  // longer asks.
  Session.Active = {"PLAYER_INPUT"};
  Run(1);
  EXPECT_FALSE(Shown());
  EXPECT_TRUE(Session.Inputs.empty());
}

TEST_F(PopupAnswers, WithoutAnOfferOfMovesALostShopLevelEndsAtOnce) {
  Reset();
  auto* popup = Popups::Make<OutOfMovesPopup>("OutOfMovesPopup");
  ContinueGameInput input;
  // The input holds nothing but the warning about the shop, so there are no moves to offer. The
  // popup then has to give its answer to the level without staying open.
  input.NeedsShopWarning = true;
  // Populate comes before Show, so the popup knows its input when it opens. The local input is
  // given away here and not used again.
  popup->Populate(std::move(input));
  Popups::Show(popup);
  Run(1);
  EXPECT_FALSE(Shown());
  EXPECT_EQ(Session.Inputs.size(), 1u);
}

TEST_F(PopupAnswers, TheSecondOfferOfMovesAddsABoosterAtTheCurrentPrice) {
  Reset();
  OfferMoves(2, false);
  Run(1);
  // The event replaces the store for extra moves while the offer is already open: the price
  // becomes 7 and a booster comes with the moves.
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("cheap-moves"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "Variables": {"Store.Soft.ExtraMoves": {"DefaultVariable": {"ClassId": "DynamicExtraMovesStoreProfile",
      "Products": [{"UniqueId": "moves", "Identifier": "extra_moves", "CostType": 0, "CostAmount": 7,
                    "Rewards": [{"Id": "booster_color-change", "Amount": 1}]}]}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})"));
  Receive("Default_cheap-moves");
  // Comes after the profile is cached and the event received, so that the update finds the new
  // variables.
  Services::Need<LiveOpsVariableService>().TriggerUpdate(LiveOpsVariableService::TriggerPointTransition);
  auto* offer = dynamic_cast<OutOfMovesPopup*>(Shown());
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->CostLabel->Text, "x7") << "the price has changed while the offer is open";
  // Counted just before the tap, so the difference of 7 is the price of this purchase alone.
  const int coins = Coins();
  offer->PlayOnBtn->Invoke();
  Run(1);
  EXPECT_EQ(coins - Coins(), 7);
  const auto* answer = As<ContinueGameEvent>(Session.LastInput.get());
  ASSERT_TRUE(answer);
  // Checks order and number as well: first the moves, then the booster, and nothing else.
  EXPECT_THAT(answer->RequestedBoosterAddition,
              testing::ElementsAre(BoosterOptions::Moves, "booster_color-change"));
  EXPECT_EQ(Player().PlayerData().BoosterInventory.Get("booster_color-change"), 0)
      << "the booster is used in the level";
}

TEST_F(PopupAnswers, AnEventChangesTheButtonsOfTheSimpleOfferOfMoves) {
  Reset();
  // The profile names a text for going on but none for ending the level, so one button changes and
  // the other has to keep its usual "Quit level".
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("own-texts"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "Variables": {"OOM.Visuals": {"DefaultVariable": {"ClassId": "OutOfMovesVisualsProfile",
      "IsSimplifiedUiEnabled": true, "OptionalPlayOnText": {"DefaultTitle": "Go on"}}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})"));
  Receive("Default_own-texts");
  Services::Need<LiveOpsVariableService>().TriggerUpdate(LiveOpsVariableService::TriggerPointTransition);
  // Opened after the event took effect, so here the popup has to read the settings at its opening,
  // not through a later update.
  OfferMoves(1, false);
  Run(1);
  const auto* offer = dynamic_cast<OutOfMovesPopup*>(Shown());
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->PlayOnLabel->Text, "Go on");
  EXPECT_EQ(offer->EndLevelLabel->Text, "Quit level");
}

TEST_F(PopupAnswers, AnEventGivesItsOwnBox) {
  Reset();
  // The reward names the event's own "mystery_party", which is defined in the same profile with
  // "mystery_gold" as its type. The references so have to be resolved within the event.
  const auto event = ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "Variables": {"MysteryBoxes.Custom": {"DefaultVariable": {"ClassId": "CustomRewardsMysteryBoxesProfile",
      "MysteryBoxes": {"mystery_party": {"BoxType": "mystery_gold",
        "ItemSlots": [{"coin": {"Options": [{"Id": "coin", "Value": 7, "Weight": 1}]}}]}}}}},
    "PromptsById": {"gift": {"DefaultPrompt": {"ClassId": "RewardLiveOpsPrompt"}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}},
      {"DefaultExtension": {"ClassId": "RewardLiveOpsExtension", "Rewards": [{"Id": "mystery_party", "Amount": 1}]}}]})");
  EXPECT_TRUE(ContentReferences::HasAll(*event));
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("party"), event);
  Receive("Default_party_gift");
  Run(1);
  const auto& boxes = Player().PlayerData().UnclaimedBoxes;
  ASSERT_EQ(boxes.size(), 1u);
  // The box is stored under its type, not under the name from the event, which lets it use a
  // picture that the game has.
  EXPECT_EQ(boxes.front()->Type, "mystery_gold");
  ASSERT_TRUE(Shown());
  EXPECT_TRUE(Shown()->Object().GetComponentInChildren<RewardableItemView>(false)->Icon->Sprite);
}

TEST_F(PopupAnswers, APaidDeliveryTaskGivesNothing) {
  Reset();
  const int coins = Coins();
  // The callback that returns false refuses the claim. The 5 coins must not be paid then, but the
  // popup still has to report that it is done, so that its caller can go on.
  auto* popup = MissionPopups::OpenDeliveryTaskRewardPopup(
      {{{"coin", 5}}, "", std::nullopt, [] { return false; }}, Count("done"));
  Run(1);
  popup->ClaimButton->Invoke();
  Run(1);
  EXPECT_EQ(Coins(), coins) << "another device has claimed the reward";
  EXPECT_EQ(Calls["done"], 1);
}

TEST_F(PopupAnswers, AMessageCanMoveItsButtonsAndOmitItsTitle) {
  Reset();
  // The first button asks for another place and width, the second connects to Facebook, the third
  // has a long word as its title, and no title is given for the message.
  Services::Need<LiveOpsManager>().Cache(
      LiveOpsEventIdentifier("message"),
      ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({"PromptsById": {"text": {"DefaultPrompt": {
        "ClassId": "SimpleLiveOpsPrompt", "Buttons": [{"OptionalPlacement": {"Y": 80, "Width": 30}},
          {"Action": {"ClassId": "FacebookConnectLiveOpsPromptAction"}},
          {"Title": {"DefaultTitle": "Celebrations"}}]}}}})"));
  Receive("Default_message_text");
  Run(1);
  ASSERT_TRUE(Shown());
  const auto buttons = Shown()->Object().GetComponentsInChildren<LiveOpsButton>(false);
  ASSERT_EQ(buttons.size(), 3u);
  // The children aren't in the order of the profile: the connecting button is last, so it is drawn
  // in front of the others, and the titled one moves up to index 1.
  const RectTransform &moved = *buttons[0]->GetRect(), &other = *buttons[2]->GetRect();
  EXPECT_FLOAT_EQ(moved.AnchoredPosition().Y - other.AnchoredPosition().Y, 80);
  // Size is measured before scaling, while the requested width is meant after it. At a scale of
  // 0.5, for example, the sizes would have to differ by 60 to give 30.
  EXPECT_NEAR((moved.Size().X - other.Size().X) * other.Object().GetTransform().LocalScale().X, 30, 0.01f);
  EXPECT_EQ(buttons[1]->Lbl->LineCount(), 1) << "the word is split";
  EXPECT_TRUE(buttons[2]->GetComponent<FacebookButtonRig>())
      << "another button covers the coins for connecting";
  EXPECT_FALSE(Shown()->Object().Find("Window/Ribbon")->IsActive());
}

TEST_F(PopupAnswers, MessagesShowAllButtonsInFrontOfThePicture) {
  for (const char* message :
       {"Default_window-kinds_artwork", "Default_cone-cinema_film", "Default_berry-harvest_harvest"}) {
    Reset();
    Receive(message);
    Run(1);
    const auto* popup = dynamic_cast<LiveOpsArtworkPopup*>(Shown());
    ASSERT_TRUE(popup) << message;
    EXPECT_TRUE(popup->ExampleButton && popup->ExamplePurchaseButton && popup->ExampleFacebookButton)
        << message;
    // The picture may be as large as the window.
    const bool isBehind = popup->Image->Object().SiblingIndex() < popup->ButtonContainer->SiblingIndex();
    // Siblings with a lower index are drawn first, so the picture has to come before the container
    // of the buttons or it would hide them.
    EXPECT_TRUE(isBehind) << message;
  }
}

TEST_F(PopupAnswers, TheOfferOfLivesFollowsThePlayersLives) {
  Reset();
  Player().PlayerData().Lives = 0;
  auto* popup = dynamic_cast<OutOfLivesPopup*>(LivesPopups::OpenBuyMoreLivesPopup("HUD"));
  ASSERT_TRUE(popup);
  LocalizationManager* texts = LocalizationManager::Instance;
  // The popup stays open through all three rounds, so it has to follow the changing lives by
  // itself. The first pair sets the type that the braces after it are read as.
  for (const auto& [lives, title] :
       {std::pair(0, "OUT_OF_LIVES_TITLE"), {1, "WANT_TO_BUY_LIVES_TITLE"}, {5, "LIVES_FULL_TITLE"}}) {
    Player().PlayerData().Lives = lives;
    Run(0.5f);
    EXPECT_EQ(popup->RefillTitle->Text, texts->Localize(title)) << lives << " lives";
    if (lives == 1) {
      // With one of five lives, four are missing, so the offer is for 4.
      EXPECT_THAT(popup->RefillDescription->Text, testing::HasSubstr("4 lives for 50 coins"));
    }
    EXPECT_EQ(popup->BuyButton->IsInteractable, lives < 5) << lives << " lives";
  }
}

TEST_F(PopupAnswers, ALifeIsAtStakeOnceUnlimitedLivesHaveEnded) {
  Reset();
  TimedRewardInventoryModule& rewards = Player().TimedRewardInventoryModule;
  // The reward is granted before the popup is shown, so the popup opens while lives are unlimited.
  const auto open = [&](const auto& show) {
    rewards.AddNewlyActiveTimeReward("time-limited!lives_unrestricted!30");
    show();
    Run(1);
  };
  // Removes the reward directly instead of waiting for it to run out. The short Run gives the open
  // popup a chance to notice.
  const auto end = [&] {
    Player().PlayerData().TimedRewardInventory.ActiveTimedRewards.Clear();
    Run(0.1f);
  };
  open([] { LevelPopups::OpenPausePopup(true); });
  const auto* pause = dynamic_cast<PauseGamePopup*>(Shown());
  ASSERT_TRUE(pause);
  // Nothing is at stake while lives are unlimited, so the cost is hidden at first and has to
  // appear in the same popup.
  EXPECT_FALSE(pause->LifeCost->IsSelfActive());
  end();
  EXPECT_TRUE(pause->LifeCost->IsSelfActive());

  Reset();
  open([] { OfferMoves(1, false); });
  const auto* offer = dynamic_cast<OutOfMovesPopup*>(Shown());
  ASSERT_TRUE(offer);
  // The slot may show another loss at this point, but not the life. Once the reward has ended, the
  // life takes its place.
  EXPECT_NE(offer->LostRewardSlot->RewardId, RewardIds::LivesBroken);
  end();
  EXPECT_EQ(offer->LostRewardSlot->RewardId, RewardIds::LivesBroken);
}

TEST_F(PopupAnswers, ABoosterBoughtBehindAnotherPopupIsNotOfferedAgain) {
  Reset();
  StorePopups::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", Count("bought"), nullptr);
  Run(1);
  TapOften("Window/Buy");
  // Opened right after the tap, so the purchase finishes while the offer is covered.
  Popup* cover = StorePopups::ShowVideoFailedPopup();
  Run(3);
  EXPECT_EQ(Shown(), cover);
  cover->Close();
  Run(1);
  // The bought offer must not come back when the cover goes, and its callback must have run just
  // once.
  EXPECT_FALSE(Shown());
  EXPECT_EQ(Calls["bought"], 1);
}

TEST_F(PopupAnswers, ThePauseWarnsBeforeAShopIsLost) {
  Reset();
  // Set after Reset and before the popup opens: one defeated level in the current shop is what the
  // player would lose by leaving.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 1;
  auto* pause = LevelPopups::OpenPausePopup(true);
  Run(1);
  // Asks to leave. The warning has to come between this tap and the input that ends the level, so
  // that the player can still stay.
  pause->HomeButton->Invoke();
  Run(1);
  ASSERT_TRUE(Shown()) << "no warning";
  EXPECT_EQ(Shown()->Identifier, "Meta2_Stop_Popup");
  EXPECT_TRUE(Session.Inputs.empty()) << "the level must not end yet";
}
