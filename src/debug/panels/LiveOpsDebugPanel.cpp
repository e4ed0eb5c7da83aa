/*
 * Shows the live events, variables and messages known to the services, and lets test events be
 * started by hand. Test events are read from a list of files, and Start passes a chosen one to
 * LiveOpsManager under its message key. A static switch decides whether it is also displayed at
 * once. The second panel lists downloaded files, with temporary ones kept apart. The rows are
 * snapshots from the last Load.
 */
#include "debug/panels/LiveOpsDebugPanel.h"

#include <algorithm>
#include <filesystem>

#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/Services.h"
#include "framework/profiles/ProfileParser.h"
#include "framework/resources/KQProfileLoader.h"
#include "liveops/events/KQLiveOpsManager.h"
#include "meta/account/AccountManager.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/adapters/MessageListener.h"
#include "services/content/DLCManager.h"
#include "services/downloads/DataRefreshManager.h"

namespace {

constexpr const char* TestFolder = "LiveOps/Tests/";

/// Test events, from `data-debug/LiveOps/Tests/Key.json`.
struct InternalLiveOpsKey : Describable {
  std::vector<std::string> Files;
  void Describe(Fields& fields) override { fields("Files", Files); }
};

// Puts 12 dashes before the text and a chosen number after it. "Leanplum Variables" has 18
// characters, so with 10 dashes after it the heading is 12 + 18 + 10 = 40 wide.
std::string Header(const std::string& text, size_t after) {
  return std::string(12, '-') + text + std::string(after, '-');
}

template <class T>
std::shared_ptr<T> Read(const std::string& name, const char* folder) {
  const auto text = KQProfileLoader::Shared()->Load(name, folder);
  // A file that can't be loaded gives null, which callers use to try another folder or show an
  // error row.
  return text ? ProfileParser::ImportProfile<T>(*text) : nullptr;
}

}  // namespace

void LiveOpsDebugPanel::AddOptions() {
  AddRunning();
  AddMessages();
  AddTestEvents();
}

void LiveOpsDebugPanel::AddRunning() {
  ActionOption("-------------Active Events--------------");
  for (const LiveOpsEventTracker& event : Services::Need<LiveOpsManager>().GetActiveEvents()) {
    ActionOption(event.Id.Key);
  }
  const auto addVariables = [this](const OrderedMap<std::string, std::string>& variables) {
    for (const auto& [key, value] : variables) {
      // Variables with an empty value are left out.
      if (!value.empty()) ActionOption(key + ": " + value);
    }
  };
  ActionOption("------------Active Variables------------");
  const auto& variables = Services::Need<LiveOpsVariableService>();
  // There may be no last seen variables yet; then only the heading appears.
  if (variables.GetLastSeenVariables()) addVariables(*variables.GetLastSeenVariables());
  ActionOption(Header("Leanplum Variables", 10));
  addVariables(Services::Need<LeanplumGameService>().GetVariableKeys());
}

void LiveOpsDebugPanel::AddMessages() {
  const auto addKeys = [this](const std::vector<LiveOpsInputData>& messages) {
    for (const LiveOpsInputData& message : messages) ActionOption(message.MessageKey);
  };
  const std::string line(40, '-');
  ActionOption(line);
  AccountManager& account = Services::Need<AccountManager>();
  ActionOption(Header("Leanplum Message Queue ", 11));
  addKeys(account.AccountData.LiveOpsQueue.QueuedInputMessages);
  ActionOption(Header("Leanplum Message Delays ", 11));
  addKeys(account.AccountData.LiveOpsQueue.DelayedInputMessages);
  ActionOption(Header("Leanplum Message Log", 11));
  addKeys(MessageListener::MessageLog);
  ActionOption(line);
  ActionOption("debug", [&account] {
    // Goes straight into the account's queue, without LiveOpsManager and without an event cached
    // for the key. The new entry is listed above after the next Load.
    account.AccountData.LiveOpsQueue.QueuedInputMessages.push_back({"broke_broke_broke", ""});
  });
  ActionOption(line);
}

void LiveOpsDebugPanel::AddTestEvents() {
  ActionOption("------------Test Events----------");
  // The switch is static, so it survives closing the page. Start reads it at the tap, so a change
  // also applies to event rows that are already listed.
  DebugToggle(
      "Immediate Trigger", "Realistic Trigger", [] { return _immediateDisplayOfInternalTests; },
      [] { _immediateDisplayOfInternalTests = !_immediateDisplayOfInternalTests; });
  const auto list = Read<InternalLiveOpsKey>("Key", TestFolder);
  // Without a list of test files, the section holds only the switch.
  if (!list) return;
  for (const std::string& file : list->Files) {
    auto event = Read<LiveOpsEventProfile>(file, TestFolder);
    // The list may also contain real events.
    if (!event) event = Read<LiveOpsEventProfile>(file, KQLiveOpsManager::DownloadDirectory);
    if (!event) {
      // An unreadable file gets a row of its own, and the files after it are still listed.
      ActionOption("CAN'T BE READ: " + file);
      continue;
    }
    ActionOption("EVENT: " + file, [file, event] { Start(file, event); });
    for (const std::string& prompt : event->PromptsById.Keys()) {
      const LiveOpsEventIdentifier id(file);
      ActionOption(
          "    IAM: " + prompt,
          [event, id = LiveOpsEventIdentifier(id.EventId, prompt, id.VariantId)] { Start(id.Key, event); });
    }
  }
}

void LiveOpsDebugPanel::Start(const std::string& messageKey,
                              const std::shared_ptr<LiveOpsEventProfile>& event) {
  LiveOpsManager& events = Services::Need<LiveOpsManager>();
  // Cached before the key is queued, so that the event can already be found when the queue is
  // handled.
  events.Cache(LiveOpsEventIdentifier(messageKey), event);
  events.Queue({messageKey, ""});
  // With the realistic trigger the message stays queued, and showing it is left to the usual flow
  // of the game.
  if (!_immediateDisplayOfInternalTests) return;
  events.Flush("");
  DataRefreshManager::UpdateDisplay();
}

void OTAViewerDebugPanel::AddOptions() {
  const auto& downloads = Services::Need<DLCManager>();
  ActionOption("PROMOTION STATUS: " + downloads.GetPromotionStatus());
  const std::string line(32, '-');
  const auto temporary = downloads.ListTempFiles();
  const auto addFile = [this](const std::filesystem::path& path) {
    // Directories are skipped, and only the file name is shown, so files of the same name in
    // different folders look alike.
    if (!std::filesystem::is_directory(path)) ActionOption(path.filename().string());
  };
  ActionOption(line);
  ActionOption("-----------Local Files-----------");
  for (const auto& path : downloads.ListLocalFiles()) {
    // The local list can also contain temporary files; they are left out here because they have
    // their own section below.
    if (std::find(temporary.begin(), temporary.end(), path) == temporary.end()) addFile(path);
  }
  ActionOption(line);
  ActionOption(line);
  ActionOption("-----------Temp Files-----------");
  for (const auto& path : temporary) addFile(path);
}
