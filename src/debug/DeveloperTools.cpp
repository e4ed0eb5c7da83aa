/*
 * Connects the debug tools to the engine in stages. The data folder goes into the options before
 * an engine exists; later the server choices are copied from the device preferences and the
 * component classes are registered. The log level and the automatic player are separate steps that
 * work on the finished engine.
 */
#include "debug/DeveloperTools.h"

#include <algorithm>

#include "context/DeviceInfo.h"
#include "debug/DebugLevelPopupComponentView.h"
#include "debug/DynamicDifficultyExtensionView.h"
#include "debug/LazyAiPlayer.h"
#include "debug/menu/DebugPopup.h"
#include "debug/menu/DebugScenes.h"
#include "debug/menu/LogConsole.h"
#include "debug/menu/PersistantDebugOverlay.h"
#include "debug/panels/DebugMenuPanel.h"
#include "debug/panels/DeliveriesDebugPanel.h"
#include "debug/panels/GeneralDebuggingOptionsPanel.h"
#include "debug/panels/SelectorPanels.h"
#include "debug/panels/SocialDebugPanels.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/resources/DebugLoggingUtil.h"
#include "services/adapters/ServiceKeys.h"

namespace {

/// Returns -1 if no environment is set.
int ReadEnvironment(Engine& engine, const char* key) {
  // The position of a name is used as the enum's value, so the names have to be in the order of
  // the values, without gaps. A name that isn't listed gives -1 too.
  const auto& names = EnumNames<ServerEnvironment>::Names;
  const std::string name = engine.GetPreferences().GetText(key);
  const auto found = std::ranges::find(names, name);
  return found == std::end(names) ? -1 : static_cast<int>(found - std::begin(names));
}

}  // namespace

void DeveloperTools::AddData(EngineOptions& options) {
  // The ending is appended to the path itself: "game/data" gives "game/data-debug", a sibling and
  // not a subfolder.
  options.ExtraDataFolders.push_back(options.DataFolder + DataEnding);
}

void DeveloperTools::Add(Engine& engine) {
  DeviceInfo::DebugEnvironment = ReadEnvironment(engine, DeviceInfo::DebugGameServerKey);
  DeviceInfo::DebugLeanplumEnvironment = ReadEnvironment(engine, DeviceInfo::DebugLeanplumServerKey);
  ComponentClasses& classes = engine.GetClasses();
  classes.Add<DebugCellView>();
  classes.Add<DebugContentWindow>();
  classes.Add<DebugPageButton>();
  classes.Add<DebugLevelPopupComponentView>();
  classes.Add<DebugPopup>();
  classes.Add<DebugSceneExit>();
  classes.Add<DebugScrollablePanel>();
  classes.Add<DeliveriesDebugPanel>();
  classes.Add<DynamicDifficultyExtensionView>();
  classes.Add<EmptySceneController>();
  classes.Add<FacebookDebugPanel>();
  classes.Add<FeedShare>();
  classes.Add<GeneralDebuggingOptionsPanel>();
  classes.Add<LatestCascadeResultItem>();
  classes.Add<LatestCascadeResultWindow>();
  classes.Add<LazyAiButton>();
  classes.Add<LazyAiPlayer>();
  classes.Add<LogConsole>();
  classes.Add<NotificationsDebugPanel>();
  classes.Add<PersistantDebugOverlay>();
  classes.Add<ReviewDebugPanel>();
  classes.Add<TierListWindow>();
  classes.Add<UniverseSelectorPanel>();
}

void DeveloperTools::RestoreLogLevel(Engine& engine) {
  // The default of -1 fails the range check, as does a number beyond `Off`, so the current log
  // level stays in both cases.
  const int level = engine.GetPreferences().GetInt(LogLevelKey, -1);
  if (level >= 0 && level <= static_cast<int>(LogLevel::Off))
    DebugLoggingUtil::SetLogLevel(static_cast<LogLevel>(level));
}

void DeveloperTools::PlayByItself(Engine& engine) {
  // Has no effect while an automatic player exists, because `Generate` returns early.
  LazyAiPlayer::Generate(engine);
}
