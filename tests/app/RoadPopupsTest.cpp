#include "GamePlayer.h"
#include "LogLines.h"
#include "context/ApplicationContext.h"
#include "engine/graphics/Graphics.h"
#include "framework/localization/LocalizationManager.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "ui/popups/road/BoosterWheelPopupComponentView.h"
#include "ui/popups/road/EnterLevelPopup.h"

namespace {

/// The map's popups, with all services.
class RoadPopupsTest : public testing::Test, protected GamePlayer {
 protected:
  static EngineOptions Options() {
    EngineOptions options = MakeOptions();
    float width = 540, height = 960;
    if (const char* size = std::getenv("SIZE")) std::sscanf(size, "%fx%f", &width, &height);
    options.ScreenSize = {width, height};
    return options;
  }
  RoadPopupsTest() : GamePlayer(Options()) {
    LogControl::AddTarget(Log);
    Game->GetScenes().Load(KQConstants::MapSceneName);
    EXPECT_TRUE(RunUntil([&] { return IsOnMap(); }));
    if (const char* language = std::getenv("LANGUAGE")) {
      LocalizationManager::Instance->SwitchToLanguageIfAvailable(language);
    }
  }
  ~RoadPopupsTest() override {
    LogControl::RemoveTarget(Log);
    EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
  }

  static PlayerManager& Player() { return *ApplicationContext::Instance()->PlayerManager; }
  static Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  /// The entry popup of a level that is already known.
  Popup* OpenEntry(int number) {
    KQUniverseManager& catalogue = UniverseAccessor::GetInstance()->GetManager();
    const auto world =
        std::dynamic_pointer_cast<KQWorldProfile>(catalogue.GetUniverse()->GetWorldByNumber(1));
    bool isLoaded = false;
    catalogue.LoadWorldAsync(
        world, [&] { isLoaded = true; }, false);
    EXPECT_TRUE(RunUntil([&] { return isLoaded; }));
    const auto node = world->GetMainPathNodeById(number);
    const auto level = std::dynamic_pointer_cast<KQMiniLevelProfile>(node->GetConnectedLevelIds().front());
    Popup* popup = KQPopupAccessor::Show(KQPopupAccessor::GetLevelEnterPopup(level, node, world));
    Run(1);
    return popup;
  }
  void Run(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 30); ++i) Game->RunFrame();
  }
  static void TapOften(Popup& popup, const char* button) {
    for (int i = 0; i < 4; ++i) popup.Object().Find(button)->GetComponent<Button>()->Invoke();
  }
  /// With PICTURES set to a folder, it leaves screenshots there, in the SIZE and LANGUAGE that are set.
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(RoadPopupsTest, BoostersAreSpentOnlyWhenTheyGoIntoTheLevel) {
  const char* id = "booster_plus-moves";
  Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->ForceUnlockToLevel(
      NodeLocation("main", 1, "", 8));
  Player().PlayerData().BoosterInventory.Set(id, 2);
  Popup* popup = OpenEntry(8);
  const auto choose = [&] {
    auto* row = dynamic_cast<EnterLevelPopup*>(popup)->BoosterWheel.Get();
    ASSERT_FALSE(row->GetBoosterButton(id)->IsLocked());
    row->GetBoosterButton(id)->Btn->Invoke();
    EXPECT_TRUE(row->GetBoosterButton(id)->IsSelected);
  };
  choose();
  Run(1);
  TakePicture("enter-chosen");
  popup->GoBack();
  Run(1);
  const auto taken = [] {
    const auto selection =
        UniverseAccessor::GetInstance()->GetManager().GetSelector().GetActiveLevelSelection();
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
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 1);
}

TEST_F(RoadPopupsTest, PicturesOfAll) {
  if (!std::getenv("PICTURES")) GTEST_SKIP();
  TakePicture("map");
  Popup* popup = OpenEntry(1);
  TakePicture("enter");
  dynamic_cast<EnterLevelPopup*>(popup)->BoosterWheel->GetBoosterButton("booster_plus-moves")->Btn->Invoke();
  Run(1);
  TakePicture("enter-locked");
  popup->GoBack();
  Run(1);
  Player().LivesModule.LoseLives(2, "");
  Player().WalletModule.SetCoins(500);
  KQPopupAccessor::OpenBuyMoreLivesPopup("HUD");
  Run(1);
  TakePicture("lives");
  Shown()->GoBack();
  Run(1);
  KQPopupAccessor::OpenBoosterPurchasePopup("booster_color-clear", "pre_level", nullptr);
  Run(1);
  TakePicture("booster");
  TapOften(*Shown(), "Window/Buy");
  Run(0.3f);
  TakePicture("booster-bought");
  Run(2);
  KQPopupAccessor::OpenWonPopup(12300, 45670, 3);
  for (int i = 1; i < 9; ++i) {
    Run(0.5f);
    TakePicture("won-" + std::to_string(i));
  }
  KQPopupAccessor::Instance()->ClosePopup();
  Run(1);
  KQPopupAccessor::OpenLostPopup(false);
  Run(1);
  TakePicture("lost-1");
  Run(0.8f);
  TakePicture("lost-2");
  Run(2);
  TakePicture("lost-3");
}
