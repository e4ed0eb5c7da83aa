#include "ui/popups/road/EnterLevelPopup.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "framework/localization/LocalizationManager.h"
#include "level/engine/profiles/SessionSetup.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"

void EnterLevelPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("ModeText", ModeText);
  fields("LevelNumberText", LevelNumberText, FieldRule::Required);
  fields("EnterLevelButton", EnterLevelButton, FieldRule::Required);
  fields("HardModeViewSwitcher", HardModeViewSwitcher);
}

void EnterLevelPopup::OnStart() {
  OnAnswer(EnterLevelButton, [this] {
    _shouldGoToLevel = true;
    Close();
  });
}

void EnterLevelPopup::Initialize(std::shared_ptr<KQMiniLevelProfile> level, std::shared_ptr<NodeProfile> node,
                                 std::shared_ptr<KQWorldProfile>) {
  _level = std::move(level);
  _node = std::move(node);
  _shouldGoToLevel = false;
  KQUniverseManager& catalogue = UniverseAccessor::GetInstance()->GetManager();
  const auto selection = catalogue.SelectLevel(_node, _level->UniqueIdentifier, _level->Setup);
  catalogue.GetSelector().ClearOverrideInGameSelection();
  LevelNumberText->Text = KQUniverseManager::GetLevelDescriptionForSelection(selection.get());
  if (ModeText) ModeText->Text = LocalizationManager::Instance->Localize(_level->Setup->Id);
  if (HardModeViewSwitcher) {
    const bool isHard = UniverseAccessor::GetInstance()->ShouldShowHardLevelIndicator(_level.get(), false);
    HardModeViewSwitcher->SetStateActive(isHard ? "Hard" : "Normal");
  }
}

void EnterLevelPopup::DidClose() {
  Popup::DidClose();
  const bool isOnMap = GetEngine().GetScenes().Active().Name == KQConstants::MapSceneName;
  if (std::exchange(_shouldGoToLevel, false)) {
    BaseSceneTransitionController::TransitionToScene(KQConstants::LevelSceneName, false);
  } else if (!isOnMap) {
    BaseSceneTransitionController::TransitionToScene(KQConstants::MapSceneName, false);
  }
}

Popup* KQPopupAccessor::GetLevelEnterPopup(std::shared_ptr<KQMiniLevelProfile> level,
                                           std::shared_ptr<NodeProfile> node,
                                           std::shared_ptr<KQWorldProfile> world) {
  return Make<EnterLevelPopup>("EnterLevelPopup", &EnterLevelPopup::Initialize, level, node, world);
}
