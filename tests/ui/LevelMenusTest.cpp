#include <gmock/gmock.h>

#include "LogLines.h"
#include "ShippedData.h"
#include "SilentSession.h"
#include "engine/StandardParts.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/graphics/Graphics.h"
#include "engine/platform/Input.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/view/LevelViewComponents.h"
#include "level/view/hud/HudView.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "meta/PlayerWithMap.h"
#include "meta/account/DeviceGameSettings.h"
#include "meta/account/KQDataStore.h"
#include "presentation/PresentationComponents.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneContentLoader.h"
#include "ui/UiComponents.h"

namespace {

// Adds nothing to the base loader but a class name. It has to be registered before the scene
// "Pause" is loaded.
class PauseScene : public BaseSceneContentLoader {
 public:
  static constexpr const char* ClassName = "PauseScene";
  const char* GetClassName() const override { return ClassName; }
};

using LevelMenus = PlayerWithMap;

}  // namespace

/// With PICTURES set to a folder, saves screenshots there.
TEST_F(LevelMenus, ThePauseLeadsBackToTheLevelOrOutOfIt) {
  KQDataStore store;
  Provided<DeviceGameSettings> settings(store);
  const auto errors = std::make_shared<LogLines>();
  LogControl::AddTarget(errors);
  // The first two sizes have the same 9:16 shape at different scales, while the third is wider at
  // 3:4.
  for (const Vec2 size : {Vec2{540, 960}, Vec2{1080, 1920}, Vec2{768, 1024}}) {
    EngineOptions options = WithShippedData(1 / 60.0f);
    options.ExtraDataFolders = {GAME_SOURCE_FOLDER "/tests/data"};
    options.ScreenSize = size;
    // Declared before the engine and so destroyed after it, since the quit extension gets a
    // pointer to it.
    SilentSession session;
    Engine engine(options);
    AddStandardParts(engine);
    AddPresentationComponents(engine.GetClasses());
    AddLevelViewComponents(engine.GetClasses());
    AddUiComponents(engine.GetClasses());
    engine.GetClasses().Add<PauseScene>();
    ASSERT_TRUE(engine.GetScenes().Load("Pause"));

    const auto quit = InputManager::Instance()->AddExtension<QuitGameInputExtension>();
    quit->AttachCallbacks(&session);
    quit->RequiredSequenceForPauseMenu = "PLAYER_INPUT";
    auto* hud = engine.FindComponent<HudView>();
    auto* parts = engine.FindComponent<GeneralHudOverlayExtensionView>();
    hud->ApplyCanvasExtensions({parts->GetRect()});
    parts->RespondToMovesUpdate(24);
    parts->DisplayTotalScore(128450);
    parts->AnimateStars(2, 0.4f);

    const auto picture = [&](const char* name) {
      if (const char* folder = std::getenv("PICTURES")) {
        engine.GetService<Graphics>()->SaveScreenshot(fmt::format("{}/{}-{}.png", folder, name, size.X));
      }
    };
    // The input script counts y from the other edge than WorldToScreen does: at a height of 960, a
    // button at y 900 is touched at 60.
    const auto touch = [&](const Component& what) {
      const Vec3 at = Camera::Main()->WorldToScreen(what.GetTransform().Position());
      engine.GetInput().Play(fmt::format("1 began {0} {1}\n4 ended {0} {1}\n", at.X, size.Y - at.Y));
      engine.Run(60);
    };
    // Asks anew on each call, because popups come and go. `button` needs an open popup, so an
    // ASSERT_TRUE comes before each use.
    const auto shown = [] { return KQPopupAccessor::Instance()->GetActivePopup(); };
    const auto button = [&](const char* path) {
      return shown()->Object().Find(path)->GetComponent<Button>();
    };

    engine.Run(100);
    picture("hud");
    session.Active = {KQLevelSession::SequencePlayerTurn};
    engine.Run(1);
    touch(*parts->Pause);
    ASSERT_TRUE(shown()) << "while the level moves, too";
    touch(*button("Window/Close"));
    session.Active.push_back("PLAYER_INPUT");
    engine.Run(1);
    touch(*parts->Pause);
    ASSERT_TRUE(shown());
    picture("pause");
    touch(*button("Window/Close"));
    EXPECT_FALSE(shown());
    EXPECT_THAT(session.Inputs, testing::IsEmpty());
    touch(*parts->Pause);
    ASSERT_TRUE(shown());
    touch(*button("Window/Home"));
    EXPECT_FALSE(shown());
    EXPECT_THAT(session.Inputs, testing::ElementsAre("input_quit"));
  }
  LogControl::RemoveTarget(errors);
  // Checked after the loop, so it covers all three sizes.
  EXPECT_THAT(errors->Lines, testing::IsEmpty());
}
