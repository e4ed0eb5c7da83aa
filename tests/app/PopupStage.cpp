/*
 * Runs the whole game with only popups on the screen and gives tests short ways to drive it and
 * read its state. The constructor waits until the game is ready and then loads world 1. Game time
 * passes only in the frames that a test runs, whereas video callbacks come on another thread and
 * need WaitForVideoCallbacks. The destructor fails a test that left lines in the log.
 */
#include "PopupStage.h"

#include <future>

#include "WordsOnScreen.h"
#include "context/ApplicationContext.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "engine/widgets/Button.h"
#include "framework/core/Services.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
#include "services/online/OnlineOfflineManager.h"

namespace {

class PopupScene : public BaseSceneContentLoader {
 public:
  static constexpr const char* ClassName = "PopupScene";
  const char* GetClassName() const override { return ClassName; }
};

// Changes a copy of the options, because the base class needs them finished before the
// constructor's body runs.
EngineOptions WithPopupScene(EngineOptions options, float frameTime) {
  // The scenes that popups open are empty in these tests.
  options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data/popups", GAME_SOURCE_FOLDER "/tests/data"};
  options.FixedFrameTime = frameTime;
  return options;
}

}  // namespace

PopupStage::PopupStage(float frameTime) : GamePlayer(WithPopupScene(MakeOptions(), frameTime)) {
  LogControl::AddTarget(Log);
  Game->AddService<WordsOnScreen>(*Game);
  // Disables the periodic synchronisation, so that only the popups change the player's data.
  _syncFrequency = std::exchange(OnlineOfflineManager::SyncFrequencySeconds, 1e6f);
  Game->GetClasses().Add<PopupScene>();
  Game->GetScenes().Load("Popups");
  EXPECT_TRUE(RunUntil([] { return ApplicationContext::IsGameReady(); }));
  Player().WalletModule.Gift(5000, "test");
  LoadWorld(1);
}

PopupStage::~PopupStage() {
  // The frequency is static and outlives the stage, so the old value must be put back for later
  // tests.
  OnlineOfflineManager::SyncFrequencySeconds = _syncFrequency;
  LogControl::RemoveTarget(Log);
  EXPECT_THAT(Log->Lines, testing::IsEmpty());
}

void PopupStage::LoadWorld(int number) {
  KQUniverseManager& catalogue = Catalogue();
  bool isLoaded = false;
  catalogue.LoadWorldAsync(
      catalogue.GetUniverse()->GetWorldByNumber(number), [&] { isLoaded = true; }, false);
  EXPECT_TRUE(RunUntil([&] { return isLoaded; }));
}

KQUniverseManager& PopupStage::Catalogue() {
  return Services::Need<UniverseAccessor>().GetManager();
}

PlayerManager& PopupStage::Player() {
  return Services::Need<PlayerManager>();
}

std::shared_ptr<SagaMapProgressProfile> PopupStage::Progress() {
  return Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
}

int PopupStage::Coins() {
  return Player().PlayerData().CoinBalance;
}

Popup* PopupStage::Shown() {
  return KQPopupAccessor::Instance()->GetActivePopup();
}

std::shared_ptr<NodeProfile> PopupStage::FindNode(const char* location) {
  return Catalogue().GetLoader().GetNodeByIndex(NodeLocation(location));
}

void PopupStage::Run(float seconds) {
  // Adding 0.5 rounds to the nearest frame, as the quotient may fall just below a whole number.
  // With 30 frames a second, 0.3 seconds make 9 frames.
  const int frames = static_cast<int>(seconds / Game->Options().FixedFrameTime + 0.5f);
  for (int i = 0; i < frames; ++i) Game->RunFrame();
}

void PopupStage::WaitForVideoCallbacks() {
  std::promise<void> told;
  // This callback runs after those already due on the same thread, so when it has run, they have
  // too.
  ThreadUtil::OneShotTimer([&] { told.set_value(); }, 1);
  told.get_future().wait();
}

void PopupStage::TapOften(const char* path) {
  // A popup must be open and have a button at this path. No frame runs between the taps.
  auto* button = Shown()->Object().Find(path)->GetComponent<Button>();
  for (int i = 0; i < 4; ++i) button->Invoke();
}
