/*
 * Plays one game from the consent question to the erasure of the player's data. The test first has
 * to unlock the question by reaching its end, then agrees and waits until the splash scene has led
 * to an online, logged-in game. From there it saves the account, asks for deletion and quits. The
 * order matters: the files must exist before the deletion, and the game must be gone before their
 * absence is checked.
 */
#include <gtest/gtest.h>

#include "GamePlayer.h"
#include "app/scenes/GDPRConsentSceneController.h"
#include "app/scenes/SplashSceneController.h"
#include "context/ApplicationContext.h"
#include "context/DeviceInfo.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Services.h"
#include "meta/account/AccountManager.h"
#include "meta/account/KQDataStore.h"
#include "presentation/audio/BaseAudioManager.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/popups/PrivacyPopups.h"
#include "services/consent/GDPRManager.h"
#include "services/online/GameSparksService.h"
#include "ui/popups/privacy/GDPRPopup.h"
#include "ui/popups/privacy/GDPRSoftSellConsentPopup.h"

namespace {

/// Runs the game in a region where the law requires consent.
class ConsentScene : public testing::Test, protected GamePlayer {
 protected:
  ConsentScene() { setenv("LC_ALL", "fr_FR.UTF-8", 1); }
  // The environment belongs to the whole process, so without this the French locale would reach
  // the tests that run afterwards.
  ~ConsentScene() override { unsetenv("LC_ALL"); }

  // Waits until the active popup is a T that has finished opening. Another popup on top, or none,
  // makes the cast null and the wait goes on; if it runs out, the result is null.
  template <class T>
  T* Open() {
    const auto shown = [] { return dynamic_cast<T*>(KQPopupAccessor::Instance()->GetActivePopup()); };
    return RunUntil([&] { return shown() && !shown()->IsOpening; }) ? shown() : nullptr;
  }
};

}  // namespace

TEST_F(ConsentScene, APlayerAgreesAndLaterHasEverythingErased) {
  Game->GetScenes().Load(GDPRConsentSceneController::SceneName);
  const auto question = [&] { return Game->FindComponent<GDPRSoftSellConsentPopup>(); };
  ASSERT_TRUE(RunUntil([&] { return question() && !question()->IsOpening; }));
  const auto hasMusic = [] {
    return BaseAudioManager::Instance()->GetPlayer(BaseAudioManager::MusicPlayerName).IsPlaying();
  };
  EXPECT_TRUE(RunUntil(hasMusic));
  // Runs a frame before it looks, so that the popup can react to the scrolling or tap just made.
  const auto isLocked = [&] {
    Game->RunFrame();
    return question()->DisabledButtonsCoverAndAutoScroll->Object().IsActive();
  };
  EXPECT_TRUE(isLocked());
  // A position of 0.06 must not count as the end yet, so the buttons stay covered.
  question()->Scroll->SetVerticalPosition(0.06f);
  EXPECT_TRUE(isLocked());
  Tap(*question()->MoreBelow->GetComponentInChildren<Button>());
  EXPECT_TRUE(RunUntil([&] { return !isLocked(); })) << "the arrow leads to the end";
  for (const Handle<Button>& link : {question()->PrivacyPolicy, question()->Website}) {
    const auto* words = link->Object().GetComponent<Label>();
    // A copy, because the tap changes the text of the label that is compared with it.
    const std::string own = words->Text;
    Tap(*link);
    EXPECT_NE(words->Text, own) << "it says that no browser opens here";
  }
  EXPECT_FALSE(GDPRManager::ConsentGranted());
  question()->ActionButtons[1]->Invoke();
  ASSERT_TRUE(RunUntil([&] { return Game->FindComponent<SplashSceneController>() != nullptr; }));
  EXPECT_TRUE(GDPRManager::ConsentGranted());

  ASSERT_TRUE(RunUntil([&] {
    return ApplicationContext::IsGameReady() && DeviceInfo::HasInternet() &&
           Services::Need<GameSparksService>().IsLoggedIn();
  }));
  // Writes the account now, since the checks at the end would prove nothing if the file had never
  // existed.
  Services::Need<AccountManager>().SaveNow();
  const std::string file = KQDataStore::GetFilePath(Folder), backup = KQDataStore::GetTempPath(Folder);
  EXPECT_TRUE(std::filesystem::exists(file));
  PrivacyPopups::OpenGDPRDeleteConfirmPopup();
  const Handle<GDPRDeleteDataSubmitPopup> confirm = Open<GDPRDeleteDataSubmitPopup>();
  ASSERT_TRUE(confirm);
  // Differs from the accepted words in case alone, which must be enough for a refusal.
  confirm->DeleteInput->SetText("delete my data");
  confirm->SubmitSelected();
  ASSERT_NE(KQPopupAccessor::Instance()->GetActivePopup(), confirm.Get()) << "it tells of the mistake";
  KQPopupAccessor::CloseActivePopup();
  ASSERT_TRUE(Open<GDPRDeleteDataSubmitPopup>());
  confirm->DeleteInput->SetText("DELETE MY DATA");
  confirm->SubmitSelected();
  auto* goodbye = Open<GDPRGoodbyePopup>();
  ASSERT_TRUE(goodbye);
  goodbye->QuitBtn->Invoke();
  EXPECT_TRUE(Game->IsQuitting());
  // Destroying the game before looking at the disk also reveals a file that is written again
  // during shutdown.
  Game.reset();
  EXPECT_FALSE(std::filesystem::exists(file));
  EXPECT_FALSE(std::filesystem::exists(backup));
}
