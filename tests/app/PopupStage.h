#pragma once

#include <gmock/gmock.h>

#include <future>

#include "GamePlayer.h"
#include "LogLines.h"
#include "WordsOnScreen.h"
#include "context/ApplicationContext.h"
#include "engine/core/ComponentClasses.h"
#include "framework/core/Services.h"
#include "framework/threading/ThreadUtil.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
#include "services/online/OnlineOfflineManager.h"

/// The whole game in a scene that contains only popups.
class PopupStage : public testing::Test, protected GamePlayer {
 protected:
  explicit PopupStage(float frameTime = 1 / 30.0f) : GamePlayer(Options(frameTime)) {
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
  ~PopupStage() override {
    OnlineOfflineManager::SyncFrequencySeconds = _syncFrequency;
    LogControl::RemoveTarget(Log);
    EXPECT_THAT(Log->Lines, testing::IsEmpty());
  }
  static EngineOptions Options(float frameTime) {
    EngineOptions options = MakeOptions();
    // The scenes that popups open are empty in these tests.
    options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data/popups", GAME_SOURCE_FOLDER "/tests/data"};
    options.FixedFrameTime = frameTime;
    return options;
  }
  void LoadWorld(int number) {
    KQUniverseManager& catalogue = Catalogue();
    bool isLoaded = false;
    catalogue.LoadWorldAsync(
        catalogue.GetUniverse()->GetWorldByNumber(number), [&] { isLoaded = true; }, false);
    EXPECT_TRUE(RunUntil([&] { return isLoaded; }));
  }
  static KQUniverseManager& Catalogue() { return Services::Need<UniverseAccessor>().GetManager(); }
  static PlayerManager& Player() { return Services::Need<PlayerManager>(); }
  static std::shared_ptr<SagaMapProgressProfile> Progress() {
    return Player().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  }
  static int Coins() { return Player().PlayerData().CoinBalance; }
  static Popup* Shown() { return KQPopupAccessor::Instance()->GetActivePopup(); }
  template <class T = NodeProfile>
  static std::shared_ptr<T> Node(const char* location) {
    return std::dynamic_pointer_cast<T>(Catalogue().GetLoader().GetNodeByIndex(NodeLocation(location)));
  }
  void Run(float seconds) {
    const int frames = static_cast<int>(seconds / Game->Options().FixedFrameTime + 0.5f);
    for (int i = 0; i < frames; ++i) Game->RunFrame();
  }
  /// Waits for the callbacks of the video library that are due. They run one after another on the timers'
  /// thread.
  static void WaitForVideoCallbacks() {
    std::promise<void> told;
    ThreadUtil::OneShotTimer([&] { told.set_value(); }, 1);
    told.get_future().wait();
  }
  /// Taps repeatedly, as an impatient player does.
  static void TapOften(const char* path) {
    auto* button = Shown()->Object().Find(path)->GetComponent<Button>();
    for (int i = 0; i < 4; ++i) button->Invoke();
  }

  std::shared_ptr<LogLines> Log = std::make_shared<LogLines>();

 private:
  float _syncFrequency = 0;
  class PopupScene : public BaseSceneContentLoader {
   public:
    static constexpr const char* ClassName = "PopupScene";
    const char* GetClassName() const override { return ClassName; }
  };
};
