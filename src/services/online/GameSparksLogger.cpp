/*
 * Turns logged errors into reports for the back end. `Write` collects the time, text and stack on
 * the thread that logs, then posts the payload to the main thread, where `Send` adds the player
 * and version and puts it into the queue of `BackgroundReports`. The target is registered for as
 * long as the `GameSparksLogger` exists.
 */
#include "services/online/GameSparksLogger.h"

#include "context/Debugging.h"
#include "context/DeviceInfo.h"
#include "framework/core/Services.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/Clock.h"
#include "framework/values/IgnoredErrorConfiguration.h"
#include "meta/account/AccountManager.h"
#include "meta/player/PlayerData.h"
#include "sdk/crash/CrashReporter.h"
#include "services/online/GameSparksService.h"

namespace {

// Looks the services up when the posted action runs, since they may not exist at that time.
// Without them or a player, the report is dropped.
void Send(GamesparksPayload payload) {
  const auto* account = Services::Get<AccountManager>();
  auto* service = Services::Get<GameSparksService>();
  if (!service || !account || !account->PlayerData) return;
  payload.version = DeviceInfo::GetVersion();
  payload.gamesparksId = service->UserId();
  payload.quillbayId = account->PlayerData->QuillbayId.value_or("");
  payload.serverEnvironment = DeviceInfo::GetServerEnvironmentName();
  // The user name is left out, because it would be the player's real name.
  service->Reports.SendClientLog(payload);
}

}  // namespace

void GameSparksTarget::Write(LogLevel level, const std::string& logger, std::string_view text) {
  // Comes first, so that no stack is collected for lines that aren't reported.
  if (!GameSparksLogger::ShouldSend(text, level)) return;
  GamesparksPayload payload;
  payload.ts = Clock::GetTime();
  // The logger "Shop" and the text "no price" give "Shop|no price".
  payload.message = logger + "|" + std::string(text);
  // Taken before the change of threads, while the logging call is still on the stack.
  payload.stack = CrashReporter::Stack();
  payload.level = level == LogLevel::Error ? "ERROR" : "EXCEPTION";
  ThreadUtil::ExecuteOnMainThread([payload] { Send(payload); });
}

GameSparksLogger::GameSparksLogger() {
  LogControl::AddTarget(_target);
}

GameSparksLogger::~GameSparksLogger() {
  LogControl::RemoveTarget(_target);
}

bool GameSparksLogger::ShouldSend(std::string_view message, LogLevel level) {
  using Debugging = KQConstants::Debugging;
  return level >= LogLevel::Error && !IgnoredErrorConfiguration::ShouldIgnoreError(message) &&
         !Debugging::IsUsingPersistantOption(Debugging::DisableClientLogsToGS);
}
