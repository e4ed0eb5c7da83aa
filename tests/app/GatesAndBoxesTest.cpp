#include <gmock/gmock.h>

#include "GamePlayer.h"
#include "LogLines.h"
#include "context/ApplicationContext.h"
#include "engine/core/ComponentClasses.h"
#include "engine/graphics/Graphics.h"
#include "framework/localization/LocalizationManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/GateProgressProfile.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
#include "ui/popups/gates/EnterGatePopup.h"
#include "ui/popups/rewards/MysteryBoxOpenPopup.h"

namespace {

class PopupScene : public BaseSceneContentLoader {
 public:
  static constexpr const char* ClassName = "PopupScene";
  const char* GetClassName() const override { return ClassName; }
};

/// The whole game, with nothing but popups in sight.
class GatesAndBoxesTest : public testing::Test, protected GamePlayer {
 protected:
  explicit GatesAndBoxesTest(Vec2 size = {540, 960}) : GamePlayer(Options(size)) {
    ClientSessionData::NeedToAnimateGateTruckMovingToNextLevel = false;
    ClientSessionData::CurrentShopDefeatedLevels = 0;
    LogControl::AddTarget(Log);
    Game->GetClasses().Add<PopupScene>();
    Game->GetScenes().Load("Popups");
    EXPECT_TRUE(RunUntil([] { return ApplicationContext::IsGameReady(); }));
    Player().WalletModule.Gift(5000, "test");
    LoadWorld(1);
  }
  ~GatesAndBoxesTest() override {
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, testing::IsEmpty());
  }
  static EngineOptions Options(Vec2 size) {
    EngineOptions options = MakeOptions();
    options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data"};
    options.ScreenSize = size;
    return options;
  }
  void LoadWorld(int number) {
    KQUniverseManager& catalogue = UniverseAccessor::GetInstance()->GetManager();
    bool isLoaded = false;
    catalogue.LoadWorldAsync(
        catalogue.GetUniverse()->GetWorldByNumber(number), [&] { isLoaded = true; }, false);
    EXPECT_TRUE(RunUntil([&] { return isLoaded; }));
  }
  static PlayerManager& Player() { return *ApplicationContext::Instance()->PlayerManager; }
  static int Coins() { return Player().PlayerData().CoinBalance; }
  static Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  static std::shared_ptr<GateNodeProfile> Gate() {
    return std::dynamic_pointer_cast<GateNodeProfile>(
        UniverseAccessor::GetInstance()->GetManager().GetLoader().GetNodeByIndex(NodeLocation("main_1_11")));
  }
  static std::shared_ptr<GateProgressProfile> GateProgress() {
    return Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->GetGateProgress(Gate().get(),
                                                                                              true);
  }
  void Run(float seconds) { Game->Run(static_cast<int64_t>(seconds * 30)); }
  /// As a player does who doesn't trust the screen.
  static void TapOften(const char* path) {
    auto* button = Shown()->Object().Find(path)->GetComponent<Button>();
    for (int i = 0; i < 4; ++i) button->Invoke();
  }
  /// With PICTURES set to a folder, it leaves screenshots there.
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    const Vec2 size = Game->Options().ScreenSize;
    if (!folder) return;
    Game->GetService<Graphics>()->SaveScreenshot(fmt::format(
        "{}/{}-{}-{}.png", folder, name, LocalizationManager::Instance->GetCurrentLanguage(), size.X));
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(GatesAndBoxesTest, ABossIsSkippedForOnePriceAndTheTruckDrivesOn) {
  auto* gate = static_cast<EnterGatePopup*>(
      KQPopupAccessor::Show(KQPopupAccessor::GetGateEnterPopup(Gate(), nullptr, nullptr)));
  ASSERT_TRUE(gate);
  Run(1);
  TakePicture("gate");
  EXPECT_TRUE(gate->SkipButton->Object().IsActive());
  const float before = gate->Truck->Container->AnchoredPosition().X;
  const int coins = Coins();
  TapOften("Window/Buttons/Skip");
  Run(2);
  TakePicture("gate-skip");
  ASSERT_NE(Shown(), gate);
  TapOften("Window/Buttons/Coins");
  EXPECT_LT(Coins(), coins);
  const int paid = coins - Coins();
  for (int i = 0; i < 6; ++i) {
    Run(0.5f);
    TakePicture(fmt::format("gate-drive-{}", i));
  }
  EXPECT_EQ(coins - Coins(), paid);
  EXPECT_EQ(GateProgress()->NumberOfDefeatedLevels, 1);
  EXPECT_EQ(Shown(), gate);
  Run(1);
  EXPECT_GT(gate->Truck->Container->AnchoredPosition().X, before + 100);
  TakePicture("gate-second");

  TapOften("Window/Buttons/Play");
  Run(1);
  ASSERT_TRUE(Shown());
  EXPECT_EQ(Shown()->Identifier, "EnterLevelPopup");
  EXPECT_EQ(
      UniverseAccessor::GetInstance()->GetManager().GetSelector().GetActiveLevelSelection()->UniqueIdentifier,
      "boss-1-2");
}

TEST_F(GatesAndBoxesTest, ABoxGivesItsContentsOnceHoweverItEnds) {
  auto& rewards = *ApplicationContext::Instance()->RewardablesManager;
  for (const bool isDestroyed : {false, true}) {
    const int coins = Coins();
    int claimed = 0;
    rewards.RewardAll({{"mystery_gold", 1}}, "test", [&] { ++claimed; });
    ASSERT_TRUE(Shown());
    Run(1);
    TakePicture("box");
    Shown()->GoBack();
    EXPECT_EQ(Coins(), coins);
    if (isDestroyed) {
      Shown()->Object().Destroy();
    } else {
      TapOften("Screen/Stage/Box/Touch");
      for (int i = 0; i < 5; ++i) {
        Run(0.2f);
        TakePicture(fmt::format("box-open-{}", i));
      }
      Run(1);
      TakePicture("box-opened");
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
  auto& fragments = Player().DiamondFragmentsModule;
  int done = 0;
  for (const int held : {1, 2, 4, 6}) {
    const bool isFirst = !fragments.HasOpenedADiamondBox();
    const int coins = Coins();
    fragments.SetFragments(held);
    KQPopupAccessor::ShowGainDiamondFragmentPopup(isFirst, [&] { ++done; });
    Run(0.6f);
    TakePicture(fmt::format("diamond-{}-before", held));
    Run(2.6f);
    TakePicture(fmt::format("diamond-{}", held));
    if (held == 2 || held == 6) {
      EXPECT_EQ(fragments.GetFragments(), 0);
      Shown()->GoBack();
      TapOften("Window/Stage/Box/Touch");
      Run(2.5f);
      TakePicture(fmt::format("diamond-{}-opened", held));
    }
    TapOften("Window/Next");
    Run(1);
    EXPECT_FALSE(Shown());
    EXPECT_EQ(Coins() > coins, held == 2 || held == 6);
  }
  EXPECT_EQ(done, 4);
}

TEST_F(GatesAndBoxesTest, AShopIsLeftOnlyWithItsProgressLost) {
  const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(
      UniverseAccessor::GetInstance()->GetManager().GetLoader().GetNodeByIndex(
          NodeLocation("main_2_shop_1")));
  ASSERT_TRUE(shop);
  LoadWorld(2);
  const auto show = [&](const char* name, Popup* popup, float seconds = 1.5f) {
    ASSERT_TRUE(popup) << name;
    Run(seconds);
    TakePicture(name);
  };
  const auto leave = [&] {
    Shown()->Close();
    Run(0.6f);
  };
  Popup* entry = nullptr;
  for (const char* language : {"German", "English"}) {
    LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    show("shop-locked", KQPopupAccessor::Show(KQPopupAccessor::GetEnterShopPopup(true, shop, nullptr)));
    leave();
    show("shop-new", KQPopupAccessor::ShowShopIntroPopup(nullptr));
    leave();
    show("rating", KQPopupAccessor::OpenRateThisAppPopup());
    leave();
    show("notifications", KQPopupAccessor::OpenNotificationsPermissionPopup());
    leave();
    ClientSessionData::CurrentShopDefeatedLevels = 1;
    show("shop-second", KQPopupAccessor::Show(KQPopupAccessor::GetEnterShopPopup(false, shop, nullptr)));
    EXPECT_EQ(UniverseAccessor::GetInstance()
                  ->GetManager()
                  .GetSelector()
                  .GetActiveLevelSelection()
                  ->UniqueIdentifier,
              "shop-1-2");
    entry = Shown();
    entry->GoBack();
    show("shop-stop", Shown());
    TapOften("Window/Buttons/Stay");
    Run(0.6f);
    EXPECT_EQ(Shown(), entry);
    EXPECT_EQ(ClientSessionData::CurrentShopDefeatedLevels, 1);
  }
  Shown()->GoBack();
  Run(0.6f);
  TapOften("Window/Buttons/Leave");
  EXPECT_EQ(ClientSessionData::CurrentShopDefeatedLevels, 0);
  EXPECT_NE(Shown(), entry);
}
