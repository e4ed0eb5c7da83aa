/*
 * Opens the game's popups in a headless engine with the real data folder and checks that each can
 * be left, and that its callback or payment happens once however often it is pressed. The fixture
 * loads a scene, and the tests open popups through KQPopupAccessor and let frames pass with
 * Game.Run, so that they can open and close. Anything the log target has collected by the end of a
 * test makes it fail.
 */
#include <gmock/gmock.h>

#include "LogLines.h"
#include "engine/StandardParts.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "framework/economy/RewardablesManager.h"
#include "framework/localization/ILanguageLoader.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/resources/TextResources.h"
#include "level/view/LevelViewComponents.h"
#include "presentation/PresentationComponents.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
#include "ui/UiComponents.h"
#include "ui/popups/general/BannerPopup.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/general/ForceUpdatePopup.h"
#include "ui/popups/general/MissionSkipPopup.h"
#include "ui/popups/general/SimpleActionPopup.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/popups/general/Static3PanelTutorialPopup.h"

namespace {

// Adds nothing but a class name to the base loader. The fixture registers it before it loads the
// scene "Pause".
class PopupScene : public BaseSceneContentLoader {
 public:
  static constexpr const char* ClassName = "PauseScene";
  const char* GetClassName() const override { return ClassName; }
};

/// The game's own popups in the game's own window.
class GeneralPopupsTest : public testing::Test {
 protected:
  static EngineOptions Options() {
    EngineOptions options;
    options.DataFolder = GAME_SOURCE_FOLDER "/data";
    options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data"};
    options.PersistentFolder = testing::TempDir();
    // With a fixed frame time, Run(60) is one second of game time, however fast the test itself
    // runs.
    options.FixedFrameTime = 1 / 60.0f;
    options.IsHeadless = true;
    // Done here because this function runs while Game is being constructed, and Texts, the next
    // member, needs the folder to load its language.
    TextResources::SetFolder(options.DataFolder);
    return options;
  }
  GeneralPopupsTest() {
    // Comes first, so that messages from the setup count as well.
    LogControl::AddTarget(Log);
    AddStandardParts(Game);
    AddPresentationComponents(Game.GetClasses());
    AddLevelViewComponents(Game.GetClasses());
    AddUiComponents(Game.GetClasses());
    Game.GetClasses().Add<PopupScene>();
    Texts.SetFallbackLanguageTo("English");
    Game.GetScenes().Load("Pause");
    Game.Run(10);
  }
  ~GeneralPopupsTest() override {
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, testing::IsEmpty());
  }
  Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  /// With PICTURES set to a folder, it leaves screenshots there.
  void TakePicture() {
    const char* folder = std::getenv("PICTURES");
    if (!folder || !Shown()) return;
    // The language is part of the name, so the pictures of one popup in two languages don't
    // overwrite each other.
    Game.GetService<Graphics>()->SaveScreenshot(
        fmt::format("{}/{}-{}.png", folder, Shown()->Identifier, Texts.GetCurrentLanguage()));
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
  Engine Game{Options()};
  LocalizationManager Texts{"English", std::make_shared<SingleFileJsonLanguageLoader>("Localizations")};
};

}  // namespace

TEST_F(GeneralPopupsTest, EachOpensAndLeavesAfterOneAnswer) {
  int answers = 0;
  const auto answer = [&] { ++answers; };
  using Open = std::function<Popup*()>;
  // The number is how often the callback must have run after the popup has closed: 0 for the
  // popups that were given none.
  const std::vector<std::pair<Open, int>> all = {
      {[&] { return KQPopupAccessor::ShowNoInternetPopup(); }, 0},
      {[&] { return KQPopupAccessor::OpenLivesAlreadyFullPopup(); }, 0},
      {[&] {
         return KQPopupAccessor::ShowPaymentFailedPopup("PAYMENT_FAILED_TITLE", "PAYMENT_FAILED_MESSAGE");
       },
       0},
      {[&] { return KQPopupAccessor::ShowVideoSuccessPopup(); }, 0},
      {[&] { return KQPopupAccessor::ShowVideoFailedPopup(); }, 0},
      {[&] { return KQPopupAccessor::ShowFacebookLogout(answer); }, 1},
      {[&] { return KQPopupAccessor::OpenMissionSkipPopup(1500, answer); }, 1},
  };
  for (const char* language : {"English", "German"}) {
    Texts.SwitchToLanguageIfAvailable(language);
    for (const auto& [open, expected] : all) {
      answers = 0;
      Popup* popup = open();
      ASSERT_TRUE(popup);
      // Copied now, because the popup may no longer exist when the messages below need its name.
      const std::string key = popup->Identifier;
      Game.Run(60);
      TakePicture();
      auto* button = popup->Object().Find("Window/Okay")->GetComponent<Button>();
      // Four presses and the back key arrive before another frame runs, while the popup is still
      // closing. One answer at most may come of them.
      for (int i = 0; i < 4; ++i) button->Invoke();
      popup->GoBack();
      Game.Run(60);
      EXPECT_FALSE(Shown()) << key;
      EXPECT_EQ(answers, expected) << key;
    }
  }
}

TEST_F(GeneralPopupsTest, ADeliveryIsPaidOnceHoweverItsPopupIsLeft) {
  struct Purse : RewardablesModule {
    int Coins = 0;
    std::vector<std::string> GetAllPossibleRewardables() const override { return {"coin"}; }
    // Only coins have a module here. The booster and the unrestricted lives are shown in the popup
    // but go to no purse.
    bool DoesSupportRewardable(const std::string& id) const override { return id == "coin"; }
    bool Reward(const RewardGrant& reward, const std::string& source, std::function<void()> onDone) override {
      EXPECT_EQ(source, "Delivery");
      Coins += reward.Amount;
      onDone();
      return true;
    }
  };
  const auto purse = std::make_shared<Purse>();
  // Nobody hands the manager to the popup, yet the coins must arrive in this purse, so it has to
  // live through both rounds.
  RewardablesManager manager;
  manager.AddModule(purse);
  // The first round presses the button before going back. The second goes back first and presses
  // afterwards, which must neither lose the 500 coins nor pay them again.
  for (const bool isBackKey : {false, true}) {
    purse->Coins = 0;
    int claimed = 0;
    auto* popup = KQPopupAccessor::OpenDeliveryTaskRewardPopup(
        {{"coin", 500}, {"booster_tile-pop", 3}, {"time-limited!lives_unrestricted!30", 1}},
        [&] { ++claimed; });
    Game.Run(120);
    TakePicture();
    EXPECT_EQ(popup->Rewards->ActiveContent.size(), 3u);
    // The label shows the time from the reward's id, 30 as 30:00, and not the amount of 1.
    EXPECT_EQ(popup->Rewards->GetRewardView("time-limited", true)->AmountLbl->Text, "30:00");
    if (isBackKey) popup->GoBack();
    for (int i = 0; i < 4; ++i) popup->ClaimButton->Invoke();
    popup->GoBack();
    Game.Run(60);
    EXPECT_EQ(purse->Coins, 500);
    EXPECT_EQ(claimed, 1);
  }
}

TEST_F(GeneralPopupsTest, TheWaitingAndTheForcedUpdateStayAndABannerGoes) {
  Popup* waiting = KQPopupAccessor::ShowPaymentProcessingPopup([] {});
  Game.Run(60);
  TakePicture();
  // The back key must not close this popup; the code that opened it does so with Close.
  waiting->GoBack();
  EXPECT_EQ(Shown(), waiting);
  waiting->Close();
  Game.Run(60);

  Popup* update = KQPopupAccessor::OpenForcedUpdateAvailablePopup();
  Game.Run(60);
  TakePicture();
  // A second request gives no popup while the first is still shown.
  EXPECT_FALSE(KQPopupAccessor::OpenForcedUpdateAvailablePopup());
  update->GoBack();
  EXPECT_EQ(Shown(), update);
  update->Close();
  Game.Run(60);

  int gone = 0;
  KQPopupAccessor::ShowLivesFullBanner([&] { ++gone; });
  // 0.3 s before it opens, 0.3 s to open, 1.2 s to read it.
  Game.Run(90);
  TakePicture();
  EXPECT_EQ(gone, 0);
  Game.Run(60);
  EXPECT_EQ(gone, 1);
  EXPECT_FALSE(Shown());
}
