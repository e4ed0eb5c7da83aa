/*
 * Fills two debug pages with rows that change the player's saved state by hand: one takes things
 * away, the other hands them out. Building a page only registers callbacks; nothing changes until
 * a row is tapped. The callbacks look up the services they need at that moment, and so hold no
 * reference to player data between taps. Some edit the player's data directly and others go
 * through the module that owns it, and the rows that start unlimited rewards or give a fragment
 * also involve a display refresh.
 */
#include "debug/panels/PlayerDebugPanels.h"

#include "context/Debugging.h"
#include "context/KQAnalyticsOptions.h"
#include "debug/DebugManager.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Services.h"
#include "liveops/events/LiveOpsManager.h"
#include "meta/account/AccountManager.h"
#include "meta/player/BoosterOptions.h"
#include "meta/player/DiamondFragmentInventoryModule.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "meta/player/TimedRewardInventoryModule.h"
#include "meta/player/WalletModule.h"
#include "meta/progress/ClientSessionData.h"
#include "meta/rewards/KQRewardablesManager.h"
#include "meta/rewards/MysteryBoxModule.h"
#include "meta/rewards/RewardIds.h"
#include "presentation/popups/RewardPopups.h"
#include "services/downloads/DataRefreshManager.h"

namespace {

PlayerManager& Players() {
  return Services::Need<PlayerManager>();
}

/// Ends all running events and removes waiting ones.
void ClearLiveOpsHistory() {
  LiveOpsTrackingData& events = Players().PlayerData().LiveOpsData;
  // The ids are collected before the list is cleared, because the events that carry them go away
  // with it. Two running events thus leave two more invalidated ids and an empty list.
  for (const auto& event : events.ActiveEvents.Values())
    events.InvalidatedUniqueIds.push_back(event->UniqueId);
  events.ActiveEvents.Clear();
  // Follows the clearing, so that a cache filled again afterwards starts from the emptied list.
  Services::Need<LiveOpsManager>().ResetCache();
  Services::Need<AccountManager>().AccountData.LiveOpsQueue = {};
}

void ClearShops() {
  Services::Need<ClientSessionData>().LastPlayedNodeLocationDuringThisSession.reset();
  Services::Need<DebugManager>().ClearShopProgressForEveryShopInCurrentWorld();
  DebugManager::Debug_OverrideSave();
}

void ClearBoosters() {
  // Zeroes the counts through the reference and keeps the entries, so the inventory still holds
  // the same booster ids.
  for (auto& [id, count] : Players().PlayerData().BoosterInventory) count = 0;
}

void ForgetLivesOfFriends() {
  Players().PlayerData().AskLifeDateByFriendID.Clear();
  Players().PlayerData().SentLifeDateByFriendID.Clear();
}

void ClearPreferences() {
  using Debugging = KQConstants::Debugging;
  // Also resets the cached values, which `DeleteAll` doesn't change.
  for (const std::string& key : Debugging::Debug_PersistantOptions()) {
    Debugging::SetIsUsingPersistantOption(key, false);
  }
  // Runs after the loop, so anything stored while the options were switched off is deleted as
  // well.
  Engine::Current().GetPreferences().DeleteAll();
  Engine::Current().GetPreferences().Save();
}

}  // namespace

void PlayerClearDebugPanel::AddOptions() {
  ActionOption("Clear LiveOps History", ClearLiveOpsHistory);
  ActionOption("Clear Shop Progress In World (Main only)", ClearShops);
  ActionOption("Reset Diamond Fragment Inventory", [] { Players().DiamondFragmentsModule.ClearForDebug(); });
  ActionOption("Clear all railroad tutorials", [] { Players().Debug_ClearAllTutorialProgress(); });
  ActionOption("Clear All Unlimited Boosters",
               [] { Players().TimedRewardInventoryModule.Debug_ClearUnlimitedBoostersRewards(); });
  ActionOption("Clear Unlimited Lives",
               [] { Players().TimedRewardInventoryModule.Debug_ClearUnlimitedLivesRewards(); });
  ActionOption("Set All Boosters to 0", ClearBoosters);
  ActionOption("Set Coins to 0", [] { Players().WalletModule.SetCoins(0); });
  // With five lives this asks to lose 4, which leaves one.
  ActionOption("Lose All But One Life",
               [] { Players().LivesModule.LoseLives(Players().PlayerData().Lives - 1, "debug"); });
  ActionOption("Reset ask or send lives", ForgetLivesOfFriends);
  ActionOption("Clear PlayerPrefs", ClearPreferences);
}

void PlayerCredittingDebugMenu::TestOpenMysteryBox(const std::string& type) {
  const auto boxes = Services::Need<KQRewardablesManager>().GetModule<MysteryBoxModule>();
  // Without a box there is nothing to show, so no popup opens.
  if (const auto box = boxes->Open(type, CollectionSourceOptions::Debug))
    RewardPopups::OpenMysteryBoxOpenPopup(box, nullptr);
}

void PlayerCredittingDebugMenu::GiveDiamondFragment() {
  auto& fragments = Players().DiamondFragmentsModule;
  // Read before the fragment is added, so the popup is told the state from before this gift.
  const bool isFirstBox = !fragments.HasOpenedADiamondBox();
  fragments.AddFragments(1);
  RewardPopups::ShowGainDiamondFragmentPopup(isFirstBox, DataRefreshManager::UpdateDisplay);
}

void PlayerCredittingDebugMenu::AddOptions() {
  const auto addBox = [this](const char* title, const char* type) {
    // Captures only the pointer, so the id's text must outlive the row, as a constant does. The
    // string is made on each tap.
    ActionOption(title, [type] { TestOpenMysteryBox(type); });
  };
  addBox("Open Bronze Mystery Box", MysteryBoxModule::MysteryBoxBronze);
  addBox("Open Silver Mystery Box", MysteryBoxModule::MysteryBoxSilver);
  addBox("Open Gold Mystery Box", MysteryBoxModule::MysteryBoxGold);
  addBox("Open (non FTUE) Diamond Mystery Box", MysteryBoxModule::MysteryBoxDiamond);
  ActionOption("+1 Diamond Fragment", GiveDiamondFragment);
  // Raises the stored balance directly, so repeated taps add up: 0, 100, 200.
  ActionOption("+100 Coins", [] { Players().PlayerData().CoinBalance += 100; });
  const auto addUnlimited = [this](const char* title, const char* id, int minutes) {
    // The id and the minutes are copied into the callback, because it runs after this helper has
    // returned.
    ActionOption(title, [id, minutes] {
      Players().TimedRewardInventoryModule.Debug_StartInfiniteUseReward(id, minutes);
      DataRefreshManager::UpdateDisplay();
    });
  };
  addUnlimited("Add 3m Unlimited Lives", RewardIds::LivesUnrestricted, 3);
  addUnlimited("Add 10m Unlimited Scoop", BoosterOptions::TilePop, 10);
  addUnlimited("Add 10m Unlimited Tornado Pop", BoosterOptions::Row, 10);
  addUnlimited("Add 10m Unlimited Rocket Pop", BoosterOptions::Column, 10);
  addUnlimited("Add 10m Unlimited Plus 5 Moves", BoosterOptions::Moves, 10);
  addUnlimited("Add 10m Unlimited SnowCones", BoosterOptions::SnowCone, 10);
  addUnlimited("Add 10m Unlimited FacePops", BoosterOptions::FacePop, 10);
}
