#include <fstream>
#include <regex>

#include "FriendDocument.h"
#include "LostTexts.h"
#include "PopupStage.h"
#include "SentEvents.h"
#include "SilentSession.h"
#include "context/KQConstants.h"
#include "engine/graphics/Graphics.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/values/GlobalRandomManager.h"
#include "guidance/missions/MissionLifecycle.h"
#include "guidance/missions/MissionsLevelProgressSummary.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/view/hud/ContinueGameInput.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/events/LiveOpsEventProfile.h"
#include "liveops/events/LiveOpsManager.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreManager.h"
#include "meta/account/AccountManager.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "meta/social/PlayerFriendsManager.h"
#include "presentation/popups/DeliveryTaskReward.h"
#include "presentation/popups/FriendsPopups.h"
#include "presentation/popups/GeneralPopups.h"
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
#include "sdk/ads/AdFilm.h"
#include "sdk/billing/BillingWindow.h"
#include "sdk/social/SocialNetwork.h"
#include "services/ads/AdsManager.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/general/ForceUpdatePopup.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/popups/level/PauseGamePopup.h"
#include "ui/popups/rating/RateThisAppPopup.h"
#include "ui/popups/rating/SendToCSPopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/OutOfLivesPopup.h"
#include "ui/popups/social/FacebookFriendsPopup.h"
#include "ui/popups/social/ServerLoginPopup.h"
#include "ui/rewards/RewardIcon.h"

namespace {

using Popups = PopupOpenings;

/// A popup and the way to open it.
struct Showing {
  std::string Name;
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
class AllPopups : public PopupStage {
 protected:
  // Ten frames a second keep the test short. Screenshots need more.
  AllPopups() : PopupStage(std::getenv("PICTURES") ? 1 / 30.0f : 1 / 10.0f) {
    LoadWorld(2);
    EXPECT_TRUE(RunUntil([] { return StoreManager::IsConnectedToIAPProvider(); }));
    ChooseLanguage();
    // Large numbers, as after years of play, to check that the labels have enough space.
    Player().WalletModule.SetCoins(1234567);
    Player().PlayerData().GDPR.ActiveClaimCode = "6B321624FF3C4DFB5965";
    SendToCSPopup::OpenFeedbackConversation = Count("talk with customer support");
    _newSave = Player().PlayerData().Copy();
    // Adds an event with window types that no shipped event uses.
    std::ifstream file(GAME_SOURCE_FOLDER "/data-debug/LiveOps/Tests/window-kinds.json");
    const std::string kinds(std::istreambuf_iterator<char>(file), {});
    Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("window-kinds"),
                                           ProfileParser::ImportProfile<LiveOpsEventProfile>(kinds));
  }
  ~AllPopups() override { SendToCSPopup::OpenFeedbackConversation = nullptr; }

  /// Returns a callback that counts its calls.
  std::function<void()> Count(std::string what) {
    return [this, what = std::move(what)] { ++_calls[what]; };
  }
  static void Select(const char* location, size_t index = 0) {
    const auto node = Node(location);
    const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().at(index));
    Catalogue().SelectLevel(node, level->UniqueIdentifier, level->Setup);
  }
  static void Enter(const char* location, size_t index = 0) {
    const auto node = Node(location);
    Progress()->ForceUnlockToLevel(NodeLocation(location));
    Popups::Show(MapPopups::GetLevelEnterPopup(
        std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().at(index)), node,
        nullptr));
  }
  static void Win(const char* location, int stars, int score, int best) {
    Select(location);
    const auto node = Node(location);
    Progress()->RecordProgress(node.get(), node->GetUniqueIds().front(), stars,
                               static_cast<float>(std::max(score, best)));
    LevelEndPopups::OpenWonPopup(best, score, stars);
  }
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
  static void WinShop(int defeated) {
    Select("main_2_shop_1", defeated - 1);
    Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = defeated;
    if (defeated == 2) Progress()->GetShopProgress(Shop().get(), true)->Completed = true;
    LevelEndPopups::OpenWonShopLevelPopup(Shop(), 48250);
  }
  static void LoseShop(size_t level) {
    Select("main_2_shop_1", level);
    Player().PlayerData().Lives = 3;
    LevelEndPopups::OpenLostShopPopup(Shop(), false, Shop()->GetUniqueIds().at(level));
  }
  static void MeetFriends(int count) {
    std::vector<std::shared_ptr<PlayerData>> friends;
    for (int i = 0; i < count; ++i) {
      friends.push_back(MakeFriendDocument(Player(), fmt::format("{}Maximiliane von Sonnenberg", i),
                                           "main_1_2", 1234567 - i));
    }
    Services::Need<PlayerFriendsManager>().ProcessFriendsData(friends);
  }
  static ContinueGameInput MakeOffer(int attempt, bool needsShopWarning) {
    ContinueGameInput input;
    for (const auto& [reward, amount] : {std::pair("booster_color-clear", 4), std::pair("coin", 12)}) {
      input.Leftover.emplace_back(GetRewardIcon(reward), amount);
    }
    input.NeedsShopWarning = needsShopWarning;
    input.NumberOfOutOfMovesAttempts = attempt;
    input.Plus5MovesProduct = Services::Need<StoreManager>().GetExtraMoves(attempt, {});
    return input;
  }
  static void OfferMoves(int attempt, bool needsShopWarning) {
    LevelPopups::OpenOutOfMovesPopup(MakeOffer(attempt, needsShopWarning));
  }
  /// Queues an event's message and handles it immediately.
  static void Receive(const char* message) {
    Services::Need<LiveOpsManager>().Queue({message, ""});
    Services::Need<LiveOpsManager>().Flush("");
  }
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
    if (!isFirst) fragments.SetFragments(2), fragments.DeductDiamondBoxAmount();
    fragments.SetFragments(held);
    RewardPopups::ShowGainDiamondFragmentPopup(isFirst, Count("diamond done"));
  }
  std::vector<Showing> MakeList() {
    return {
        {"enter", [] { Enter("main_1_1"); }},
        {"enter-boosters",
         [] {
           Player().PlayerData().BoosterInventory.Set(BoosterOptions::Moves, 2);
           Enter("main_1_9");
           auto* row = static_cast<EnterLevelPopup*>(Shown())->BoosterWheel.Get();
           row->AttemptSelectionOfBooster(BoosterOptions::Moves, true);
         }},
        {"enter-locked",
         [] {
           Enter("main_1_9");
           auto* row = static_cast<EnterLevelPopup*>(Shown())->BoosterWheel.Get();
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
           LivesPopups::OpenBuyMoreLivesPopup("in_level", Count("lives obtained"), Count("no lives"));
         },
         "", 1, true},
        {"lives-full", [] { LivesPopups::OpenLivesAlreadyFullPopup(); }},
        {"lives-banner", [this] { LivesPopups::ShowLivesFullBanner(Count("banner gone")); }, "", 0.5f},
        {"won", [] { Win("main_1_3", 3, 1234567, 1012300); }, "", 5, true},
        {"won-again", [] { Win("main_1_3", 1, 8120, 1234567); }, "", 5, true},
        {"won-boss", [] { Win("main_1_11", 0, 31900, 0); }, "", 5, true},
        {"lost", [] { Lose("main_1_3", 3, false); }, "", 3, true},
        {"lost-last", [] { Lose("main_1_3", 0, false); }, "", 3, true},
        {"left-early", [] { Lose("main_1_3", 4, true); }, "", 1, true},
        {"lost-unlimited",
         [] {
           Player().TimedRewardInventoryModule.AddNewlyActiveTimeReward("time-limited!lives_unrestricted!30");
           Lose("main_1_3", 5, false);
         },
         "", 1, true},
        {"moves", [this] { OfferMoves(1, false); }, "", 1, true},
        {"moves-again", [this] { OfferMoves(3, false); }, "", 1, true},
        {"moves-simple",
         [this] {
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
           Shown()->Close();
           const auto summary = std::make_shared<MissionsLevelProgressSummary>();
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
           Progress()
               ->GetGateProgress(Node<GateNodeProfile>("main_1_11").get(), true)
               ->NumberOfDefeatedLevels = 2;
           Popups::Show(MapPopups::GetGateEnterPopup(Node<GateNodeProfile>("main_1_11"), nullptr, nullptr));
         }},
        {"gate-skip", [] { MapPopups::OpenGateSkipPopup(Node<GateNodeProfile>("main_1_11"), nullptr); }},
        {"shop-new", [this] { MapPopups::ShowShopIntroPopup(Count("to the shop")); }},
        {"shop-locked",
         [] {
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
           MissionPopups::OpenClaimBoostersTutorialPopup(BoosterOptions::SnowCone, 2, true, Count("gift"));
         },
         "", 1, true},
        {"no-internet", [] { ProblemPopups::ShowNoInternetPopup(); }},
        {"payment", [] { StorePopups::ShowPaymentProcessingPopup([] {}); }},
        {"payment-failed",
         [] { StorePopups::ShowPaymentFailedPopup("PAYMENT_FAILED_TITLE", "PAYMENT_FAILED_DESCRIPTION"); }},
        {"coin-store", [] { Services::Need<IStoreUIController>().OpenCoinStore("test"); }},
        {"paid",
         [] {
           StorePopups::ShowPaymentSuccessPopup({{"coin", 25400}, {"booster_line-clear_vertical", 10}});
         }},
        {"paid-much",
         [] {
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
        {"log-in",
         [this] { SocialPopups::RequestSocialLogin([this](const auto&) { _calls["said who"]++; }); }},
        {"log-in-to-server",
         [this] {
           Popups::Open<ServerLoginPopup>("ServerLoginPopup", &ServerLoginPopup::Populate,
                                          [this](const auto&) { _calls["said who"]++; });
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

  /// Restores the new save and removes all popups.
  void Reset() {
    // A running payment or video would delay the next popup.
    const auto payments = Game->FindComponents<BillingWindow>();
    const auto films = Game->FindComponents<AdFilm>();
    for (BillingWindow* payment : payments) payment->CancelButton->HandleClick();
    for (AdFilm* film : films) film->Close();
    if (!payments.empty()) Run(2.5f);
    if (!films.empty()) {
      WaitForVideoCallbacks();
      // The reward may arrive shortly after the video has ended.
      for (int i = 0; i <= AdsManager::FramesToWaitForReward; ++i) Game->RunFrame();
    }
    // Destroys the popups, because closing them may open others.
    for (const auto& popup : KQPopupAccessor::Instance()->GetAllActiveAndBackloggedAndQueuedPopups()) {
      popup->Object().Destroy();
    }
    Game->GetScenes().Load("Popups");
    Game->RunFrame();
    Player().PlayerData() = *std::static_pointer_cast<PlayerData>(_newSave->Copy());
    // Starts and ends a level session, which discards the boosters selected for a level.
    for (const bool isPlaying : {true, false}) Player().SavePlayerInSession(isPlaying);
    GlobalRandomManager::GetRandom() = Random(7);
    Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 0;
    Services::Need<ClientSessionData>().NeedToAnimateGateTruckMovingToNextLevel = false;
    Run(0.1f);
    Services::Need<AccountManager>().AccountData.LiveOpsQueue = {};
    _level.Inputs.clear();
    _level.Active = {ContinueGameInputExtension::RequiredSequence};
    InputManager::Instance()->AddExtension<ContinueGameInputExtension>()->AttachCallbacks(&_level);
    InputManager::Instance()->AddExtension<QuitGameInputExtension>()->AttachCallbacks(&_level);
    _calls.clear();
  }
  void Open(const Showing& showing) {
    Reset();
    showing.Open();
    Run(0.6f);
    if (showing.Tap.empty()) return;
    ASSERT_TRUE(Shown()) << showing.Name;
    auto* target = Shown()->Object().Find(showing.Tap);
    ASSERT_TRUE(target) << showing.Name;
    target->GetComponent<Button>()->HandleClick();
  }
  /// Taps the button with this index `taps` times, with two taps per frame. Index -1: uses the back key
  /// instead. Returns the resulting state.
  std::string Answer(const Showing& showing, int button, int taps) {
    Open(showing);
    Run(std::min(showing.Seconds, 1.5f));
    const Handle<Popup> popup = Shown();
    if (!popup) return "";
    const auto buttons = popup->Object().GetComponentsInChildren<Button>(false);
    const Handle<Button> target = button < 0 ? nullptr : buttons.at(button);
    const Subscription changes = Game->GetScenes().ActiveChanged.Listen(
        [this](const std::string&, const std::string& scene) { ++_calls["scene " + scene]; });
    for (int i = 0; i < taps; ++i) {
      if (button < 0) {
        if (popup) popup->GoBack();
      } else if (target) {
        target->HandleClick();
      }
      if (i % 2) Game->RunFrame();
    }
    Run(2.5f);
    // Reports the empty scene as loaded, as the real scene would.
    BaseSceneTransitionController::SceneHasLoaded(Game->GetScenes().Active().Name);
    Run(1);
    std::string outcome = fmt::format("shows {}\n", Shown() ? Shown()->Identifier : "nothing");
    if (const size_t payments = Game->FindComponents<BillingWindow>().size())
      outcome += fmt::format("payments {}\n", payments);
    for (const auto& [what, times] : _calls) outcome += fmt::format("{} {}\n", what, times);
    for (const std::string& input : _level.Inputs) outcome += "level " + input + "\n";
    // Ignores the fields that record synchronisations.
    const auto player = std::static_pointer_cast<PlayerData>(Player().PlayerData().Copy());
    player->Revision = 0;
    player->LastTransactions.Clear();
    player->LastTransaction.reset();
    const std::regex chance(
        R"([0-9]{12,}|[0-9a-f]{8}-[-0-9a-f]{4,27}|"[0-9a-f]{8}(\.[0-9]+\.[0-9a-f]{8}| reward)?")");
    return outcome + std::regex_replace(ProfileParser::ExportProfile(*player, false), chance, "some");
  }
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
  void TakePicture(const std::string& name) {
    Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", std::getenv("PICTURES"), name));
  }

  SentEvents _events;
  SilentSession _level;
  std::map<std::string, int> _calls;
  std::shared_ptr<PlayerData> _newSave;
};

/// The popups are divided into parts that are tested in parallel.
constexpr size_t Parts = 4;
class EachPopup : public AllPopups, public testing::WithParamInterface<size_t> {};

}  // namespace

TEST_F(AllPopups, AreInTheListAndSpeakBothLanguages) {
  std::set<std::string> unseen = AllKeys();
  for (const char* language : {"German", "English"}) {
    ASSERT_TRUE(LocalizationManager::Instance->SwitchToLanguageIfAvailable(language));
    for (const Showing& showing : MakeList()) {
      Open(showing);
      if (Shown()) unseen.erase(Shown()->Identifier);
    }
  }
  EXPECT_THAT(unseen, testing::IsEmpty()) << "add them to the list";
}

TEST_P(EachPopup, TakesOneAnswerHoweverOftenItIsTapped) {
  const std::vector<Showing> list = MakeList();
  for (size_t i = GetParam(); i < list.size(); i += Parts) {
    const Showing& showing = list[i];
    Open(showing);
    Run(std::min(showing.Seconds, 1.5f));
    const int buttons =
        Shown() ? static_cast<int>(Shown()->Object().GetComponentsInChildren<Button>(false).size()) : 0;
    for (int button = -1; button < buttons; ++button) {
      const std::string once = Answer(showing, button, 1), often = Answer(showing, button, 4);
      EXPECT_EQ(once, often) << showing.Name << ", button " << button;
      const bool isLeft = often.starts_with("shows nothing\n{");
      EXPECT_FALSE(showing.IsAwaited && isLeft) << showing.Name << ", button " << button;
      EXPECT_FALSE(BaseSceneTransitionController::IsUiBlocked()) << showing.Name << ", button " << button;
    }
  }
}

TEST_P(EachPopup, CanBeReadInEveryWindowAndLanguage) {
  const std::vector<Showing> list = MakeList();
  for (const char* language : {"German", "English"}) {
    LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    for (size_t i = GetParam(); i < list.size(); i += Parts) {
      Open(list[i]);
      Run(list[i].Seconds);
      if (!Shown()) continue;
      const auto tips = Shown()->Object().GetComponentsInChildren<ToolTip>(true);
      for (ToolTip* tip : tips) {
        const std::string own = tip->TextLabel->Text;
        tip->DisplayToolTip(own.empty() ? "Collect three more stars first!" : own);
      }
      for (const Vec2 size : WindowShapes) {
        Game->SetScreenSize(size);
        Run(0.2f);
        // Banners close by themselves.
        if (!Shown() || Shown()->IsClosing) break;
        EXPECT_THAT(FindLostTexts(*Game), testing::IsEmpty())
            << list[i].Name << ", " << language << ", " << size.X << " x " << size.Y;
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
      {"popups/lost-a-life", "Window/Body", ".*_DESC"},
      {"popups/problem", "Window/Body",
       "(CANT_SAVE|CANT_WRITE|START_FAILED|LEVEL_.*|NOT_ENOUGH_COINS)_MESSAGE|GDPR_Error.*|FRIENDS_NOT_"
       "REACHED"},
  };
  std::ifstream file(GAME_SOURCE_FOLDER "/data/Localizations/English/English.json");
  const std::string english(std::istreambuf_iterator<char>(file), {});
  const auto texts = ReadProfile<OrderedMap<std::string, std::string>>(english, {});
  EngineObject& screen = Game->FindComponent<Canvas>()->Object();
  for (const char* language : {"German", "English"})
    ASSERT_TRUE(LocalizationManager::Instance->EnsureLanguageIsLoaded(language, true));
  for (const auto& [name, place, keys] : places) {
    EngineObject& object = Game->GetResources().Load<ObjectTemplate>(name)->Instantiate(&screen);
    auto* label = object.Find(place)->GetComponent<Label>();
    int count = 0;
    for (const std::string& key : texts->Keys()) {
      if (!std::regex_match(key, std::regex(keys))) continue;
      for (const char* language : {"German", "English"}) {
        label->Text = LocalizationManager::Instance->GetTranslation(language, key).value_or(key);
        EXPECT_EQ(SeenText(*label).FindFault(), "") << name << ", " << language << ", " << key;
      }
      ++count;
    }
    EXPECT_GT(count, 0) << keys;
    object.DestroyNow();
  }
}

INSTANTIATE_TEST_SUITE_P(AllPopups, EachPopup, testing::Range<size_t>(0, Parts));

TEST_F(AllPopups, TheWaitingAndTheForcedUpdateStayAndABannerGoes) {
  for (const bool isUpdate : {false, true}) {
    Popup* popup = isUpdate ? GeneralPopups::OpenForcedUpdateAvailablePopup()
                            : StorePopups::ShowPaymentProcessingPopup([] {});
    Run(1);
    popup->GoBack();
    EXPECT_EQ(Shown(), popup);
    popup->Close();
    Run(1);
  }
  LivesPopups::ShowLivesFullBanner(Count("gone"));
  // 0.3 s delay before the popup opens, 0.3 s opening animation, 1.2 s display time.
  Run(1.5f);
  EXPECT_EQ(_calls["gone"], 0);
  Run(1);
  EXPECT_EQ(_calls["gone"], 1);
  EXPECT_FALSE(Shown());
}

TEST_F(AllPopups, WithoutAPageForPlayersNothingIsOpened) {
  ASSERT_STREQ(KQConstants::AppURL, "");
  Reset();
  QuestionPopups::OpenRateThisAppPopup();
  Run(1);
  dynamic_cast<RateThisAppPopup&>(*Shown()).GiveHighRating->Invoke();
  Run(1);
  EXPECT_EQ(Player().PlayerData().History.AppRating.RatingGiven, 2);
  EXPECT_FALSE(Shown());
  const Popup* update = GeneralPopups::OpenForcedUpdateAvailablePopup();
  Run(1);
  dynamic_cast<ForceUpdatePopup&>(*Shown()).OkayButton->Invoke();
  Run(1);
  EXPECT_EQ(Shown(), update);
  Reset();
}

TEST_F(AllPopups, APaymentStartsOnceThoughAnotherPopupCoversTheWaitingMessage) {
  Reset();
  IStoreUIController::Buy(Services::Need<StoreManager>().GetProduct("coins-scoop"), "test", nullptr);
  Run(2);
  ASSERT_EQ(Game->FindComponents<BillingWindow>().size(), 1u);
  Popup* cover = StorePopups::ShowVideoFailedPopup();
  Run(1);
  cover->Close();
  Run(3);
  EXPECT_EQ(Shown()->Identifier, "PaymentProcessingPopup");
  EXPECT_EQ(Game->FindComponents<BillingWindow>().size(), 1u);
  Reset();
}

TEST_F(AllPopups, APurchaseIsStillPossibleAfterTheCoinStoreWasClosed) {
  Reset();
  const auto buy = [&] {
    Run(1);
    const Popup* offer = Shown();
    Player().WalletModule.SetCoins(0);
    TapOften("Window/Buy");
    Run(2);
    ASSERT_NE(Shown(), offer) << "the player needs coins";
    Shown()->GoBack();
    Run(2);
    ASSERT_EQ(Shown(), offer);
    Player().WalletModule.SetCoins(100);
    TapOften("Window/Buy");
    Run(2);
  };
  StorePopups::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", nullptr);
  buy();
  EXPECT_EQ(Player().PlayerData().BoosterInventory.Get("booster_color-clear"), 2);
  Player().PlayerData().Lives = 1;
  LivesPopups::OpenBuyMoreLivesPopup("HUD");
  buy();
  EXPECT_EQ(Player().PlayerData().Lives, 5);
}

TEST_F(AllPopups, TheOfferOfMovesGoesWhenTheLevelGoesOnWithoutIt) {
  Reset();
  OfferMoves(1, false);
  Run(1);
  ASSERT_TRUE(Shown());
  _level.Active = {"PLAYER_INPUT"};
  Run(1);
  EXPECT_FALSE(Shown());
  EXPECT_TRUE(_level.Inputs.empty());
}

TEST_F(AllPopups, WithoutAnOfferOfMovesALostShopLevelEndsAtOnce) {
  Reset();
  auto* popup = Popups::Make<OutOfMovesPopup>("OutOfMovesPopup");
  ContinueGameInput input;
  input.NeedsShopWarning = true;
  popup->Populate(std::move(input));
  Popups::Show(popup);
  Run(1);
  EXPECT_FALSE(Shown());
  EXPECT_EQ(_level.Inputs.size(), 1u);
}

TEST_F(AllPopups, TheSecondOfferOfMovesAddsABoosterAtTheCurrentPrice) {
  Reset();
  OfferMoves(2, false);
  Run(1);
  Services::Need<LiveOpsManager>().Cache(LiveOpsEventIdentifier("cheap-moves"),
                                         ProfileParser::ImportProfile<LiveOpsEventProfile>(R"({
    "Variables": {"Store.Soft.ExtraMoves": {"DefaultVariable": {"ClassId": "DynamicExtraMovesStoreProfile",
      "Products": [{"UniqueId": "moves", "Identifier": "extra_moves", "CostType": 0, "CostAmount": 7,
                    "Rewards": [{"Id": "booster_color-change", "Amount": 1}]}]}}},
    "Extensions": [{"DefaultExtension": {"ClassId": "TimedLiveOpsExtension", "Type": 0}}]})"));
  Receive("Default_cheap-moves");
  Services::Need<LiveOpsVariableService>().TriggerUpdate(LiveOpsVariableService::TriggerPointTransition);
  auto* offer = dynamic_cast<OutOfMovesPopup*>(Shown());
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->CostLabel->Text, "x7") << "the price has changed while the offer is open";
  const int coins = Coins();
  offer->PlayOnBtn->Invoke();
  Run(1);
  EXPECT_EQ(coins - Coins(), 7);
  const auto* answer = As<ContinueGameEvent>(_level.LastInput.get());
  ASSERT_TRUE(answer);
  EXPECT_THAT(answer->RequestedBoosterAddition,
              testing::ElementsAre(BoosterOptions::Moves, "booster_color-change"));
  EXPECT_EQ(Player().PlayerData().BoosterInventory.Get("booster_color-change"), 0)
      << "the booster is used in the level";
}

TEST_F(AllPopups, APaidDeliveryTaskGivesNothing) {
  Reset();
  const int coins = Coins();
  auto* popup = MissionPopups::OpenDeliveryTaskRewardPopup(
      {{{"coin", 5}}, "", std::nullopt, [] { return false; }}, Count("done"));
  Run(1);
  popup->ClaimButton->Invoke();
  Run(1);
  EXPECT_EQ(Coins(), coins) << "another device has claimed the reward";
  EXPECT_EQ(_calls["done"], 1);
}

TEST_F(AllPopups, TheOfferOfLivesFollowsThePlayersLives) {
  Reset();
  Player().PlayerData().Lives = 0;
  auto* popup = dynamic_cast<OutOfLivesPopup*>(LivesPopups::OpenBuyMoreLivesPopup("HUD"));
  ASSERT_TRUE(popup);
  LocalizationManager* texts = LocalizationManager::Instance;
  for (const auto& [lives, title] :
       {std::pair(0, "OUT_OF_LIVES_TITLE"), {1, "WANT_TO_BUY_LIVES_TITLE"}, {5, "LIVES_FULL_TITLE"}}) {
    Player().PlayerData().Lives = lives;
    Run(0.5f);
    EXPECT_EQ(popup->RefillTitle->Text, texts->Localize(title)) << lives << " lives";
    if (lives == 1) {
      EXPECT_THAT(popup->RefillDescription->Text, testing::HasSubstr("4 lives for 50 coins"));
    }
    EXPECT_EQ(popup->BuyButton->IsInteractable, lives < 5) << lives << " lives";
  }
}

TEST_F(AllPopups, ALifeIsAtStakeOnceUnlimitedLivesHaveEnded) {
  Reset();
  TimedRewardInventoryModule& rewards = Player().TimedRewardInventoryModule;
  const auto open = [&](const auto& show) {
    rewards.AddNewlyActiveTimeReward("time-limited!lives_unrestricted!30");
    show();
    Run(1);
  };
  const auto end = [&] {
    Player().PlayerData().TimedRewardInventory.ActiveTimedRewards.Clear();
    Run(0.1f);
  };
  open([] { LevelPopups::OpenPausePopup(true); });
  const auto* pause = dynamic_cast<PauseGamePopup*>(Shown());
  ASSERT_TRUE(pause);
  EXPECT_FALSE(pause->LifeCost->IsSelfActive());
  end();
  EXPECT_TRUE(pause->LifeCost->IsSelfActive());

  Reset();
  open([] { OfferMoves(1, false); });
  const auto* offer = dynamic_cast<OutOfMovesPopup*>(Shown());
  ASSERT_TRUE(offer);
  EXPECT_NE(offer->LostRewardSlot->RewardId, RewardIds::LivesBroken);
  end();
  EXPECT_EQ(offer->LostRewardSlot->RewardId, RewardIds::LivesBroken);
}

TEST_F(AllPopups, ABoosterBoughtBehindAnotherPopupIsNotOfferedAgain) {
  Reset();
  StorePopups::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", Count("bought"), nullptr);
  Run(1);
  TapOften("Window/Buy");
  Popup* cover = StorePopups::ShowVideoFailedPopup();
  Run(3);
  EXPECT_EQ(Shown(), cover);
  cover->Close();
  Run(1);
  EXPECT_FALSE(Shown());
  EXPECT_EQ(_calls["bought"], 1);
}

TEST_F(AllPopups, ThePauseWarnsBeforeAShopIsLost) {
  Reset();
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 1;
  auto* pause = LevelPopups::OpenPausePopup(true);
  Run(1);
  pause->HomeButton->Invoke();
  Run(1);
  ASSERT_TRUE(Shown()) << "no warning";
  EXPECT_EQ(Shown()->Identifier, "Meta2_Stop_Popup");
  EXPECT_TRUE(_level.Inputs.empty()) << "the level must not end yet";
}

TEST_F(AllPopups, PicturesOfAll) {
  if (!std::getenv("PICTURES")) GTEST_SKIP();
  const char* only = std::getenv("ONLY");
  for (const Showing& showing : MakeList()) {
    if (only && showing.Name != only) continue;
    Open(showing);
    for (float time = 0; only && time < showing.Seconds; time += 0.1f) {
      Run(0.1f);
      TakePicture(fmt::format("{}-{:04.1f}", showing.Name, time));
    }
    if (only) continue;
    Run(showing.Seconds);
    TakePicture(showing.Name);
  }
}
