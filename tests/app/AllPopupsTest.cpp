/*
 * Brings the popups of the game onto a restored stage and checks their answers, texts and buttons.
 * `MakeList` names each situation and holds the function that creates it. `Open` resets the stage,
 * calls that function and makes an optional first tap, and the tests then examine whatever popup
 * is shown. Three tests walk through this list, as does the one that saves pictures. Others fill
 * templates and store rows directly, to try texts and rewards that the list doesn't reach.
 */
#include <fstream>

#include "FriendDocument.h"
#include "LostTexts.h"
#include "RestoredStage.h"
#include "SentEvents.h"
#include "context/KQAnalyticsOptions.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Label.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ProfileParser.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"
#include "level/view/hud/ContinueGameInput.h"
#include "level/view/input/InputManager.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/GeneralPopups.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/LevelEndPopups.h"
#include "presentation/popups/LevelPopups.h"
#include "presentation/popups/LivesPopups.h"
#include "presentation/popups/MapPopups.h"
#include "presentation/popups/MissionPopups.h"
#include "presentation/popups/PrefabContentPack.h"
#include "presentation/popups/PrivacyPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/QuestionPopups.h"
#include "presentation/popups/RewardPopups.h"
#include "presentation/popups/SocialPopups.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/popups/SupportPopups.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "presentation/views/ToolTip.h"
#include "sdk/ads/AdFilm.h"
#include "sdk/billing/BillingWindow.h"
#include "sdk/social/SocialNetwork.h"
#include "services/ads/AdsManager.h"
#include "services/online/AuthenticationService.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/popups/level/PauseGamePopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/OutOfLivesPopup.h"
#include "ui/popups/social/FacebookFriendsPopup.h"
#include "ui/popups/social/ServerLoginPopup.h"
#include "ui/store/CoinStoreBuyOptionCell.h"

namespace {

using Popups = PopupOpenings;

/// A popup and the way to open it.
struct Showing {
  // Appears in failure messages, names the screenshot files and is the value that ONLY is compared
  // with, so it should be unique and fit for a file name.
  std::string Name;
  // Prepares the player's state and then opens the popup. It runs after a reset, so it can't rely
  // on what an earlier entry has set up.
  std::function<void()> Open;
  /// Button to tap after the popup has opened. Empty: none.
  std::string Tap = "";
  /// Waiting time before the popup is checked.
  float Seconds = 1;
  /// The game waits for this popup's answer, so closing it must have an effect, such as a callback or another
  /// popup.
  bool IsAwaited = false;
};

/// Opens every popup of the game. With PICTURES set to a folder, `PicturesOfAll` saves a screenshot of each
/// popup there, in the SIZE and LANGUAGE that are set. With ONLY set to a name in the list, it saves ten
/// screenshots a second of that popup instead.
class AllPopups : public RestoredStage {
 protected:
  // Makes a level the selected one. `Win` and `Lose` need this first, because the functions that
  // open their popups aren't told which level was played. The index counts the levels connected to
  // the node from 0, and `at` throws if there is no such level.
  static void Select(const char* location, size_t index = 0) {
    const auto node = Node(location);
    const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().at(index));
    Catalogue().SelectLevel(node, level->UniqueIdentifier, level->Setup);
  }
  static void Enter(const char* location, size_t index = 0) {
    const auto node = Node(location);
    // Unlocks the way to the node before the popup is made, so that the popup finds a player who
    // has come this far.
    Progress()->ForceUnlockToLevel(NodeLocation(location));
    Popups::Show(MapPopups::GetLevelEnterPopup(
        std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().at(index)), node,
        nullptr));
  }
  // `best` is the score to beat and `score` the one just reached. The progress is recorded before
  // the popup opens, as after a real level.
  static void Win(const char* location, int stars, int score, int best) {
    Select(location);
    const auto node = Node(location);
    // Records the higher score. With a score of 8120 and a best of 1234567, 1234567 is kept, while
    // the popup still gets both numbers. A float holds whole numbers of this size exactly.
    Progress()->RecordProgress(node.get(), node->GetUniqueIds().front(), stars,
                               static_cast<float>(std::max(score, best)));
    LevelEndPopups::OpenWonPopup(best, score, stars);
  }
  // `lives` is what the player has left when the popup opens, so 0 stands for the loss of the last
  // life.
  static void Lose(const char* location, int lives, bool leftBeforePlaying) {
    Select(location);
    Player().PlayerData().Lives = lives;
    LevelEndPopups::OpenLostPopup(leftBeforePlaying);
  }
  static std::shared_ptr<ShopNodeProfile> Shop() { return Node<ShopNodeProfile>("main_2_shop_1"); }
  static void EnterShop(int defeated) {
    Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = defeated;
    Popups::Show(MapPopups::GetEnterShopPopup(false, Shop(), nullptr));
  }
  // `defeated` counts from 1 but levels from 0, so `WinShop(2)` selects the level with index 1.
  static void WinShop(int defeated) {
    Select("main_2_shop_1", defeated - 1);
    Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = defeated;
    // The second victory completes the shop. This has to be stored before the popup opens, so that
    // it can differ from the one after the first victory.
    if (defeated == 2) Progress()->GetShopProgress(Shop().get(), true)->Completed = true;
    LevelEndPopups::OpenWonShopLevelPopup(Shop(), 48250);
  }
  // Takes the index of the lost level, not a count as `WinShop` does: `LoseShop(1)` is the second
  // level.
  static void LoseShop(size_t level) {
    Select("main_2_shop_1", level);
    Player().PlayerData().Lives = 3;
    LevelEndPopups::OpenLostShopPopup(Shop(), false, Shop()->GetUniqueIds().at(level));
  }
  static void MeetFriends(int count) {
    std::vector<std::shared_ptr<PlayerData>> friends;
    for (int i = 0; i < count; ++i) {
      // The leading number keeps the names apart, and with them the ids that are derived from
      // them. The long name and a score of seven digits test the width of a row. Seven friends get
      // scores from 1234567 down to 1234561, so their ranking is definite.
      friends.push_back(MakeFriendDocument(Player(), fmt::format("{}Maximiliane von Sonnenberg", i),
                                           "main_1_2", 1234567 - i));
    }
    // Also called with an empty list when `count` is 0, which is how the popup without friends is
    // reached.
    Services::Need<PlayerFriendsManager>().ProcessFriendsData(friends);
  }
  // The event must be received before its mission can advance. The second call then brings up the
  // prompt for the progress made, which depends on the number of berries.
  static void Harvest(int berries) {
    Receive("Default_berry-harvest");
    Services::Need<MissionLifecycle>().AdvanceObjective("EVENT-berry-harvest-5b1e07c4", berries);
    Receive("Default_berry-harvest_harvest");
  }
  void GiveBox(const char* type) {
    const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
    RewardPopups::OpenMysteryBoxOpenPopup(boxes->Open(type, "test"), Count("box claimed"));
  }
  void GiveShard(int held, bool isFirst) {
    auto& fragments = Player().DiamondFragmentsModule;
    // The comma puts both calls under the condition. For a later shard, a diamond box is deducted
    // first, so the player has a history.
    if (!isFirst) fragments.SetFragments(2), fragments.DeductDiamondBoxAmount();
    // Comes after the deduction, so that the popup finds exactly `held` fragments in either case.
    fragments.SetFragments(held);
    RewardPopups::ShowGainDiamondFragmentPopup(isFirst, Count("diamond done"));
  }
  // Entries give the name, the function, the button to tap, the seconds and whether an answer is
  // awaited; what is left out keeps its default. Functions that capture `this` need the fixture,
  // so the list mustn't outlive the test. The position of an entry decides which part of
  // `EachPopup` tests it. A popup that is added to the game needs an entry here, or
  // `AreInTheListAndSpeakBothLanguages` fails.
  std::vector<Showing> MakeList() {
    return {
        {"enter", [] { Enter("main_1_1"); }},
        {"enter-boosters",
         [] {
           // The boosters must be in the inventory before the popup opens, as one of them is
           // selected right afterwards.
           Player().PlayerData().BoosterInventory.Set(BoosterOptions::Moves, 2);
           Enter("main_1_9");
           // The cast isn't checked. It relies on `Enter` having just put an `EnterLevelPopup` on
           // top.
           auto* row = static_cast<EnterLevelPopup*>(Shown())->BoosterWheel.Get();
           row->AttemptSelectionOfBooster(BoosterOptions::Moves, true);
         }},
        {"enter-locked",
         [] {
           // Years of gifts.
           Player().PlayerData().BoosterInventory.Set(BoosterOptions::Moves, 23456);
           // The number of five digits must find room on the booster's button.
           Enter("main_1_9");
           auto* row = static_cast<EnterLevelPopup*>(Shown())->BoosterWheel.Get();
           // Clicks another booster than the one in stock, to show how the popup responds to it.
           row->GetBoosterButton(BoosterOptions::SnowCone)->AttemptClick();
         }},
        {"enter-hard", [] { Enter("main_1_8"); }},
        {"enter-boss", [] { Enter("main_1_11"); }},
        {"booster",
         [] { StorePopups::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", nullptr); }},
        {"booster-bought",
         [] { StorePopups::OpenBoosterPurchasePopup("booster_plus-moves", "pre_level", nullptr); },
         "Window/Buy", 0.5f},
        {"lives-some",
         [] {
           Player().PlayerData().Lives = 3;
           LivesPopups::OpenBuyMoreLivesPopup("HUD");
         }},
        {"lives-none",
         [this] {
           Player().PlayerData().Lives = 0;
           // The two outcomes are counted under different names, so a test can tell which callback
           // an answer has called.
           LivesPopups::OpenBuyMoreLivesPopup("in_level", Count("lives obtained"), Count("no lives"));
         },
         "", 1, true},
        {"lives-full", [] { LivesPopups::OpenLivesAlreadyFullPopup(); }},
        {"lives-banner", [this] { LivesPopups::ShowLivesFullBanner(Count("banner gone")); }, "", 0.5f},
        {"invitation-banner",
         [] {
           // No delay, because the banner is checked after half a second and closes by itself
           // later.
           GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner", "INVITE_LINE_COPIED", 0, nullptr);
         },
         "", 0.5f},
        {"won", [] { Win("main_1_3", 3, 1234567, 1012300); }, "", 5, true},
        {"won-again", [] { Win("main_1_3", 1, 8120, 1234567); }, "", 5, true},
        {"won-boss", [] { Win("main_1_11", 1, 31900, 0); }, "", 5, true},
        {"lost", [] { Lose("main_1_3", 3, false); }, "", 3, true},
        {"lost-last", [] { Lose("main_1_3", 0, false); }, "", 3, true},
        {"left-early", [] { Lose("main_1_3", 4, true); }, "", 1, true},
        {"lost-unlimited",
         [] {
           // Must be active before the popup opens, because that is when the loss is presented.
           Player().TimedRewardInventoryModule.AddNewlyActiveTimeReward("time-limited!lives_unrestricted!30");
           Lose("main_1_3", 5, false);
         },
         "", 1, true},
        {"moves", [this] { OfferMoves(1, false); }, "", 1, true},
        {"moves-again", [this] { OfferMoves(3, false); }, "", 1, true},
        {"moves-more-customers",
         [] {
           ContinueGameInput input = MakeOffer(1, false);
           // The same offer as in "moves", but with nothing listed as left over.
           input.Leftover.clear();
           LevelPopups::OpenOutOfMovesPopup(std::move(input));
         },
         "", 1, true},
        {"moves-simple",
         [this] {
           // Builds this popup by its name, whereas the entries before it leave the choice to
           // `LevelPopups`. It is filled before it is shown.
           auto* popup = Popups::Make<OutOfMovesPopup>("OutOfMovesPopup_v2");
           popup->Populate(MakeOffer(1, false));
           Popups::Show(popup);
         },
         "", 1, true},
        {"moves-shop", [this] { OfferMoves(1, true); }, "", 1, true},
        {"moves-missions",
         [] {
           ContinueGameInput input;
           input.Plus5MovesProduct = Services::Need<StoreManager>().GetExtraMoves(1, {});
           Harvest(30);
           // `Harvest` has opened the event's own popup. It is closed so that the warning is the
           // popup under test.
           Shown()->Close();
           const auto summary = std::make_shared<MissionsLevelProgressSummary>();
           // The id is that of the mission that `Harvest` has advanced, so the summary refers to a
           // mission that exists.
           summary->MissionSnapshotsByProvider["LiveOps"] = {{"EVENT-berry-harvest-5b1e07c4", "LiveOps", 12}};
           input.MissionsSummary = summary;
           LevelPopups::OpenWarnLoseMissionProgressPopup(std::move(input));
         },
         "", 1, true},
        {"pause", [] { LevelPopups::OpenPausePopup(true); }},
        {"gate",
         [] {
           Popups::Show(MapPopups::GetGateEnterPopup(Node<GateNodeProfile>("main_1_11"), nullptr, nullptr));
         }},
        {"gate-last",
         [] {
           // Two levels of the gate count as defeated before the popup is made. The entry "gate"
           // shows the same gate without them.
           Progress()
               ->GetGateProgress(Node<GateNodeProfile>("main_1_11").get(), true)
               ->NumberOfDefeatedLevels = 2;
           Popups::Show(MapPopups::GetGateEnterPopup(Node<GateNodeProfile>("main_1_11"), nullptr, nullptr));
         }},
        {"gate-skip", [] { MapPopups::OpenGateSkipPopup(Node<GateNodeProfile>("main_1_11"), nullptr); }},
        {"shop-new", [this] { MapPopups::ShowShopIntroPopup(Count("to the shop")); }},
        {"shop-locked",
         [] {
           // Gives the player a timed booster, so that the popup has a reward with a limited time
           // to deal with.
           Player().TimedRewardInventoryModule.AddNewlyActiveTimeReward(
               "time-limited!booster_color-clear!30");
           Popups::Show(MapPopups::GetEnterShopPopup(true, Shop(), nullptr));
         }},
        {"shop-first", [] { EnterShop(0); }, "", 2},
        {"shop-second", [] { EnterShop(1); }, "", 2},
        {"shop-stop",
         [this] { LevelPopups::OpenWarnLoseAllShopProgressPopup(Count("gave up"), Count("went on")); }},
        {"shop-won-first", [] { WinShop(1); }, "", 2, true},
        {"shop-won", [] { WinShop(2); }, "", 2, true},
        {"shop-lost-first", [] { LoseShop(0); }, "", 3, true},
        {"shop-lost", [] { LoseShop(1); }, "", 3, true},
        {"box-bronze", [this] { GiveBox("mystery_bronze"); }},
        {"box-silver", [this] { GiveBox("mystery_silver"); }},
        {"box-gold-open", [this] { GiveBox("mystery_gold"); }, "Screen/Stage/Box/Touch", 3},
        {"shard-first", [this] { GiveShard(1, true); }, "", 2},
        {"shard-fifth", [this] { GiveShard(5, false); }, "", 2},
        {"shard-last", [this] { GiveShard(6, false); }, "", 3},
        {"diamond-open", [this] { GiveShard(2, true); }, "Window/Stage/Box/Touch", 3},
        {"rating", [] { QuestionPopups::OpenRateThisAppPopup(); }},
        {"support", [] { QuestionPopups::OpenSendToCSPopup(); }},
        {"notifications", [] { QuestionPopups::OpenNotificationsPermissionPopup(); }},
        {"delivery",
         [this] {
           // The reward popup also shows a character, which is described by its rig and its state.
           StaticSpineCharacterDisplayData bear;
           bear.CharacterRig = "bear";
           bear.CharacterState = "Happy";
           MissionPopups::OpenDeliveryTaskRewardPopup(
               {{{"coin", 500}, {"booster_tile-pop", 3}, {"time-limited!lives_unrestricted!30", 1}},
                LocalizationManager::Instance->Localize("delivery_pier-breakfast_1_thanks"),
                bear,
                nullptr},
               Count("delivery claimed"));
         },
         "", 3},
        {"event-words", [] { Receive("Default_window-kinds_words"); }},
        {"event-artwork", [] { Receive("Default_window-kinds_artwork"); }},
        {"event-friends", [] { Receive("Default_new-friends_connect"); }},
        {"event-film", [] { Receive("Default_cone-cinema_film"); }},
        {"event-gift", [] { Receive("Default_beach-gift_gift"); }, "", 2},
        {"event-sale", [] { Receive("Default_sundae-sale_offer"); }, "", 2},
        {"event-mission", [] { Harvest(30); }},
        {"event-mission-tier", [] { Harvest(70); }, "", 6},
        {"mission-skip", [this] { MissionPopups::OpenMissionSkipPopup(1500, Count("mission skipped")); }},
        {"three-panels",
         [this] { MissionPopups::OpenStatic3PanelTutorialPopup("gather-mode", Count("explained")); }, "", 1,
         true},
        {"moving-panel",
         [this] { MissionPopups::OpenAnimatedPanelTutorialPopup("combine-specials", Count("explained")); },
         "", 2, true},
        {"booster-gift",
         [this] {
           // Two pieces of one booster are handed over, and the tutorial waits for the player to
           // take them.
           MissionPopups::OpenClaimBoostersTutorialPopup(BoosterOptions::SnowCone, 2, true, Count("gift"));
         },
         "", 1, true},
        {"no-internet", [] { ProblemPopups::ShowNoInternetPopup(); }},
        {"payment", [] { StorePopups::ShowPaymentProcessingPopup([] {}); }},
        {"payment-failed",
         [] { StorePopups::ShowPaymentFailedPopup("PAYMENT_FAILED_TITLE", "PAYMENT_FAILED_DESCRIPTION"); }},
        {"coin-store", [] { Services::Need<IStoreUIController>().OpenCoinStore("test"); }},
        {"coin-store-needed",
         [] {
           // The same store as above, opened for the reason that coins are lacking, which the
           // store learns from this entry point.
           Services::Need<IStoreUIController>().OpenCoinStore(
               OpenCoinStoreEntryPointOptions::NotEnoughCoinsToSpend);
         }},
        {"paid",
         [] {
           StorePopups::ShowPaymentSuccessPopup({{"coin", 25400}, {"booster_line-clear_vertical", 10}});
         }},
        {"paid-much",
         [] {
           // Five rewards instead of two, to see whether a long row still fits.
           StorePopups::ShowPaymentSuccessPopup({{"coin", 16000},
                                                 {"booster_line-clear_vertical", 10},
                                                 {"booster_color-clear", 6},
                                                 {"booster_plus-moves", 3},
                                                 {"time-limited!lives_unrestricted!30", 1}});
         }},
        {"video", [] { Popups::Show(StorePopups::GetRewardedVideoProcessingPopup()); }},
        {"video-between", [] { Popups::Show(StorePopups::GetInterstitialVideoProcessingPopup()); }},
        {"video-done",
         [] {
           Popups::Show(StorePopups::MakeVideoSuccessPopup({{"gate_skip", 1}}));
         }},
        {"video-done-event",
         [] {
           Popups::Show(
               StorePopups::MakeVideoSuccessPopup({{"coin", 500}, {"booster_line-clear_vertical", 1}}));
         }},
        {"video-failed", [] { StorePopups::ShowVideoFailedPopup(); }},
        {"log-out", [this] { SocialPopups::ShowFacebookLogout(Count("logged out")); }},
        {"logged-out", [] { SocialPopups::ShowLoggedOut(); }},
        {"log-in",
         [this] { SocialPopups::RequestSocialLogin([this](const auto&) { Calls["said who"]++; }); }},
        {"log-in-to-server",
         [this] {
           // The callback gets an argument, so it can't be one from `Count` and adds to `Calls`
           // itself. The popup is opened directly, unlike the one of "log-in".
           Popups::Open<ServerLoginPopup>("ServerLoginPopup", &ServerLoginPopup::Populate,
                                          [this](const auto&) { Calls["said who"]++; });
         }},
        {"connecting", [] { Popups::Open<Popup>("FBConnectingPopup"); }},
        {"connected",
         [] {
           Popups::OpenSimplePopup("FBSuccessPopup")->ShowRewards({{"coin", 50}});
         }},
        {"not-connected", [] { Popups::OpenSimplePopup("FBFailPopup"); }},
        {"ask-friends", [] { MeetFriends(7), FriendsPopups::OpenAskForLivesPopup(); }},
        {"send-lives-to-nobody", [] { MeetFriends(0), FriendsPopups::OpenSendLivesPopup(); }},
        {"invite-friends",
         [] {
           // The popup has more than one way to be filled; the method given here picks the one for
           // invitations.
           Popups::Open<InviteFriendsPopup>("InviteFriendsPopup", &InviteFriendsPopup::PopulateWithInvite);
         }},
        {"most-stars", [] { FriendsPopups::OpenLeaderboard(); }},
        {"achievements", [] { FriendsPopups::OpenAchievements(); }},
        {"lives-sent",
         [] {
           GeneralPopups::DisplayBannerAfterDelay("FacebookShareBanner", "LIVES_SENT_BANNER", 0, nullptr);
         },
         "", 0.5f},
        {"update", [] { GeneralPopups::OpenForcedUpdateAvailablePopup(); }},
        {"level-error", [] { ProblemPopups::ShowGeneralErrorPopup(); }},
        {"progress-refused", [] { Services::Need<AuthenticationService>().ShowRefusedPopup(); }},
        {"cant-save",
         [] {
           ProblemPopups::OpenProblemOkPopup("CANT_SAVE_TITLE", "CANT_SAVE_MESSAGE", "OKAY_BUTTON", nullptr);
         }},
        {"level-error-details",
         [] { LevelPopups::OpenLevelErrorPopup("The board has no cells", "LevelSessionBuilder"); }},
        {"help", [] { SupportPopups::OpenHelpPopup(); }},
        {"letters", [] { SupportPopups::OpenConversationPopup(); }},
        {"data", [] { PrivacyPopups::OpenGDPRDataPopup(); }},
        {"data-copy", [] { PrivacyPopups::OpenGDPRRequestSubmitPopup(); }},
        {"data-asked", [] { PrivacyPopups::OpenGDPRRequestStatusPopup("Sent"); }},
        {"data-ready", [] { PrivacyPopups::OpenGDPRRequestStatusPopup("Completed"); }},
        {"data-delete", [] { PrivacyPopups::OpenGDPRDeleteRequestPopup(); }},
        {"data-delete-sure", [] { PrivacyPopups::OpenGDPRDeleteConfirmPopup(); }},
        {"data-deleted", [] { PrivacyPopups::OpenGDPRDeleteGoodbyePopup(); }, "", 1, true},
    };
  }

  void Open(const Showing& showing) {
    // Each entry starts from the same state, so a popup or a reward of the previous one can't
    // change the result.
    Reset();
    showing.Open();
    // Gives the popup time to appear before it is looked up and tapped.
    Run(0.6f);
    if (showing.Tap.empty()) return;
    // A failed assertion leaves only this function. The calling test goes on with the stage as it
    // is, and the failure is reported under the entry's name.
    ASSERT_TRUE(Shown()) << showing.Name;
    // The path starts at the popup's own object, as in "Window/Buy".
    auto* target = Shown()->Object().Find(showing.Tap);
    ASSERT_TRUE(target) << showing.Name;
    target->GetComponent<Button>()->HandleClick();
  }
  /// Taps the button with this index `taps` times, with two taps per frame. Index -1: uses the back key
  /// instead. Returns the resulting state.
  std::string Answer(const Showing& showing, int button, int taps) {
    // Opens the popup anew for each answer, so that the states after one tap and after several can
    // be compared.
    Open(showing);
    // Long animations are cut short: an entry with 5 seconds is tapped after 1.5, in addition to
    // the 0.6 of `Open`. So buttons are also tried while the popup is still moving.
    Run(std::min(showing.Seconds, 1.5f));
    // A handle, because the popup may be destroyed between two taps. It is tested again before
    // each use.
    const Handle<Popup> popup = Shown();
    if (!popup) return "";
    // The index comes from a count made by the test after the same waiting time and with the same
    // search, so it means the same button here.
    const auto buttons = popup->Object().GetComponentsInChildren<Button>(false);
    const Handle<Button> target = button < 0 ? nullptr : buttons.at(button);
    // Counts changes of scene beside the callbacks, as leaving for another scene twice would be a
    // fault as well. The subscription has to live until the end of the function.
    const Subscription changes = Game->GetScenes().ActiveChanged.Listen(
        [this](const std::string&, const std::string& scene) { ++Calls["scene " + scene]; });
    for (int i = 0; i < taps; ++i) {
      if (button < 0) {
        if (popup) popup->GoBack();
      } else if (target) {
        target->HandleClick();
      }
      // A frame runs after every second tap. Four taps thus fall on two frames, which tests both a
      // second tap in the same frame and one after the game has reacted. A single tap is followed
      // by no frame here.
      if (i % 2) Game->RunFrame();
    }
    // Lets the popup close and whatever follows it appear.
    Run(2.5f);
    // Reports the empty scene as loaded, as the real scene would.
    BaseSceneTransitionController::SceneHasLoaded(Game->GetScenes().Active().Name);
    Run(1);
    return DescribeState();
  }
  // Collects the paths of the popup prefabs in the available packs. They are compared with the
  // `Identifier` of shown popups, so both must be written alike.
  static std::set<std::string> AllKeys() {
    std::set<std::string> keys;
    for (const auto& pack : KQPopupAccessor::Instance()->AvailablePopups) {
      for (const auto& content : pack->Contents) {
        const auto* popups = dynamic_cast<PrefabContentPack*>(content->OptionalContentBehavior.Get());
        for (const auto& popup : popups->Prefabs) keys.insert(popup->Path);
      }
    }
    return keys;
  }
  /// Returns the buttons whose centre another element of the popup covers.
  std::vector<std::string> FindCoveredButtons() const {
    // Needs a shown popup. Just the centre of a button is examined, so an element that overlaps
    // its edge isn't reported.
    std::vector<std::string> covered;
    for (const Button* button : Shown()->Object().GetComponentsInChildren<Button>(false)) {
      const EngineObject* hit =
          Game->GetService<UserInterface>()->ElementAt(button->GetRect()->WorldRect().Center());
      // Elements outside the popup are ignored, and so is a hit that belongs to the button itself,
      // such as its label. What remains is another part of the same popup that would take the tap.
      if (hit && hit->GetComponentInParent<Popup>() == Shown() &&
          hit->GetComponentInParent<Button>() != button)
        covered.push_back(fmt::format("{} by {}", button->Object().Path(), hit->Path()));
    }
    return covered;
  }
  void TakePicture(const std::string& name) {
    // PICTURES must be set, which `PicturesOfAll` checks before it comes here.
    Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", std::getenv("PICTURES"), name));
  }
};

/// The popups are divided into parts that are tested in parallel.
constexpr size_t Parts = 4;
// The parameter is the index of the first entry that a part tests; from there it takes every
// fourth.
class EachPopup : public AllPopups, public testing::WithParamInterface<size_t> {};

}  // namespace

TEST_F(AllPopups, AreInTheListAndSpeakBothLanguages) {
  // Starts with all known popups and strikes out those that appear. The rest have no entry in the
  // list.
  std::set<std::string> unseen = AllKeys();
  for (const char* language : {"German", "English"}) {
    ASSERT_TRUE(LocalizationManager::Instance->SwitchToLanguageIfAvailable(language));
    for (const Showing& showing : MakeList()) {
      Open(showing);
      // Strikes out the popup that is shown after the optional tap. The set is shared by both
      // languages, so one appearance is enough.
      if (Shown()) unseen.erase(Shown()->Identifier);
    }
  }
  EXPECT_THAT(unseen, testing::IsEmpty()) << "add them to the list";
}

// Compares the state after one tap with that after four quick ones. They differ if a callback, a
// purchase or a change of scene happens more than once.
TEST_P(EachPopup, TakesOneAnswerHoweverOftenItIsTapped) {
  const std::vector<Showing> list = MakeList();
  // Part 1 takes the entries 1, 5, 9 and so on. Neighbouring entries fall into different parts,
  // which spreads the slow ones.
  for (size_t i = GetParam(); i < list.size(); i += Parts) {
    const Showing& showing = list[i];
    // This first opening serves to count the buttons. The waiting time must be the one in
    // `Answer`, or the indices could mean other buttons.
    Open(showing);
    Run(std::min(showing.Seconds, 1.5f));
    const int buttons =
        Shown() ? static_cast<int>(Shown()->Object().GetComponentsInChildren<Button>(false).size()) : 0;
    // Starts at -1 for the back key. If no popup is shown, that is the only round, and both
    // answers are empty texts.
    for (int button = -1; button < buttons; ++button) {
      const std::string once = Answer(showing, button, 1), often = Answer(showing, button, 4);
      EXPECT_EQ(once, often) << showing.Name << ", button " << button;
      // The brace must follow directly after the line that says that nothing is shown; any text in
      // between makes this false.
      const bool isLeft = often.starts_with("shows nothing\n{");
      // An awaited popup that leaves no trace would let the game wait forever.
      EXPECT_FALSE(showing.IsAwaited && isLeft) << showing.Name << ", button " << button;
      // Whatever the answer was, the interface must accept input again afterwards.
      EXPECT_FALSE(BaseSceneTransitionController::IsUiBlocked()) << showing.Name << ", button " << button;
    }
  }
}

TEST_P(EachPopup, CanBeReadInEveryWindowAndLanguage) {
  const std::vector<Showing> list = MakeList();
  for (const char* language : {"German", "English"}) {
    // Switched before the popups open, so that they are filled in this language from the start.
    LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    for (size_t i = GetParam(); i < list.size(); i += Parts) {
      Open(list[i]);
      // Waits the entry's full time, unlike the test of taps, because texts are judged when the
      // popup has settled.
      Run(list[i].Seconds);
      // Some entries no longer show a popup by now, or show something else, and there is nothing
      // to measure.
      if (!Shown()) continue;
      const auto tips = Shown()->Object().GetComponentsInChildren<ToolTip>(true);
      // Tooltips are brought up with their own text, or with a sample sentence if they have none,
      // so that they are measured along with the popup.
      for (ToolTip* tip : tips) {
        const std::string own = tip->TextLabel->Text;
        tip->DisplayToolTip(own.empty() ? "Collect three more stars first!" : own);
      }
      for (const Vec2 size : WindowShapes) {
        // The popup stays open while the window changes, so this also tests whether it adapts. The
        // short run gives the layout time to follow.
        Game->SetScreenSize(size);
        Run(0.2f);
        // Banners close by themselves.
        if (!Shown() || Shown()->IsClosing) break;
        EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty())
            << list[i].Name << ", " << language << ", " << size.X << " x " << size.Y;
        EXPECT_THAT(FindCoveredButtons(), testing::IsEmpty()) << list[i].Name;
      }
    }
  }
}

TEST_F(AllPopups, FitEveryPossibleText) {
  // A template, a transform path in it, and the text keys that are shown there.
  const std::tuple<const char*, const char*, const char*> places[] = {
      {"story/chat-bubble", "View/Paper/Text", "delivery_.*_(chat.|thanks)|tutorial_(?!static).*"},
      {"story/toast", "Window/Text", "delivery_[^_]*_."},
      {"drawer/deliveries", "Delivery/Instructions/Text", "delivery_[^_]*_."},
      {"drawer/deliveries", "Delivery/Title", "delivery_.*_title"},
      {"popups/delivery-reward", "Window/Body", "delivery_.*_thanks"},
      {"popups/booster-purchase", "Window/Body", "DESCRIPTION_booster_.*"},
      {"popups/claim-booster", "Window/Body", "DISPLAY_CLAIM_.*"},
      {"popups/coin-store", "Window/Front/Bubble/Line", "STORE_LINE_.|EVENT_.*_STORE"},
      {"popups/consent-declined", "Window/Body", "GDPR_Consent_HardSell_."},
      {"popups/choose-friends", "Window/Empty", "NOBODY_.*"},
      {"popups/gate-skip", "Window/Body", "boss_skip_.*"},
      {"popups/invite", "Window/Empty", "INVITE_(NEEDS_SERVER|WITH_LINE)"},
      {"popups/invite", "Window/Ways/Message", "JOIN_(NEEDS_LINE|UNKNOWN_CIRCLE|SERVER_AWAY)"},
      {"popups/lost-a-life", "Window/Body", ".*_DESC"},
      {"popups/problem", "Window/Body",
       "(CANT_SAVE|CANT_WRITE|START_FAILED|LEVEL_.*)_MESSAGE|GDPR_Error.*|FRIENDS_NOT_"
       "REACHED|JOIN_(SERVER_MESSAGE|UNKNOWN_CIRCLE)"},
      {"popups/server-login", "Window/Body",
       "LOGIN_(NAME_TAKEN|WRONG_PASSWORD|UNKNOWN_CIRCLE|SHORT_PASSWORD|TRY_LATER)"},
  };
  std::ifstream file(GAME_SOURCE_FOLDER "/data/Localizations/English/English.json");
  const std::string english(std::istreambuf_iterator<char>(file), {});
  // Only the keys of this file are used. The texts come from the localization manager, for both
  // languages.
  const auto texts = ReadProfile<OrderedMap<std::string, std::string>>(english, {});
  EngineObject& screen = Game->FindComponent<Canvas>()->Object();
  // Loads both languages side by side, so each text can be fetched without switching the game's
  // language.
  for (const char* language : {"German", "English"})
    ASSERT_TRUE(LocalizationManager::Instance->EnsureLanguageIsLoaded(language, true));
  for (const auto& [name, place, keys] : places) {
    // The template is placed on the game's canvas, as its size depends on its surroundings, but no
    // popup is opened.
    EngineObject& object = Game->GetResources().Load<ObjectTemplate>(name)->Instantiate(&screen);
    auto* label = object.Find(place)->GetComponent<Label>();
    int count = 0;
    for (const std::string& key : texts->Keys()) {
      if (!MatchesPattern(key, keys)) continue;
      for (const char* language : {"German", "English"}) {
        // A key without a translation is shown as it is, and must fit as well.
        label->Text = LocalizationManager::Instance->GetTranslation(language, key).value_or(key);
        EXPECT_EQ(SeenText(*label).FindFault(), "") << name << ", " << language << ", " << key;
      }
      ++count;
    }
    // A pattern that matches no key tests nothing. This happens when keys are renamed, so it
    // counts as a failure.
    EXPECT_GT(count, 0) << keys;
    // Removed at once, so that templates don't pile up on the canvas.
    object.DestroyNow();
  }
}

TEST_F(AllPopups, AnOfferHasRoomForManyRewardsAndALongCountdown) {
  Reset();
  // Supplies the event under the id "picnic" in place of one from the shipped data, so it must
  // come before the event is received. The duration of 20000 minutes is 13 days, 21 hours and 20
  // minutes, which makes a long countdown. The five rewards fill the row, and the extension names
  // the prompt "offer" for the store.
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("picnic"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "PromptsById": {"offer": {"DefaultPrompt": {"ClassId": "PromoLiveOpsPrompt"}}},
    "Extensions": [
      {"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 1, "DurationMinutes": 20000,
        "ShouldUseLongDaysFormat": true, "OptionalBeforeTimerText": {"DefaultTitle": "Only until Sunday:"}}},
      {"DefaultExtension": {"ClassId": "ProductLiveOpsExtension", "StoreDisplayPromptId": "offer",
        "OverrideProduct": {"Sku": "promo.999", "Rewards": [
          {"Id": "coin", "Amount": 16000}, {"Id": "booster_line-clear_vertical", "Amount": 10},
          {"Id": "booster_color-clear", "Amount": 6}, {"Id": "booster_plus-moves", "Amount": 3},
          {"Id": "time-limited!lives_unrestricted!90", "Amount": 1}]}}}]})"));
  // The name consists of the cached event's id and the id of its prompt.
  Receive("Default_picnic_offer");
  Run(1);
  EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty());
  // The store is checked too, since the offer names a prompt for its display there.
  Services::Need<IStoreUIController>().OpenCoinStore("test");
  Run(1);
  EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty());
  Reset();
}

TEST_F(AllPopups, RowsOfTheCoinStoreHaveRoomForAllTexts) {
  // The product that the sale is compared with. The sale refers to it, so that a row has an old
  // price to show.
  const auto usual = std::make_shared<Product>();
  usual->Sku = "coins.2499";
  usual->Rewards = {{"coin", 1500}};
  Product sale, lives;
  sale.Sku = "sale.1999";
  sale.DisplayType = Product::DisplayOptions::Promo;
  sale.OptionalTitle.DefaultTitle = "Summer bundle";
  sale.OptionalBadgeText.DefaultTitle = "Popular";
  // Four rewards, so the row is crowded and its last amount comes close to the button.
  sale.Rewards = {
      {"coin", 2100}, {"booster_tile-pop", 3}, {"booster_color-clear", 2}, {"lives_unrestricted", 9}};
  sale.OriginalProduct = usual;
  // The opposite case: no title, no badge, no original product and a single reward that isn't
  // coins.
  lives.Identifier = "party";
  lives.Sku = "promo.99";
  lives.DisplayType = Product::DisplayOptions::Promo;
  lives.Rewards = {{"lives_regeneratable", 5}};
  EngineObject& screen = Game->FindComponent<Canvas>()->Object();
  for (const char* row : {"store/cell", "store/cell-tall", "store/cell-promo"}) {
    EngineObject& object = Game->GetResources().Load<ObjectTemplate>(row)->Instantiate(&screen);
    auto* cell = object.GetComponent<CoinStoreBuyOptionCell>();
    cell->Populate(sale, nullptr, nullptr);
    // Lets the layout settle before positions are read.
    Run(0.1f);
    EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty()) << row;
    const Rect button = cell->BuyButton->GetRect()->WorldRect();
    // These two texts are the ones that could run into the button: the old price and the amount of
    // the last visible reward.
    for (Label* label : {cell->OldPriceAmount.Get(), cell->Rewards->ActiveContent.back()->AmountLbl.Get()}) {
      const Rect text = SeenText(*label).Place;
      // The text must end left of the button or lie wholly above or below it. With a button that
      // starts at 300, a text that ends at 290 passes, while one that ends at 310 at the same
      // height fails. Y grows upwards, so `Top` is the larger value.
      EXPECT_TRUE(text.Right() < button.X || text.Y > button.Top() || text.Top() < button.Y)
          << row << " hides " << label->Text;
    }
    // Fills the same cell again, so that anything left over from the sale would show.
    cell->Populate(lives, nullptr, nullptr);
    // The amount of lives takes the place where coins usually stand.
    EXPECT_EQ(cell->CoinAmount->Text, "5");
    Run(0.1f);
    EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty()) << row << " without a title";
    // The next round checks the texts of the whole game, so this row must be gone by then.
    object.DestroyNow();
  }
}

// The end of the range is excluded, so the parts are 0 to 3. Changing `Parts` adjusts both this
// and the step in the tests.
INSTANTIATE_TEST_SUITE_P(AllPopups, EachPopup, testing::Range<size_t>(0, Parts));

TEST_F(AllPopups, PicturesOfAll) {
  if (!std::getenv("PICTURES")) GTEST_SKIP();
  const char* only = std::getenv("ONLY");
  for (const Showing& showing : MakeList()) {
    if (only && showing.Name != only) continue;
    Open(showing);
    // Runs only if ONLY is set. An entry of 5 seconds gives about fifty pictures.
    for (float time = 0; only && time < showing.Seconds; time += 0.1f) {
      Run(0.1f);
      // The number is the time before the step, so the first picture is "00.0" although 0.1
      // seconds have passed since `Open`. The leading zero keeps the files in order when sorted by
      // name.
      TakePicture(fmt::format("{}-{:04.1f}", showing.Name, time));
    }
    // The series already shows this popup, so the single picture is left out.
    if (only) continue;
    Run(showing.Seconds);
    TakePicture(showing.Name);
  }
}
