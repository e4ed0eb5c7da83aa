/*
 * Drives a running level through its offers, its pause and its boosters, and checks what the
 * player pays, loses or keeps. The fixture starts the first level in its constructor, so each test
 * body begins inside a level; a test that needs other conditions changes the session profile or
 * the selection and starts over with PlayAgain. Waiting is done with Frames and RunUntil, and
 * WaitFor builds on both to hand over a popup that has finished opening. One log target collects
 * lines for the whole test, and a single collected line fails it at the end.
 */
#include <gtest/gtest.h>

#include "GamePlayer.h"
#include "LogLines.h"
#include "app/level/LevelSceneController.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/engine/session/LevelLimitModule.h"
#include "level/engine/session/LevelSession.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/match3/lifecycle/GameOverSummaryMechanic.h"
#include "level/view/board/BoardView.h"
#include "level/view/hud/MidGameBoostersHudView.h"
#include "meta/catalogue/KQMiniLevelProfile.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterInventoryModule.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "ui/popups/gates/LostALifeInAShopPopup.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/popups/level/PauseGamePopup.h"
#include "ui/popups/level/WarnLoseAllProgressPopup.h"

namespace {

/// Hints, boosters and other help in a running level. With PICTURES set to a folder, saves screenshots there,
/// in the SIZE and LANGUAGE that are set.
class LevelAids : public testing::Test, protected GamePlayer {
 protected:
  // The log target comes first, so that lines logged while the level starts count too. The start
  // is checked with EXPECT because ASSERT returns from its function, which gtest doesn't support
  // in a constructor.
  LevelAids() {
    LogControl::AddTarget(Log);
    DeclinesMoreMoves = false;
    EXPECT_TRUE(StartFirstLevel());
    ChooseLanguage();
  }
  ~LevelAids() override {
    LogControl::RemoveTarget(Log);
    // The streamed message is evaluated only when the expectation fails, so front() isn't called
    // on an empty list.
    EXPECT_TRUE(Log->Lines.empty()) << Log->Lines.front();
  }
  void Frames(int count) {
    while (count-- > 0) Game->RunFrame();
  }
  static PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  // Runs frames until the active popup is a T that has finished opening, then ten more. A failed
  // wait marks the test as failed but doesn't stop it, so callers assert the pointer before they
  // use it.
  template <class T>
  T* WaitFor() {
    T* popup = nullptr;
    EXPECT_TRUE(RunUntil([&] {
      // The cast gives null both for no popup and for a popup of another type, so either keeps the
      // wait going. The pointer is set anew on each check, so a popup that has closed meanwhile
      // isn't returned.
      popup = dynamic_cast<T*>(KQPopupAccessor::Instance()->GetActivePopup());
      return popup && !popup->IsOpening;
    }));
    Frames(10);
    return popup;
  }
  void TakePicture(const std::string& name) {
    const char* folder = std::getenv("PICTURES");
    if (folder) Game->GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}.png", folder, name));
  }
  // Null until the level has ended, so tests poll it. It asks the current scene each time and
  // therefore follows a restart of the level.
  std::shared_ptr<const GameSummaryUpdate> Summary() const {
    return Scene()
        ->SessionBuilder.GetSession()
        ->GetUpdateResponder<GameResultsResponder>()
        ->GetResults()
        ->Summary;
  }

  // Initialized before the constructor's body runs, so the target that is added there exists.
  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();
};

}  // namespace

TEST_F(LevelAids, MoreMovesArePaidForOnceAndTheirPriceRises) {
  // The level's thread is waiting for a move, so it doesn't read the profile now.
  const_cast<KQSessionProfile&>(*Services::Need<ClientSessionData>().CurrentReplayLevelSessionProfile).Moves =
      1;
  ASSERT_TRUE(PlayAgain());
  // The updater must be the last responder in the list; one that is added behind it fails this
  // check.
  EXPECT_EQ(Scene()->SessionBuilder.GetSession()->GetExporter().GetAllResponders().back().get(),
            Scene()->SessionBuilder.GetUpdater().get())
      << "the offer may open before its attempt is counted";
  // The coins must pay for the moves. The single booster is there to show that the purchase
  // doesn't use it up: its amount must still be 1 afterwards.
  Player().WalletModule.SetCoins(1000);
  Player().PlayerData().BoosterInventory.Set(BoosterOptions::Moves, 1);
  auto* offer = WaitFor<OutOfMovesPopup>();
  ASSERT_TRUE(offer);
  TakePicture("out-of-moves");
  // The spotlight on the stage includes the lower edge of the pause button.
  Tap(*Game->FindComponent<GeneralHudOverlayExtensionView>()->Pause, {0.5f, 0.05f});
  Frames(10);
  EXPECT_EQ(KQPopupAccessor::Instance()->GetActivePopup(), offer);
  const std::string firstPrice = offer->CostLabel->Text;
  // Four presses in a row may lead to only one payment. If the label says x90, one payment leaves
  // 910 coins and 1000 - 910 gives x90 again, while two payments would give x180.
  for (int i = 0; i < 4; ++i) offer->PlayOnBtn->Invoke();
  const int left = Player().WalletModule.GetCoins();
  EXPECT_EQ("x" + std::to_string(1000 - left), firstPrice);
  // Counts moves instead of swipes, because some swipes are rejected.
  const auto moves = [&] {
    return Scene()->SessionBuilder.GetSession()->GetCommunicator<MoveLimitCommunicator>()->GetMoves();
  };
  // The purchase reaches the level with some delay, so the test waits until exactly five moves are
  // there.
  ASSERT_TRUE(RunUntil([&] { return moves() == 5; }));
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(BoosterOptions::Moves), 1);
  // Each round runs 15 frames and swipes only if the level is ready and no popup is open. A
  // rejected swipe leaves the count as it was, and a later round tries again; 600 rounds keep the
  // loop from running forever.
  for (int i = 0; i < 600 && moves() > 0; ++i) {
    Frames(15);
    if (moves() > 0 && MayPlayerMove() && !KQPopupAccessor::Instance()->IsActive()) MakeMove();
  }
  // All customers may have been served by chance; then nothing is offered.
  ASSERT_TRUE(RunUntil([&] { return Summary() || KQPopupAccessor::Instance()->IsActive(); }));
  if (Summary() && Summary()->HasWon) return;
  offer = WaitFor<OutOfMovesPopup>();
  ASSERT_TRUE(offer);
  TakePicture("out-of-moves-again");
  EXPECT_NE(offer->CostLabel->Text, firstPrice);
  // Opening the second offer must not take coins, so the balance is still what the first purchase
  // left.
  EXPECT_EQ(Player().WalletModule.GetCoins(), left);
  offer->GoBack();
  ASSERT_TRUE(RunUntil([&] { return Summary() != nullptr; }));
  EXPECT_FALSE(Summary()->HasWon);
}

TEST_F(LevelAids, TheBackKeyPausesTheLevelAndGoesOnWithIt) {
  // Waits for the end of the level's entry animation.
  Frames(60);
  Game->GetInput().PushBack();
  auto* pause = WaitFor<PauseGamePopup>();
  ASSERT_TRUE(pause);
  // The same key closes the pause now that it is open, and the level must accept moves again.
  Game->GetInput().PushBack();
  EXPECT_TRUE(RunUntil([&] { return !KQPopupAccessor::Instance()->IsActive(); }));
  EXPECT_TRUE(MayPlayerMove());
}

TEST_F(LevelAids, ThePauseAnswersInACascadeWhichThenWaits) {
  // Leaving the level opens a warning.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 1;
  ASSERT_TRUE(MakeMove());
  const PackageController& playback = *Scene()->ViewBuilder.Controller->Controller;
  // The pause has to be tapped while a package is being presented, or the test would not reach the
  // middle of a cascade.
  ASSERT_TRUE(RunUntil([&] { return playback.IsPackagePresentationRunning(); }));
  Tap(*Game->FindComponent<GeneralHudOverlayExtensionView>()->Pause);
  auto* pause = WaitFor<PauseGamePopup>();
  ASSERT_TRUE(pause);
  ASSERT_TRUE(RunUntil([&] { return !playback.IsPackagePresentationRunning(); }));
  // Read only after the running package has ended, since that one may still finish under the
  // pause. From here on, 60 frames without a new package show that the rest of the cascade waits.
  const auto last = playback.LastPackage;
  Frames(60);
  EXPECT_EQ(playback.LastPackage, last);
  EXPECT_FALSE(MayPlayerMove());

  pause->HomeButton->Invoke();
  auto* warning = WaitFor<WarnLoseAllProgressPopup>();
  ASSERT_TRUE(warning);
  Frames(60);
  // Going from the pause to the warning must not let the cascade continue in between.
  EXPECT_EQ(playback.LastPackage, last);
  warning->GiveUpButton->Invoke();
  ASSERT_TRUE(RunUntil([&] { return Summary() != nullptr; }));
  EXPECT_TRUE(Summary()->DidQuit);
}

TEST_F(LevelAids, TheSecondLevelOfAShopIsGivenUpOnlyAfterAWarning) {
  KQUniverseManager& catalogue = Services::Need<UniverseAccessor>().GetManager();
  bool isLoaded = false;
  // The callback writes to a local variable, and the shop is looked up in the loaded world, so the
  // test has to wait for the flag before it goes on.
  catalogue.LoadWorldAsync(
      catalogue.GetUniverse()->GetWorldByNumber(2), [&] { isLoaded = true; }, false);
  ASSERT_TRUE(RunUntil([&] { return isLoaded; }));
  const auto shop = catalogue.GetLoader().GetNodeByIndex(NodeLocation("main_2_shop_1"));
  // The index 1 is the second level; at() throws if the shop has fewer than two.
  const MiniLevelPtr second = shop->GetConnectedLevelIds().at(1);
  catalogue.SelectLevel(shop, second->UniqueIdentifier, second->Setup);
  // Puts the player into the state after one defeated level of the shop, so that there is progress
  // to lose.
  Services::Need<ClientSessionData>().CurrentShopDefeatedLevels = 1;
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
  // This start fills the profile that was cleared above. Only then can its moves be set to 1, and
  // the next start uses that limit.
  ASSERT_TRUE(PlayAgain());
  const_cast<KQSessionProfile&>(*Services::Need<ClientSessionData>().CurrentReplayLevelSessionProfile).Moves =
      1;
  ASSERT_TRUE(PlayAgain());
  // Read after both starts, so that the comparison at the end covers only the loss from giving up.
  const int lives = Player().LivesModule.GetLives();

  auto* offer = WaitFor<OutOfMovesPopup>();
  ASSERT_TRUE(offer);
  const std::string price = offer->CostLabel->Text;
  offer->GoBack();
  auto* warning = WaitFor<WarnLoseAllProgressPopup>();
  ASSERT_TRUE(warning);
  // Keeping going must lead back to the offer at an unchanged price, and the progress in the shop
  // must last until the player really gives up.
  warning->KeepGoingButton->Invoke();
  offer = WaitFor<OutOfMovesPopup>();
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->CostLabel->Text, price);
  offer->GoBack();
  warning = WaitFor<WarnLoseAllProgressPopup>();
  ASSERT_TRUE(warning);
  EXPECT_EQ(Services::Need<ClientSessionData>().CurrentShopDefeatedLevels, 1);
  // Repeated presses may cost only one life, which the last check compares with the number before.
  for (int i = 0; i < 4; ++i) warning->GiveUpButton->Invoke();
  const auto* lost = WaitFor<LostALifeInAShopPopup>();
  ASSERT_TRUE(lost);
  EXPECT_EQ(lost->LevelNumberLbl->Text, LocalizationManager::Instance->Localize("SHOP_LEVEL_TITLE_2"));
  EXPECT_FALSE(Summary()->HasWon);
  EXPECT_EQ(Services::Need<ClientSessionData>().CurrentShopDefeatedLevels, 0);
  EXPECT_EQ(Player().LivesModule.GetLives(), lives - 1);
}

TEST_F(LevelAids, ABoosterIsUsedOnTheBoardAndTakenFromTheStockOnce) {
  const char* id = BoosterOptions::TilePop;
  Player().UniverseProgressModule.GetActiveSagaMapProgressProfile()->ForceUnlockToLevel(
      NodeLocation("main", 2, "", 5));
  // Two of the tested booster, so that one use must leave 1, and none of the row booster, so that
  // a tap on it must open an offer.
  Player().PlayerData().BoosterInventory.Set(id, 2);
  Player().PlayerData().BoosterInventory.Set(BoosterOptions::Row, 0);
  // The first levels have no boosters.
  SelectNextLevel();
  Services::Need<ClientSessionData>().ClearReplayLevelSessionProfile();
  ASSERT_TRUE(PlayAgain());
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  const auto& views = Game->FindComponent<MidGameBoostersHudView>()->GetBoosterViewsByID();
  MidGameBoosterView& booster = *views.Get(id);
  const auto tap = [&](MidGameBoosterView& what) {
    Frames(10);
    what.Btn->HandleClick();
  };
  tap(*views.Get(BoosterOptions::Row));
  ASSERT_TRUE(WaitFor<Popup>()) << "there is none, so it is offered";
  TakePicture("booster-offer");
  KQPopupAccessor::Instance()->GetActivePopup()->GoBack();
  ASSERT_TRUE(RunUntil([] { return !KQPopupAccessor::Instance()->IsActive(); }));

  // Selecting, deselecting and selecting again must cost nothing: the stock goes from 2 to 1 only
  // through the touch on the board.
  tap(booster);
  ASSERT_TRUE(RunUntil([&] { return booster.Selected; }));
  Frames(20);
  TakePicture("booster-selected");
  tap(booster);
  ASSERT_TRUE(RunUntil([&] { return !booster.Selected; }));
  tap(booster);
  ASSERT_TRUE(RunUntil([&] { return booster.Selected && MayPlayerMove(); }));
  const CellContainerPtr cell = Game->FindComponent<BoardView>()->GetCellView(CellPosition{4, 4});
  // After a tap on a booster, the game ignores touches for a quarter of a second.
  Frames(10);
  Touch(TouchPhase::Began, *cell);
  Touch(TouchPhase::Ended, *cell);
  ASSERT_TRUE(RunUntil([&] { return !booster.Selected; }));
  ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
  EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 1);
  EXPECT_EQ(booster.AmountLbl->Text, "1");

  // Both rounds select the booster while it is unlimited, so the stock must stay at 1. In the
  // second round the unlimited time is removed between the selection and the touch, which shows
  // that the moment of selection counts.
  for (const bool endsBeforeUse : {false, true}) {
    Player().TimedRewardInventoryModule.AddNewlyActiveTimeReward("time-limited!booster_tile-pop!60");
    tap(booster);
    ASSERT_TRUE(RunUntil([&] { return booster.Selected && MayPlayerMove(); }));
    if (endsBeforeUse) Player().TimedRewardInventoryModule.Debug_ClearUnlimitedBoostersRewards();
    Frames(10);
    Touch(TouchPhase::Began, *cell);
    Touch(TouchPhase::Ended, *cell);
    ASSERT_TRUE(RunUntil([&] { return !booster.Selected; }));
    ASSERT_TRUE(RunUntil([&] { return MayPlayerMove(); }));
    EXPECT_EQ(Player().BoosterInventoryModule.GetBoosterInventoryAmount(id), 1)
        << "selected while it was unlimited; " << (endsBeforeUse ? "the time ended before its use" : "");
  }
}
