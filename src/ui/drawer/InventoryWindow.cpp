/*
 * Fills the inventory with an area for each booster and shows the progress towards the next
 * diamond box. AttemptStart creates the areas once the content with the rewardables is available,
 * and refreshes on later calls. Refresh passes on to the areas in _areas and then updates the
 * diamond part. That part shows either a reason why it isn't available yet or the collected
 * fragments, with a separate set of pieces until the first box has been opened.
 */
#include "ui/drawer/InventoryWindow.h"

#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/resources/ObjectLink.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "level/view/content/BoosterContent.h"
#include "level/view/content/ContentAccessor.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/PlayerManager.h"
#include "meta/progress/SagaMapProgressProfile.h"
#include "meta/progress/UniverseProgressModule.h"
#include "presentation/popups/StorePopups.h"
#include "presentation/views/RewardablesContent.h"
#include "ui/drawer/InventoryBoosterArea.h"

void InventoryWindow::Describe(Fields& fields) {
  fields("DiamondAreaContainer", DiamondAreaContainer);
  fields("AmountToDiamondBoxLabel", AmountToDiamondBoxLabel, FieldRule::Required);
  fields("TutorialPuzzlePieces", TutorialPuzzlePieces);
  fields("StandardPuzzlePieces", StandardPuzzlePieces);
  fields("PuzzleLinesForTutorial", PuzzleLinesForTutorial, FieldRule::Required);
  fields("PuzzleLinesForNormal", PuzzleLinesForNormal, FieldRule::Required);
  fields("PreGameBoostersContainer", PreGameBoostersContainer, FieldRule::Required);
  fields("InGameBoostersContainer", InGameBoostersContainer, FieldRule::Required);
  fields("ExampleBoosterArea", ExampleBoosterArea, FieldRule::Required);
  fields("FeatureComingSoonContainer", FeatureComingSoonContainer, FieldRule::Required);
  fields("ComingSoonLabel", ComingSoonLabel, FieldRule::Required);
}

void InventoryWindow::AttemptStart() {
  if (!_started) {
    const ContentAccessor* contents = ContentAccessor::Instance();
    // Returns without setting _started, so a later call can try again. Nothing is refreshed until
    // then.
    if (!contents || !contents->GetContent<RewardablesContent>()) return;
    // Keeps later calls from adding the same boosters a second time.
    _started = true;
    MakeAreas(BoosterOptions::PreGame(), *PreGameBoostersContainer);
    MakeAreas(BoosterOptions::MidGame(), *InGameBoostersContainer);
  }
  Refresh();
}

void InventoryWindow::MakeAreas(const std::vector<std::string>& boosters, EngineObject& container) {
  for (const std::string& booster : boosters) {
    // Each booster gets its own copy of the example, placed in the given container.
    auto* area = HelperEngine::MakeFromPrefab(*ExampleBoosterArea, &container, true)
                     .GetComponent<InventoryBoosterArea>();
    if (!area) continue;
    area->Populate(booster, BoosterContent::GetIcon(booster), [this, booster] {
      // The popup may outlast this window, so its callback holds a handle and checks it before
      // refreshing. The booster is captured by copy because the loop variable is gone when the
      // player taps.
      StorePopups::OpenBoosterPurchasePopup(booster, SpendCoinEntryPointOptions::InventoryDrawer,
                                            [window = Handle(this)] {
                                              if (window) window->Refresh();
                                            });
    });
    _areas.push_back(area);
  }
}

void InventoryWindow::Refresh() {
  for (const auto& area : _areas) area->Refresh();
  RefreshDiamondFragments();
}

void InventoryWindow::RefreshDiamondFragments() {
  // The first obstacle decides the text: if the shops aren't active at all, the player's own
  // progress isn't looked up. A null reason means that the feature is available.
  const char* reason = !Services::Need<UniverseAccessor>().AreIceCreamShopsActive() ? "NEW_FEATURE"
                       : !HasUnlockedFirstShop()                                    ? "UNLOCK_ICS"
                                                                                    : nullptr;
  FeatureComingSoonContainer->SetActive(reason);
  if (reason) {
    ComingSoonLabel->Text = LocalizationManager::Instance->Localize(reason);
    // The pieces and the amount keep their previous state here, as they are updated just when the
    // feature is available.
    return;
  }
  const auto& module = Services::Need<PlayerManager>().DiamondFragmentsModule;
  const bool isFirstBox = !module.HasOpenedADiamondBox();
  const auto show = [&](const std::vector<Handle<EngineObject>>& pieces, bool isUsed) {
    for (size_t i = 0; i < pieces.size(); ++i) {
      // With three fragments, pieces 0 to 2 are shown and the rest are hidden. The set that isn't
      // in use is hidden completely, whatever the number of fragments.
      pieces[i]->SetActive(isUsed && static_cast<int>(i) < module.GetFragments());
    }
  };
  show(TutorialPuzzlePieces, isFirstBox);
  show(StandardPuzzlePieces, !isFirstBox);
  PuzzleLinesForTutorial->SetActive(isFirstBox);
  PuzzleLinesForNormal->SetActive(!isFirstBox);
  // For example, three fragments of a required eight give 3/8 followed by the localized text.
  AmountToDiamondBoxLabel->Text =
      fmt::format("{}/{} {}", module.GetFragments(), module.DiamondBoxRequiredFragments(),
                  LocalizationManager::Instance->Localize("TO_DIAMOND_BOX"));
}

bool InventoryWindow::HasUnlockedFirstShop() {
  // Once found unlocked, the shop isn't looked up again. A negative result isn't final: the next
  // refresh repeats the check.
  if (_hasUnlockedDiamondFragments) return true;
  // The cast gives null if the node at this location isn't a shop, which then counts as not
  // unlocked.
  const auto shop = std::dynamic_pointer_cast<ShopNodeProfile>(
      Services::Need<UniverseAccessor>().GetManager().GetLoader().GetNodeByIndex(
          NodeLocation(KQConstants::MAIN_UNIVERSE_KEY, 2, KQConstants::SHOP_PATH_KEY, 1)));
  const auto progress =
      Services::Need<PlayerManager>().UniverseProgressModule.GetActiveSagaMapProgressProfile();
  // Assigns and returns the result in one step. Missing progress also counts as not unlocked.
  return _hasUnlockedDiamondFragments = shop && progress && progress->IsShopUnlocked(*shop);
}
