/*
 * Gives tests a board view that is fed with packages by hand instead of by a session. The
 * constructor builds the engine, the content, the controller and the board in that order, as later
 * steps look up or receive what earlier ones made. A test then appends packages to the updater
 * that the controller was given and lets time pass in whole frames. What the board shows is read
 * back by cell position.
 */
#pragma once

#include <gmock/gmock.h>

#include "ShippedData.h"
#include "engine/StandardParts.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/EngineObject.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/resources/TextResources.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/rules/board/KQBoardFactory.h"
#include "level/rules/files/KQLevelProfileParser.h"
#include "level/view/LevelViewComponents.h"
#include "level/view/board/KQBoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/playback/LevelViewController.h"

/// Shows packages without a session.
class SilentController : public LevelViewController {
 public:
  // There is no session to unblock or to close, so these overrides do nothing or report false.
  void AttemptToEndInputBlocking(ILevelSessionAccessor&) override {}
  bool AttemptToCloseSession(ILevelSessionAccessor&) override { return false; }
  bool CloseDisplay(ILevelSessionAccessor&) override { return false; }
};

/// The game's board in an engine without a display, with the shipped rigs and templates, at 50 frames a
/// second.
class BoardScreen : public testing::Test {
 protected:
  BoardScreen() {
    Game = std::make_unique<Engine>(WithShippedData(0.02f));
    AddStandardParts(*Game);
    AddLevelViewComponents(Game->GetClasses());
    Game->Create("Camera").AddComponent<Camera>();

    // The pack is put together around a ready instance of the template, so the accessor has its
    // content at once and no frames have to pass for loading.
    auto content = std::make_shared<DynamicPrefabLoader::Content>();
    content->Asset = &Game->GetResources().Load<ObjectTemplate>("level/element-animations")->Instantiate();
    auto pack = std::make_shared<DynamicPrefabLoader::Pack>();
    pack->Contents.push_back(std::move(content));
    auto& accessor = Game->Create("Content").AddComponent<ContentAccessor>();
    accessor.AvailableContent.push_back(std::move(pack));
    accessor.Data =
        KQGlobalProfileParser().Import(TextResources::Load("Data/Presets/RequiredGlobalPresets").value());

    Controller = &Game->Create("Views").AddComponent<SilentController>();
    Controller->SetUpdater(Updater);
    Board = Game->GetResources()
                .Load<ObjectTemplate>("level/board")
                ->Instantiate(&Controller->Object())
                .GetComponent<KQBoardView>();
    Board->Initialize(std::make_shared<KQBoardFactory>(), KQBoardFactory::GetDefaultSize());
    Controller->AddView(*Board);
    // No session reports the end of the setup, so the fixture does it, after the board has been
    // added as a view.
    Controller->DidCompleteModuleSetupWithReadyAction({});
    Controller->SetIsWaitingForOfficialStart(false);
  }

  void Send(std::shared_ptr<BaseUpdatePackage> package) { Updater->Append(std::move(package)); }
  // Rounds to whole frames of 0.02 seconds, the step given to the engine above: 0.1 gives 5
  // frames, and less than half a frame gives none.
  void Run(float seconds) {
    // Unlike `Engine::Run`, doesn't stop early if the system has asked the process to end.
    for (int64_t frames = std::lround(seconds / 0.02f); frames > 0; --frames) Game->RunFrame();
  }
  /// Runs until all animations have ended.
  void Settle() {
    int frames = 0;
    // One frame runs before the first check, so a package that was just appended isn't missed.
    do {
      Game->RunFrame();
      // Gives up at frame 5000, after 100 seconds of game time, instead of hanging. The assertion
      // only leaves this method; the calling test goes on.
      ASSERT_LT(++frames, 5000);
    } while (Controller->IsPackagePresentationRunning());
  }
  KQCellElementView* ViewAt(CellPosition position) {
    // The result is null for a cell without an element on the main layer and for a view of another
    // class.
    const auto element = Board->GetElementOnCellOnLayer<MainLayer>(Board->GetCellView(position));
    return element ? dynamic_cast<KQCellElementView*>(element->GetView()) : nullptr;
  }

  std::unique_ptr<Engine> Game;
  std::shared_ptr<LevelViewUpdateResponder> Updater = std::make_shared<LevelViewUpdateResponder>();
  // Both pointers are non-owning and usable only while Game exists.
  SilentController* Controller = nullptr;
  KQBoardView* Board = nullptr;
};
