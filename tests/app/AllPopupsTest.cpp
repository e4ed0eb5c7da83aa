#include <regex>

#include "PopupStage.h"
#include "SilentSession.h"
#include "engine/graphics/Graphics.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/values/GlobalRandomManager.h"
#include "level/view/hud/ContinueGameInput.h"
#include "level/view/input/InputManager.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "liveops/store/StoreManager.h"
#include "meta/player/BoosterOptions.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/ShopProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/views/LocalizedRichUiText.h"
#include "ui/popups/general/ForceUpdatePopup.h"
#include "ui/popups/general/Static3PanelTutorialPopup.h"
#include "ui/popups/rating/SendToCSPopup.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/rewards/RewardIcon.h"

namespace {

using Popups = KQPopupAccessor;

/// A popup as a player meets it.
struct Showing {
  std::string Name;
  std::function<void()> Open;
  /// A button to tap before the interesting part; empty: none.
  std::string Tap = "";
  /// Until everything has come into sight.
  float Seconds = 1;
  /// Somebody waits for the answer: the player must be led on.
  bool IsAwaited = false;
};

/// Every popup of the game. With PICTURES set to a folder, `PicturesOfAll` leaves one of each there, in the
/// SIZE and LANGUAGE that are set; with ONLY set to the name of one, a film of that, ten pictures a second.
class AllPopups : public PopupStage {
 protected:
  // Frames that are enough to see everything end, and few enough for a test that opens hundreds.
  AllPopups() : PopupStage(Size(), std::getenv("PICTURES") ? 1 / 30.0f : 1 / 10.0f) {
    LoadWorld(2);
    if (const char* language = std::getenv("LANGUAGE")) {
      LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    }
    SendToCSPopup::OpenFeedbackConversation = Count("talk with customer support");
    _newSave = Player().PlayerData().Copy();
  }
  ~AllPopups() override { SendToCSPopup::OpenFeedbackConversation = nullptr; }
  static Vec2 Size() {
    Vec2 size{540, 960};
    if (const char* wanted = std::getenv("SIZE")) std::sscanf(wanted, "%fx%f", &size.X, &size.Y);
    return size;
  }

  /// What the callers of the popups hand in.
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
    Popups::Show(Popups::GetLevelEnterPopup(
        std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().at(index)), node,
        nullptr));
  }
  static void Win(const char* location, int stars, int score, int best) {
    Select(location);
    const auto node = Node(location);
    Progress()->RecordProgress(node.get(), node->GetUniqueIds().front(), stars,
                               static_cast<float>(std::max(score, best)));
    Popups::OpenWonPopup(best, score, stars);
  }
  static void Lose(const char* location, int lives, bool leftBeforePlaying) {
    Select(location);
    Player().PlayerData().Lives = lives;
    Popups::OpenLostPopup(leftBeforePlaying);
  }
  static std::shared_ptr<ShopNodeProfile> Shop() { return Node<ShopNodeProfile>("main_2_shop_1"); }
  static void EnterShop(int defeated) {
    ClientSessionData::CurrentShopDefeatedLevels = defeated;
    Popups::Show(Popups::GetEnterShopPopup(false, Shop(), nullptr));
  }
  static void WinShop(int defeated) {
    Select("main_2_shop_1", defeated - 1);
    ClientSessionData::CurrentShopDefeatedLevels = defeated;
    if (defeated == 2) Progress()->GetShopProgress(Shop().get(), true)->Completed = true;
    Popups::OpenWonShopLevelPopup(Shop(), 48250);
  }
  static void LoseShop(size_t level) {
    Select("main_2_shop_1", level);
    Player().PlayerData().Lives = 3;
    Popups::OpenLostShopPopup(Shop(), false, Shop()->GetUniqueIds().at(level));
  }
  void OfferMoves(int attempt, bool needsShopWarning) {
    ContinueGameInput input;
    for (const auto& [reward, amount] : {std::pair("booster_color-clear", 4), std::pair("coin", 12)}) {
      input.Leftover.emplace_back(GetRewardIcon(reward), amount);
    }
    input.NeedsShopWarning = needsShopWarning;
    input.NumberOfOutOfMovesAttempts = attempt;
    Popups::OpenOutOfMovesPopup(std::move(input));
  }
  void GiveBox(const char* type) {
    const auto boxes = ApplicationContext::Instance()->RewardablesManager->GetModule<MysteryBoxModule>();
    Popups::OpenMysteryBoxOpenPopup(boxes->Open(type, "test"), Count("box claimed"));
  }
  void GiveShard(int held, bool isFirst) {
    auto& fragments = Player().DiamondFragmentsModule;
    if (!isFirst) fragments.SetFragments(2), fragments.DeductDiamondBoxAmount();
    fragments.SetFragments(held);
    Popups::ShowGainDiamondFragmentPopup(isFirst, Count("diamond done"));
  }
  static void Explain() {
    auto* popup = Popups::Open<Static3PanelTutorialPopup>("Static3PanelTutorialPopup");
    // No tutorial uses it yet.
    LocalizedRichUiText::Show(popup->TitleLbl, "PLAY_BUTTON");
    LocalizedRichUiText::Show(popup->DescriptionLbl, "profile_level_gather");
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
        {"enter-hard", [] { Enter("main_1_8"); }},
        {"enter-boss", [] { Enter("main_1_11"); }},
        {"booster", [] { Popups::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", nullptr); }},
        {"booster-bought",
         [] { Popups::OpenBoosterPurchasePopup("booster_plus-moves", "pre_level", nullptr); }, "Window/Buy",
         0.5f},
        {"lives-some",
         [] {
           Player().PlayerData().Lives = 3;
           Popups::OpenBuyMoreLivesPopup("HUD");
         }},
        {"lives-none",
         [this] {
           Player().PlayerData().Lives = 0;
           Popups::OpenBuyMoreLivesPopup("in_level", Count("lives obtained"), Count("no lives"));
         },
         "", 1, true},
        {"lives-full", [] { Popups::OpenLivesAlreadyFullPopup(); }},
        {"lives-banner", [this] { Popups::ShowLivesFullBanner(Count("banner gone")); }, "", 0.5f},
        {"won", [] { Win("main_1_3", 3, 45670, 12300); }, "", 5, true},
        {"won-again", [] { Win("main_1_3", 1, 8120, 45670); }, "", 5, true},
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
        {"moves-shop", [this] { OfferMoves(1, true); }, "", 1, true},
        {"moves-missions",
         [] {
           ContinueGameInput input;
           input.Plus5MovesProduct = ApplicationContext::Instance()->StoreManager->GetExtraMoves(1, {});
           Popups::OpenWarnLoseMissionProgressPopup(std::move(input));
         },
         "", 1, true},
        {"pause", [] { Popups::OpenPausePopup(); }},
        {"gate",
         [] {
           Popups::Show(Popups::GetGateEnterPopup(Node<GateNodeProfile>("main_1_11"), nullptr, nullptr));
         }},
        {"gate-last",
         [] {
           Progress()
               ->GetGateProgress(Node<GateNodeProfile>("main_1_11").get(), true)
               ->NumberOfDefeatedLevels = 2;
           Popups::Show(Popups::GetGateEnterPopup(Node<GateNodeProfile>("main_1_11"), nullptr, nullptr));
         }},
        {"gate-skip",
         [] { Popups::OpenGateSkipPopup(Node<GateNodeProfile>("main_1_11"), Progress(), nullptr); }},
        {"shop-new", [this] { Popups::ShowShopIntroPopup(Count("to the shop")); }},
        {"shop-locked",
         [] {
           Player().TimedRewardInventoryModule.AddNewlyActiveTimeReward(
               "time-limited!booster_color-clear!30");
           Popups::Show(Popups::GetEnterShopPopup(true, Shop(), nullptr));
         }},
        {"shop-first", [] { EnterShop(0); }, "", 2},
        {"shop-second", [] { EnterShop(1); }, "", 2},
        {"shop-stop",
         [this] { Popups::OpenWarnLoseAllShopProgressPopup(Count("gave up"), Count("went on")); }},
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
        {"rating", [] { Popups::OpenRateThisAppPopup(); }},
        {"support", [] { Popups::OpenSendToCSPopup(); }},
        {"notifications", [] { Popups::OpenNotificationsPermissionPopup(); }},
        {"delivery",
         [this] {
           Popups::OpenDeliveryTaskRewardPopup(
               {{"coin", 500}, {"booster_tile-pop", 3}, {"time-limited!lives_unrestricted!30", 1}},
               Count("delivery claimed"));
         },
         "", 3},
        {"mission-skip", [this] { Popups::OpenMissionSkipPopup(1500, Count("mission skipped")); }},
        {"three-panels", [] { Explain(); }},
        {"no-internet", [] { Popups::ShowNoInternetPopup(); }},
        {"payment", [] { Popups::ShowPaymentProcessingPopup([] {}); }},
        {"payment-failed",
         [] { Popups::ShowPaymentFailedPopup("PAYMENT_FAILED_TITLE", "PAYMENT_FAILED_MESSAGE"); }},
        {"coins-missing", [] { ApplicationContext::Instance()->StoreManager->OpenCoinStore("test"); }},
        {"video", [] { Popups::Show(Popups::GetRewardedVideoProcessingPopup()); }},
        {"video-between", [] { Popups::Show(Popups::GetInterstitialVideoProcessingPopup()); }},
        {"video-done", [] { Popups::ShowVideoSuccessPopup(); }},
        {"video-failed", [] { Popups::ShowVideoFailedPopup(); }},
        {"log-out", [this] { Popups::ShowFacebookLogout(Count("logged out")); }},
        {"update", [] { Popups::OpenForcedUpdateAvailablePopup(); }},
        {"level-error", [] { Popups::ShowGeneralErrorPopup(); }},
        {"level-error-details",
         [] { Popups::OpenLevelErrorPopup("The board has no cells", "LevelSessionBuilder"); }},
    };
  }

  /// From a new save with some coins, and with nothing in sight.
  void Reset() {
    // Popups may lead to others.
    for (const auto& popup : Popups::Instance()->GetAllActiveAndBackloggedAndQueuedPopups()) {
      popup->Object().Destroy();
    }
    Game->GetScenes().Load("Popups");
    Game->RunFrame();
    Player().PlayerData() = *std::static_pointer_cast<PlayerData>(_newSave->Copy());
    GlobalRandomManager::GetRandom() = Random(7);
    ClientSessionData::CurrentShopDefeatedLevels = 0;
    ClientSessionData::NeedToAnimateGateTruckMovingToNextLevel = false;
    Run(0.1f);
    _level.Inputs.clear();
    _level.Active = {ContinueGameInputExtension::RequiredSequence};
    InputManager::GetInstance()->AddExtension<ContinueGameInputExtension>()->AttachCallbacks(&_level);
    InputManager::GetInstance()->AddExtension<QuitGameInputExtension>()->AttachCallbacks(&_level);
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
  /// What comes of so many taps on a button, or on the back key for -1, all within two frames.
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
    // As the real scene does.
    BaseSceneTransitionController::SceneHasLoaded(Game->GetScenes().Active().Name);
    Run(1);
    std::string outcome = fmt::format("shows {}\n", Shown() ? Shown()->Identifier : "nothing");
    for (const auto& [what, times] : _calls) outcome += fmt::format("{} {}\n", what, times);
    for (const std::string& input : _level.Inputs) outcome += "level " + input + "\n";
    const std::string player = ProfileParser::ExportProfile(Player().PlayerData(), false);
    return outcome + std::regex_replace(player, std::regex("[0-9]{12,}"), "some time");
  }
  void TakePicture(const std::string& name) {
    Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", std::getenv("PICTURES"), name));
  }

  SilentSession _level;
  std::map<std::string, int> _calls;
  std::shared_ptr<PlayerData> _newSave;
};

}  // namespace

TEST_F(AllPopups, TakeOneAnswerHoweverOftenTheyAreTapped) {
  for (const Showing& showing : MakeList()) {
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

TEST_F(AllPopups, TheWaitingAndTheForcedUpdateStayAndABannerGoes) {
  for (const bool isUpdate : {false, true}) {
    Popup* popup =
        isUpdate ? Popups::OpenForcedUpdateAvailablePopup() : Popups::ShowPaymentProcessingPopup([] {});
    Run(1);
    popup->GoBack();
    EXPECT_EQ(Shown(), popup);
    popup->Close();
    Run(1);
  }
  Popups::ShowLivesFullBanner(Count("gone"));
  // 0.3 s before it opens, 0.3 s to open, 1.2 s to read it.
  Run(1.5f);
  EXPECT_EQ(_calls["gone"], 0);
  Run(1);
  EXPECT_EQ(_calls["gone"], 1);
  EXPECT_FALSE(Shown());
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
