/*
 * Supplies groups of rows that several debug menus share, and puts them together into the review
 * menu. The Add functions only create rows; services that do the work are looked up when a row is
 * tapped. Titles with a server name or an id are computed while the page loads, so they change
 * with the next Load.
 */
#include "debug/panels/DebugMenuPanel.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "debug/DebugManager.h"
#include "debug/LazyAiPlayer.h"
#include "debug/panels/LevelDebugPanels.h"
#include "debug/panels/LiveOpsDebugPanel.h"
#include "debug/panels/SelectorPanels.h"
#include "debug/panels/ServerSelectorPanels.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Log.h"
#include "framework/core/Services.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "services/adapters/ServiceKeys.h"
#include "services/content/DLCManager.h"
#include "services/downloads/DataRefreshManager.h"

using Debugging = KQConstants::Debugging;

namespace {
const Logger logger("DebugMenuPanel");
}

void DebugMenuPanel::AddUniverseSelector() {
  ActionOption("Universe Selector", [this] {
    KQUniverseManager& universes = Services::Need<UniverseAccessor>().GetManager();
    // Fewer loaded than available universes, such as 2 of 5, means that lazy mode has left some
    // out. Lazy mode is turned off before loading, so that the selector page opened below can list
    // the rest. With equal counts the page opens at once.
    if (universes.GetLoader().GetAllUniverses().size() < universes.GetAllAvailableUniverseIds().size()) {
      logger.Warn("Loading Debug Universes...");
      universes.UseLazyUniverseMode(false);
      universes.LoadUniverses();
    }
    Navigator->GoToPanel(UniversePanel);
  });
}

void DebugMenuPanel::AddServerOptions() {
  PanelOption<GameServerSelectorPanel>(
      std::string("Game Server: ") + NameOf(DeviceInfo::GetServerEnvironment()), "Game Server");
  // The cast lets NameOf serve both environments, so the numeric values of the two enumerations
  // must stay in step.
  const auto liveOps = static_cast<ServerEnvironment>(DeviceInfo::GetLeanplumEnvironment());
  PanelOption<LeanplumServerSelectorPanel>(std::string("LP Server: ") + NameOf(liveOps), "LP Server");
}

void DebugMenuPanel::AddResetOfAccount() {
  ActionOption("Reset Player Account", [] { DebugManager::Debug_RelaunchWithNewPlayer(); });
}

void DebugMenuPanel::AddContentOptions(const std::string& deleteTitle) {
  ActionOption(deleteTitle, [] { Services::Need<DLCManager>().DeleteAll(); });
  ActionOption("Force OTA to Download and Apply",
               [] { Services::Need<DataRefreshManager>().DoDataRefresh(false); });
}

void DebugMenuPanel::AddContentViewers() {
  PanelOption<OTAViewerDebugPanel>("View Applied OTA", "OTA Viewer");
  PanelOption<LiveOpsDebugPanel>("View LiveOps", "LiveOps Viewer");
}

void DebugMenuPanel::AddPersistantSwitches() {
  for (const std::string& key : Debugging::Debug_PersistantOptions()) {
    // The key is copied, because the row's functions run long after this loop has ended.
    const auto isOn = [key] { return Debugging::Debug_DirectIsUsingPersistantOption(key); };
    DebugToggle(key, "NOT [" + key + "]", isOn, [key, isOn] {
      Debugging::SetIsUsingPersistantOption(key, !isOn());
      // Saved right after the change, so the choice does not wait for some later save.
      Engine::Current().GetPreferences().Save();
    });
  }
}

void ReviewDebugPanel::AddOptions() {
  const std::string line(32, '-');
  ActionOption("QB Id: " + Services::Need<PlayerManager>().PlayerData().QuillbayId.value_or(""));
  ActionOption(line);
  AddUniverseSelector();
  PanelOption<LevelUnlockDebugPanel>("Unlock Levels", "Unlock Levels");
  AddResetOfAccount();
  ActionOption(line);
  AddServerOptions();
  AddContentOptions("Delete DLC Files");
  AddContentViewers();
  ActionOption(line);
  AddPersistantSwitches();
  ActionOption(line);
  PanelOption<PopupSelectorPanel>("Popup Selector", "Popups");
  ActionOption("LAZY AI", [] { LazyAiPlayer::Generate(Engine::Current()); });
}
