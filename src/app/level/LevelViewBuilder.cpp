/*
 * Assembles what the player sees of a level and then connects its input. BuildViews() puts up the
 * scenery, hands canvases and board factory to the controller, registers the views one after
 * another, and passes on the ready action last. BuildInput() pairs the session's input receivers
 * with extensions and gives each the callbacks through which it reaches the session. Missing
 * scenery, tutorials or stage are tolerated, whereas a missing board view or input manager throws.
 */
#include "app/level/LevelViewBuilder.h"

#include "engine/core/Engine.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/match3/boosters/ContinueGameMechanic.h"
#include "level/match3/boosters/MidGameBoosterInputMechanic.h"
#include "level/match3/lifecycle/LevelCheatInputMechanic.h"
#include "level/match3/lifecycle/QuitGameInputMechanic.h"
#include "level/rules/session/KQSessionProfile.h"
#include "level/view/board/BoardView.h"
#include "level/view/content/ContentAccessor.h"
#include "level/view/content/GenericImageContent.h"
#include "level/view/content/TutorialContentPack.h"
#include "level/view/input/CellTouchInputExtension.h"
#include "level/view/input/LevelCommandInputExtension.h"
#include "level/view/stage/KQStageView.h"
#include "level/view/tutorials/TutorialLevelHudView.h"
#include "ui/tutorials/UiTutorialExtensions.h"

namespace {
const Logger logger("LevelViewBuilder");
}

// BuildViews() dereferences the controller and the HUD without a test, so both are required. A
// missing background merely makes BuildScenery() return at once.
void LevelViewBuilder::Describe(Fields& fields) {
  fields("Controller", Controller, FieldRule::Required);
  fields("HudView", HudView, FieldRule::Required);
  fields("EnvironmentBackground", EnvironmentBackground);
  fields("UsualTheme", UsualTheme);
  fields("Canvas", Canvas);
  fields("Stage", Stage);
  fields("MoreViews", MoreViews);
}

void LevelViewBuilder::BuildScenery(const std::string& setup, const std::string& theme) {
  if (!EnvironmentBackground) return;
  const ContentAccessor* contents = ContentAccessor::Instance();
  const auto* backgrounds = contents ? contents->GetContent<LevelBackgroundContent>() : nullptr;
  // Art for the level's setup takes precedence: if there is some, the theme isn't looked at.
  if (auto picture = backgrounds ? backgrounds->GetArtForIdentifier(setup) : nullptr) {
    EnvironmentBackground->Sprite = std::move(picture);
    return;
  }
  if (UsualTheme.empty()) return;
  Resources& resources = EnvironmentBackground->GetEngine().GetResources();
  const auto find = [&](const std::string& of) {
    return resources.Find<ObjectTemplate>("level/scenery/" + of);
  };
  // With the theme "forest" and the usual theme "meadow", this looks for level/scenery/forest and,
  // failing that, level/scenery/meadow. An empty theme goes straight to the usual one. If neither
  // is found, the background stays as it is.
  auto scenery = find(theme.empty() ? UsualTheme : theme);
  if (!scenery) {
    logger.Warn("the theme \"{0}\" has no scenery: that of \"{1}\" is shown", theme, UsualTheme);
    scenery = find(UsualTheme);
  }
  if (scenery) HelperEngine::MakeFromPrefab(*scenery, &EnvironmentBackground->Object(), true);
}

void LevelViewBuilder::LoadTutorials(const KQSessionProfile& level) {
  const auto* tutorials = TutorialManagerService::Instance();
  const ContentAccessor* contents = ContentAccessor::Instance();
  if (!tutorials || !contents || !level.TutorialProfile) return;
  std::vector<std::string> ids;
  for (const auto& id :
       {level.TutorialProfile->AtLevelBeginTutorialID, level.TutorialProfile->AtLevelEndTutorialID}) {
    // Only tutorials with one of the two popup steps have panels to preload. An empty id or one
    // without a sequence is skipped.
    const auto sequence = id.empty() ? nullptr : tutorials->GetSelectedTutorialSequenceByConceptKey(id);
    if (sequence && (sequence->ContainsAStepWithExtension<Static3PanelPopupTutorialExtension>() ||
                     sequence->ContainsAStepWithExtension<AnimatedPopupTutorialExtension>())) {
      ids.push_back(id);
    }
  }
  if (ids.empty()) return;
  // Both contents get the full list, whichever kind of popup put an id on it.
  if (auto* images = contents->GetContent<TutorialImageContent>()) images->LoadTutorialContentForIds(ids);
  if (auto* moving = contents->GetContent<TutorialAnimatedContent>()) moving->LoadTutorialContentForIds(ids);
}

void LevelViewBuilder::BuildViews(bool isReplay, const KQSessionProfile& level, const std::string& theme,
                                  std::shared_ptr<const KQRequiredLevelDataProfile> global,
                                  std::shared_ptr<BoardFactory> factory, std::function<void()> onReady) {
  // A reference into the level's setup, which must therefore be set and stay alive during the
  // call.
  const std::string& setup = level.Setup->Id;
  BuildScenery(setup, theme);
  Canvas.LoadCanvasesForLevel(setup);
  Controller->SetCanvases(Canvas.GetExtensions());
  Controller->SetFactory(std::move(factory));
  BoardView* board = Controller->GenerateBoardView();
  if (!board) throw std::runtime_error("the level scene has no board view");
  Controller->AddView(*board);
  HudView->IsAnInstantReplay = isReplay;
  Controller->AddView(*HudView);
  if (auto* tutorials = HudView->GetComponent<TutorialLevelHudView>()) Controller->AddView(*tutorials);
  Stage.LoadStageForLevel(setup);
  // A level without a stage is accepted, but an existing stage has to be a KQStageView, because
  // the global profile is set on that type.
  if (StageView* built = Stage.GetStage()) {
    auto* stage = dynamic_cast<KQStageView*>(built);
    if (!stage) throw std::runtime_error("the stage of " + setup + " has a view that is no KQStageView");
    stage->GlobalProfile = std::move(global);
    Controller->AddView(*stage);
  }
  for (const auto& view : MoreViews) Controller->AddView(*view);
  LoadTutorials(level);
  // Comes last, so that the ready action waits for the views added above.
  Controller->DidCompleteModuleSetupWithReadyAction(std::move(onReady));
}

namespace {

std::shared_ptr<InputExtension> MakeExtension(LevelInputReceiver& receiver, LevelViewController& controller) {
  // The first matching type decides, so a receiver gets one extension at most. The quit and cheat
  // extensions take over the sequence id of their receiver. A type not listed here yields null,
  // which BuildInput() skips.
  if (As<CellPositionLevelInputReceiver>(&receiver))
    return std::make_shared<KQCellTouchInputExtension>(&controller);
  if (As<ContinueGameInputReceiver>(&receiver)) return std::make_shared<ContinueGameInputExtension>();
  if (As<MidGameBoosterSelectionInputReceiver>(&receiver)) {
    return std::make_shared<MidGameBoosterSelectionInputExtension>();
  }
  if (const auto* quit = As<QuitGameInputReceiver>(&receiver)) {
    auto extension = std::make_shared<QuitGameInputExtension>();
    extension->RequiredSequenceForPauseMenu = quit->RequiredSequenceId;
    return extension;
  }
  if (const auto* cheats = As<LevelCheatInputReceiver>(&receiver)) {
    auto extension = std::make_shared<LevelCheatInputExtension>();
    extension->RequiredSequence = cheats->RequiredSequenceId;
    return extension;
  }
  return nullptr;
}

}  // namespace

void LevelViewBuilder::BuildInput(ILevelSessionCallbacks& callbacks,
                                  const std::vector<std::shared_ptr<LevelInputReceiver>>& inputReceivers) {
  InputManager* inputs = InputManager::Instance();
  if (!inputs) throw std::runtime_error("the level scene has no input manager");
  for (const auto& receiver : inputReceivers) {
    const auto extension = receiver ? MakeExtension(*receiver, *Controller) : nullptr;
    if (!extension) continue;
    // The extension gets the bare address of the callbacks, so they have to outlive its use of
    // them. They are attached before the input manager knows the extension, so that no input
    // reaches it without them.
    extension->AttachCallbacks(&callbacks);
    inputs->AddExtension(extension);
  }
}
