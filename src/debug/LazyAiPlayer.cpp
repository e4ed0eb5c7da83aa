/*
 * Plays the game by looking at the screen once per frame and pressing what a player would press.
 * `OnFrame` handles the topmost layer first: tutorial, story, popup, then the scene itself. The
 * reactions don't wait; if a button can't be pressed yet, a later frame tries again. Moves inside
 * a level are left to the level's computer player, which is switched on in the level additions
 * before a level is entered and steered through `AiAutomation` during tutorials. A single instance
 * owns the global switches, sets them on creation and resets them on destruction.
 */
#include "debug/LazyAiPlayer.h"

#include "app/scenes/SplashSceneController.h"
#include "context/ApplicationContext.h"
#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/analytics/AttributesService.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "framework/values/GlobalRandomManager.h"
#include "guidance/story/DeliveryNarrativeViewManager.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/rules/ai/AiAutomation.h"
#include "level/rules/ai/KQPlayerAiResponder.h"
#include "level/rules/session/KQLevelAdditions.h"
#include "level/view/tutorials/BoardInteractionTutorialExtension.h"
#include "liveops/store/IStoreUIController.h"
#include "liveops/store/StoreData.h"
#include "liveops/store/StoreManager.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/catalogue/WorldProfile.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/KQPopupAccessor.h"
#include "presentation/scenes/BaseSceneTransitionController.h"
#include "sdk/billing/BillingPlugin.h"
#include "services/adapters/LeanplumGameService.h"
#include "ui/drawer/DrawerView.h"
#include "ui/map/MapSceneController.h"
#include "ui/map/SagaMapWorldView.h"
#include "ui/popups/gates/EnterGatePopup.h"
#include "ui/popups/gates/EnterShopPopup.h"
#include "ui/popups/general/LoadingPopup.h"
#include "ui/popups/level/OutOfMovesPopup.h"
#include "ui/popups/level/WarnLoseAllProgressPopup.h"
#include "ui/popups/liveops/LiveOpsButton.h"
#include "ui/popups/liveops/LiveOpsRewardPopup.h"
#include "ui/popups/rewards/MysteryBoxView.h"
#include "ui/popups/road/EnterLevelPopup.h"
#include "ui/popups/road/OutOfLivesPopup.h"
#include "ui/popups/road/YouWinPopup.h"
#include "ui/store/StoreUIController.h"
#include "ui/tutorials/BoosterInteractionTutorialExtension.h"

using Debugging = KQConstants::Debugging;

namespace {
const Logger logger("LazyAiPlayer");
/// Seconds.
constexpr double AttributesInterval = 360;

/// Marks the live-ops service's user id as that of an automated player. Empty removes the mark.
void SetAutomatedPlayerId(std::optional<int> automatedPlayer) {
  // The static value is set before the reload, so that the reload can already see it. It is also
  // set if the service doesn't exist.
  LeanplumGameService::AutomatedPlayer = automatedPlayer;
  if (auto* liveOps = Services::Get<LeanplumGameService>()) liveOps->ReloadUser();
}

}  // namespace

void LazyAiButton::OnFirstFrame() {
  Object().SetActive(DeviceInfo::ShowDebug());
  GetComponent<Button>()->Clicked.ListenForever([this] { LazyAiPlayer::Generate(GetEngine()); });
}

void LazyAiPlayer::Describe(Fields& fields) {
  fields("Mark", Mark, FieldRule::Required);
  fields("MarkText", MarkText, FieldRule::Required);
}

void LazyAiPlayer::Generate(Engine& engine) {
  // Checks for a running player before loading the template. If the template can't be loaded,
  // nothing happens.
  if (_instance) return;
  const auto look = engine.GetResources().Load<ObjectTemplate>("debug/lazy-ai-player");
  if (look) look->InstantiateInPlace().KeepAcrossScenes();
}

void LazyAiPlayer::OnCreate() {
  // Covers players that were created without `Generate`. The surplus one leaves before touching a
  // global switch, and `_instance` still points to the first one.
  if (_instance) return Object().Destroy();
  _instance = this;
  AiAutomation::Instance().SetAutomatedPlayerExists(true);
  Id = GlobalRandomManager::RandNumber(0, 99999);
  MarkText->Text = "LAZY AI: " + std::to_string(Id);
  Mark->Clicked.ListenForever([this] { Click(); });
  EnableLevelAi();
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Pay;
  SetAutomatedPlayerId(Id);
}

void LazyAiPlayer::Stop() {
  // Only destroys the object. The cleanup is in `OnDestroy`, so it also runs if the object is
  // destroyed in another way.
  if (_instance) _instance->Object().Destroy();
}

void LazyAiPlayer::OnDestroy() {
  // A surplus player that removed itself in `OnCreate` must not reset the switches of the one that
  // is still running.
  if (_instance != this) return;
  _instance = nullptr;
  AiAutomation::Instance().SetAutomatedPlayerExists(false);
  SetLevelAi(false);
  Debugging::Debug_PlayOption = Debugging::Debug_PlayOptions::Player;
  BillingPlugin::AutomaticAnswer = BillingPlugin::Answer::Ask;
  SetAutomatedPlayerId(std::nullopt);
}

// Stops the player after three taps within one second of the first. Taps at 0, 0.4 and 0.9 seconds
// stop it. With taps at 0, 0.4 and 1.2, the third only resets the count, so three more are needed.
void LazyAiPlayer::Click() {
  const double now = GetEngine().Time().UnscaledNow;
  if (_numOfClicks == 0) {
    _startTimer = now;
  } else if (now - _startTimer >= 1) {
    // Too slow: the next tap starts again.
    _numOfClicks = 0;
    return;
  }
  if (++_numOfClicks == 3) Stop();
}

void LazyAiPlayer::EnableLevelAi() {
  // With `AutoQuick`, the popup before the level would stay open.
  Debugging::Debug_PlayOption = Debugging::Debug_PlayOptions::AutoWatch;
  SetLevelAi(true);
}

void LazyAiPlayer::SetLevelAi(bool isEnabled) {
  const UniverseAccessor* catalogue = Services::Get<UniverseAccessor>();
  if (!catalogue) return;
  UniverseSelector& selector = catalogue->GetManager().GetSelector();
  const auto selection = selector.GetActiveLevelSelection();
  // The selector's additions and those of the selected level can be different objects, so both are
  // switched. If they are the same object, the second pass finds it in the wanted state and skips
  // it.
  for (const auto& additions : {selector.GetLevelAdditions(), selection ? selection->Additions : nullptr}) {
    auto* ours = dynamic_cast<KQLevelAdditions*>(additions.get());
    // `EnableLevelAi` is called again and again while a popup is open. Skipping additions that are
    // already in the wanted state keeps the booster allowance from being set anew each time. Null
    // additions are skipped as well.
    if (!ours || ours->Ai.has_value() == isEnabled) continue;
    if (isEnabled) {
      ours->EnableAi();
      // `Ai` only has a value after `EnableAi`, so the limit for extra moves can't be set earlier.
      ours->Ai->NumberOfBoostersAllowed.Set(KQPlayerAiResponder::ExtraMoves, ExtraMovesAllowed);
    } else {
      ours->DisableAi();
    }
  }
}

void LazyAiPlayer::OnFrame() {
  const double now = GetEngine().Time().UnscaledNow;
  // A negative time means that nothing was sent yet, so the first update goes out at once. This
  // comes before the returns below, so that updates continue during transitions and tutorials.
  if (_attributesSent < 0 || now - _attributesSent >= AttributesInterval) {
    AttributesService::Update(true);
    _attributesSent = now;
  }
  if (BaseSceneTransitionController::IsUiBlocked() || BaseSceneTransitionController::IsTransitioning())
    return;
  // From here on, each layer returns even if there was nothing to press. Otherwise the player
  // would press things that are covered by a tutorial, a story or a popup.
  if (const auto* tutorials = TutorialViewManager::Instance(); tutorials && TutorialViewManager::IsActive()) {
    const auto step = tutorials->GetActiveStep();
    if (step && step->IsActive(tutorials)) InteractWithTutorialStep(*step);
    return;
  }
  // Reached only without an active tutorial. Clears a mark left by a tutorial that ended before
  // its booster was used, which would block the booster step of the next one.
  _hasSetTutorialBoosterAction = false;
  if (DeliveryNarrativeViewManager::IsActive()) {
    Press(DeliveryNarrativeViewManager::Instance()->NextButton);
    return;
  }
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  if (popups && popups->IsActive()) {
    Popup* popup = popups->GetActivePopup();
    if (popup && !popups->IsAnimating()) ReactToPopup(*popup);
    return;
  }
  const std::string& scene = GetEngine().GetScenes().Active().Name;
  if (scene == KQConstants::SplashSceneName) {
    ReactToSplash();
  } else if (scene == KQConstants::MapSceneName) {
    ReactToMap();
  }
}

template <class T>
T* LazyAiPlayer::FindInScene() const {
  // Searches the roots in order and returns the first match, or null. The callers treat null as a
  // scene that isn't ready and try again in the next frame.
  for (const EngineObject* root : GetEngine().GetScenes().Active().Roots()) {
    if (T* found = root->GetComponentInChildren<T>()) return found;
  }
  return nullptr;
}

void LazyAiPlayer::ReactToSplash() const {
  const auto* splash = FindInScene<SplashSceneController>();
  if (!splash || !splash->PlayBtn || !splash->PlayBtn->CanPress()) return;
  // New players go directly to their first level from here.
  EnableLevelAi();
  Press(splash->PlayBtn);
}

void LazyAiPlayer::ReactToMap() const {
  const auto* scene = FindInScene<MapSceneController>();
  if (!scene || !scene->SagaMap || !scene->SagaMap->GetWorldProfile()) return;
  // Closing the drawer uses up this frame. The map is handled in a later one, when the drawer is
  // no longer open.
  if (scene->Drawer && scene->Drawer->IsOpen()) return scene->Drawer->Close();
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  if (!progress || !progress->HighestNodeUnlocked) return;
  // Open shops come before the next level. A true result means that a node was selected, so
  // nothing else may be selected in this frame.
  if (EnterShop(*scene, *progress)) return;
  // If the map shows the world of the highest unlocked node, that node is next. If the map shows
  // world 2 and the node is in world 3, the code below looks for a portal instead.
  if (scene->SagaMap->GetWorldProfile()->NumberId == progress->HighestNodeUnlocked->World) {
    // With all available nodes played, the player stays on the map without doing anything.
    if (progress->HasPlayedAllAvailableNodes()) return;
    logger.Info("On to node {} of world {}", progress->HighestNodeUnlocked->Node,
                progress->HighestNodeUnlocked->World);
    scene->SagaMap->SelectNode(*progress->HighestNodeUnlocked);
    return;
  }
  const auto* world = dynamic_cast<const SagaMapWorldView*>(scene->SagaMap->GetWorldView());
  if (!world) return;
  for (const auto& section : world->SectionViewList) {
    // Takes the first section whose portal is running. Sections without a portal button are passed
    // over.
    if (section && section->OptionalPortalButton && section->OptionalPortalButton->IsRunning())
      return section->EnterPortal(nullptr);
  }
}

// Selects the first shop of the shown world that is unlocked but not completed. While an unlimited
// booster is active, shops are left for later and the levels go on.
bool LazyAiPlayer::EnterShop(const MapSceneController& scene, SagaMapProgressProfile& progress) {
  if (Services::Need<PlayerManager>().TimedRewardInventoryModule.AreAnyUnlimitedBoostersActive())
    return false;
  for (const auto& shop : scene.SagaMap->GetWorldProfile()->Shops) {
    if (!progress.IsShopUnlocked(*shop) || progress.IsShopCompleted(*shop)) continue;
    scene.SagaMap->SelectNode(NodeLocation(shop.get()));
    return true;
  }
  return false;
}

void LazyAiPlayer::LogStep(const std::string& text) {
  const auto* tutorials = TutorialViewManager::Instance();
  const auto sequence = tutorials ? tutorials->GetActiveTutorialSequence() : nullptr;
  // The number is the step's index, counted from 0, so the third step is logged as 2. Without an
  // active sequence it is -1.
  const auto number =
      sequence ? std::ranges::find(sequence->Steps, tutorials->GetActiveStep()) - sequence->Steps.begin()
               : -1;
  const std::string line = fmt::format("STEP: {0} - {1}", number, text);
  // The same step is handled in many frames. `std::exchange` stores the new line and returns the
  // previous one, so a line is logged only when it differs from the last.
  if (std::exchange(_lastStepText, line) != line) logger.Debug("{}", line);
}

void LazyAiPlayer::InteractWithTutorialStep(const TutorialStep& step) {
  AiAutomation& automation = AiAutomation::Instance();
  const std::string& awaited = step.WaitOnUpdatePackageName;
  // While the step waits for a package, its extensions aren't touched. The computer player may
  // move meanwhile, because its move can be what triggers the package.
  if (!awaited.empty() && !step.IsDoneWaitingOnUpdatePackage()) {
    // The expected package may require a move, unless it is the start of the player's turn.
    const bool mayPlay = awaited.find("PlayerInputBeginUpdate") == std::string::npos;
    if (mayPlay) automation.SetMayPlay(true);
    return LogStep(" Waiting on Package " + awaited + (mayPlay ? " ... letting auto player play" : ""));
  }
  // Takes back the permission from an earlier waiting step. Otherwise the computer player could
  // make a free move while the tutorial asks for a particular action.
  automation.SetMayPlay(false);
  for (const auto& extension : step.GetAllExtensions()) {
    const auto booster = std::dynamic_pointer_cast<BoosterInteractionTutorialExtension>(extension);
    auto* button = dynamic_cast<ITutorialButtonController*>(extension.get());
    if (button && button->IsButtonClickable()) {
      // A booster for use during the level is handed over to be selected later; other buttons are
      // clicked right away.
      if (booster && booster->IsMidGameBooster()) {
        ChooseBooster(booster);
      } else {
        LogStep(booster ? "Pregame Booster - select now" : extension->ClassId);
        button->ForceButtonClick();
      }
    } else if (auto* board = dynamic_cast<BoardInteractionTutorialExtension*>(extension.get())) {
      TouchBoard(*board);
    }
  }
}

void LazyAiPlayer::ChooseBooster(const std::shared_ptr<BoosterInteractionTutorialExtension>& booster) {
  AiAutomation& automation = AiAutomation::Instance();
  // Runs in each frame of the step, so it must not register a second action while one is pending
  // or was already set for this tutorial.
  if (_hasSetTutorialBoosterAction || automation.HasSelectBoosterAction()) return;
  _hasSetTutorialBoosterAction = true;
  LogStep("Midgame Booster, set for later");
  // The action runs later, when this player may be gone or the button no longer clickable. Hence
  // the handle is tested before its use, the clickability is checked again, and the shared pointer
  // keeps the booster alive.
  automation.SetSelectBoosterAction([self = Handle(this), booster] {
    logger.Debug("BOOSTER Do Select now");
    if (booster->IsButtonClickable()) booster->ForceButtonClick();
    if (self) self->_hasSetTutorialBoosterAction = false;
  });
}

void LazyAiPlayer::TouchBoard(BoardInteractionTutorialExtension& board) {
  AiAutomation& automation = AiAutomation::Instance();
  if (!board.IsWaitingForPlayerMove() || board.TouchableBoardLocations.empty()) return;
  // Locations that were already handed over are only reported in the log, not set again in each
  // frame.
  if (const auto asked = automation.GetTouchableLocations()) {
    return LogStep(asked->empty() ? "Board - moves have been made, waiting for completion" : "Board waiting");
  }
  LogStep("Board - set locations to interact with by auto player ");
  automation.SetTouchableLocations(board.TouchableBoardLocations);
  // Withdraws the locations once the tutorial has its move. The callback goes through the global
  // instance and doesn't capture this player, so it can run after the player is gone.
  board.AddDoneWaitingForPlayerMoveAction([] { AiAutomation::Instance().SetTouchableLocations({}); });
}

void LazyAiPlayer::ReactToPopup(Popup& popup) {
  if (const auto* level = dynamic_cast<EnterLevelPopup*>(&popup)) {
    // The computer player has to be on before the button is pressed, as the press can lead into
    // the level. The gate and shop branches follow the same order.
    EnableLevelAi();
    Press(level->EnterLevelButton);
  } else if (const auto* gate = dynamic_cast<EnterGatePopup*>(&popup)) {
    EnableLevelAi();
    Press(gate->EnterLevelButton);
  } else if (const auto* shop = dynamic_cast<EnterShopPopup*>(&popup)) {
    EnableLevelAi();
    Press(shop->EnterLevelButton);
  } else if (const auto* warning = dynamic_cast<WarnLoseAllProgressPopup*>(&popup)) {
    // Gives up, since going on may reopen the out-of-moves popup.
    Press(warning->GiveUpButton);
  } else if (const auto* won = dynamic_cast<YouWinPopup*>(&popup)) {
    // Tested before the mystery box, which is recognised by a child component and not by the
    // popup's type.
    Press(won->NextBtn);
  } else if (const auto* box = popup.Object().GetComponentInChildren<MysteryBoxView>()) {
    // `Press` returns false while the close button can't be used, and then the box itself is
    // touched. Once closing is possible, the box is left alone.
    if (!Press(box->CloseBtn)) Press(box->TouchMysteryBoxBtn);
  } else if (const auto* prizes = dynamic_cast<LiveOpsRewardPopup*>(&popup)) {
    // Would open again until the prizes are collected.
    Press(prizes->Claim->Btn);
  } else if (auto* lives = dynamic_cast<OutOfLivesPopup*>(&popup)) {
    GetMoreLives(*lives);
  } else if (auto* store = dynamic_cast<BaseStorePopup*>(&popup)) {
    BuyInStore(*store);
  } else if (dynamic_cast<OutOfMovesPopup*>(&popup)) {
    // In levels, the computer player answers this popup. Closes it if it is still open in another scene.
    if (popup.GetEngine().GetScenes().Active().Name != KQConstants::LevelSceneName) popup.Close();
  } else if (!dynamic_cast<LoadingPopup*>(&popup)) {
    // Goes back from all other popups. A `LoadingPopup` closes by itself.
    popup.Back();
  }
}

// Buys a refill if the coins suffice or a purchase provider is connected. Otherwise the popup
// stays open, and each frame checks whether a life is there.
void LazyAiPlayer::GetMoreLives(OutOfLivesPopup& popup) {
  const StoreManager& store = Services::Need<StoreManager>();
  const auto refill = store.GetLivesProdut();
  LivesModule& lives = Services::Need<PlayerManager>().LivesModule;
  // Without enough coins, the button leads to the store.
  if (refill && (store.CanPlayerPayCoinsForProduct(*refill) || StoreManager::IsConnectedToIAPProvider())) {
    // The first part of the condition runs before the check, so the remaining time is calculated
    // before the lives are counted.
    Press(popup.BuyButton);
  } else if (lives.CalculateTimeRemaining(); lives.HasLives(1)) {
    // Closes the popup when a life has regenerated. Until then the player has to wait.
    popup.GoBack();
  }
}

void LazyAiPlayer::BuyInStore(BaseStorePopup& popup) {
  const StoreManager& store = Services::Need<StoreManager>();
  const auto& offers = store.GetCurrentStore().ProductIdentifiersInDisplayOrder();
  // Each store popup gets one purchase. The first frame remembers the popup and buys the first
  // offer in display order; a later frame finds the same popup and goes back. A store without
  // offers is left at once.
  if (offers.empty() || _visitedStore == &popup) return popup.Back();
  _visitedStore = &popup;
  IStoreUIController::Buy(store.GetProduct(offers.front()), "", nullptr);
}

// Returns whether the button was pressed. A missing or disabled button isn't an error, since
// callers can try another button or wait for the next frame.
bool LazyAiPlayer::Press(const Handle<Button>& button) {
  if (!button || !button->CanPress()) return false;
  button->Invoke();
  return true;
}
