/*
 * Builds two pages that store an environment override in the device preferences and then end the
 * game, so that the choice applies from the next start. Both show the environment in use, leave it
 * out of the choices and offer a row that deletes the override. They share one last step that
 * writes, saves and quits; the game server page clears the downloaded content before it.
 */
#include "debug/panels/ServerSelectorPanels.h"

#include <filesystem>

#include "context/DeviceInfo.h"
#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "services/adapters/ServiceKeys.h"

namespace {

constexpr ServerEnvironment All[] = {ServerEnvironment::Dev, ServerEnvironment::Qa, ServerEnvironment::Stage,
                                     ServerEnvironment::Prod, ServerEnvironment::Experiments};

/// Returns an empty name without an override.
std::string NameOfDebug(int environment) {
  // Negative numbers stand for no override: -1 gives an empty name, while 0 and above are cast to
  // the environment.
  return environment < 0 ? "" : NameOf(static_cast<ServerEnvironment>(environment));
}

/// Null removes the override.
void ChooseAndQuit(const char* key, const char* environment) {
  Preferences& device = Engine::Current().GetPreferences();
  if (environment) {
    device.SetText(key, environment);
  } else {
    device.Delete(key);
  }
  // Saved before quitting, so the choice isn't left only in memory.
  device.Save();
  Engine::Current().Quit();
}

/// Saves the choice and quits the game. Also deletes the downloads, which belong to the previous environment.
void ChooseGameServer(const char* environment) {
  const std::filesystem::path folder = Engine::Current().Options().PersistentFolder;
  std::error_code error;
  // The overload with an error code doesn't throw for file errors, so the choice is stored even if
  // some files can't be deleted.
  std::filesystem::remove_all(folder / KQConstants::DlcConstants::DeviceDlcFolder, error);
  // Comes after the deletion, because this call asks the game to quit.
  ChooseAndQuit(DeviceInfo::DebugGameServerKey, environment);
}

}  // namespace

void GameServerSelectorPanel::AddOptions() {
  const ServerEnvironment now = DeviceInfo::GetServerEnvironment();
  ActionOption(std::string("Actual Game Server: ") + NameOf(now));
  ActionOption(std::string("Build Server: ") + NameOf(DeviceInfo::GetEnvironmentFromBuild()));
  ActionOption("Debug Server: " + NameOfDebug(DeviceInfo::GetDebugEnvironment()));
  ActionOption(Separator);
  for (const ServerEnvironment one : All) {
    if (one == now) continue;
    ActionOption(std::string("Switch To Server: ") + NameOf(one), [one] { ChooseGameServer(NameOf(one)); });
  }
  ActionOption("Remove Debug Control", [] { ChooseGameServer(nullptr); });
}

void LeanplumServerSelectorPanel::AddOptions() {
  // This service has only three environments.
  auto now = static_cast<ServerEnvironment>(DeviceInfo::GetLeanplumEnvironment());
  // A current Stage is shown as Prod, and the loop then gives Prod no row.
  if (now == ServerEnvironment::Stage) now = ServerEnvironment::Prod;
  if (now == ServerEnvironment::Experiments) now = ServerEnvironment::Dev;
  ActionOption(std::string("Actual LP Server: ") + NameOf(now));
  ActionOption("Debug Server: " + NameOfDebug(DeviceInfo::GetDebugLeanplumEnvironment()));
  ActionOption(Separator);
  for (const ServerEnvironment one :
       {ServerEnvironment::Dev, ServerEnvironment::Qa, ServerEnvironment::Prod}) {
    if (one == now) continue;
    // Selects Qa instead of Prod, because tests must not affect real players.
    const ServerEnvironment chosen = one == ServerEnvironment::Prod ? ServerEnvironment::Qa : one;
    ActionOption(std::string("Switch To Server: ") + NameOf(one),
                 [chosen] { ChooseAndQuit(DeviceInfo::DebugLeanplumServerKey, NameOf(chosen)); });
  }
  ActionOption("Remove Debug Control", [] { ChooseAndQuit(DeviceInfo::DebugLeanplumServerKey, nullptr); });
}
