/*
 * Schedules desktop notifications for the time when the player is away. A pause or the end of the
 * game leads to ScheduleAll, while the start and each return lead to CancelAll. Timed entries, the
 * delivery warning and the refilled hearts all pass through Schedule, which picks a text and
 * records the key in _ids; KeepIds then writes that list to the preferences. Hearts have a fixed
 * key, the timed entries take the numbers after it, and the warning takes the next one.
 */
#include "services/social/LocalNotifications.h"

#include <spdlog/fmt/chrono.h>
#include <spdlog/fmt/ranges.h>

#include "context/ApplicationContext.h"
#include "context/OSNotification.h"
#include "engine/core/Engine.h"
#include "engine/platform/Preferences.h"
#include "framework/core/Log.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/values/GlobalRandomManager.h"
#include "framework/values/TimeUtils.h"
#include "meta/player/LivesModule.h"
#include "meta/player/PlayerManager.h"
#include "sdk/notifications/DesktopNotifications.h"

namespace {

const Logger logger("LocalNotifications");
constexpr int64_t MillisecondsInAnHour = 60 * TimeUtils::MILLISECONDS_IN_A_MIN;
/// Milliseconds. Prevents a delivery warning immediately after the player has left.
constexpr int64_t ShortestDelay = 10000;

void KeepIds(const std::vector<std::string>& ids) {
  Preferences& device = Engine::Current().GetPreferences();
  device.SetText(LocalNotifications::IdsKey, fmt::format("{}", fmt::join(ids, ",")));
  device.Save();
}

}  // namespace

void LocalNotificationEntry::Describe(Fields& fields) {
  fields("DelayInHours", DelayInHours);
  fields("TextOptions", TextOptions);
}

void LocalNotificationsProfile::Describe(Fields& fields) {
  LiveOpsVariableProfile::Describe(fields);
  fields("Schedule", Schedule);
  fields("HeartsRefilledTextOptions", HeartsRefilledTextOptions);
  fields("DeliveryWarningTextOptions", DeliveryWarningTextOptions);
  fields("DeliveryWarningTimeSeconds", DeliveryWarningTimeSeconds);
}

// The count is read here, before InitializeService cancels the notifications.
LocalNotifications::LocalNotifications(DesktopNotifications& desktop, PlayerManager& player)
    : _desktop(desktop), _player(player), _wasNoticed(desktop.NotificationCount() > 0) {}

void LocalNotifications::InitializeService() {
  CancelAll();
  _pauses = ApplicationLifecycle::ApplicationPauseListeners.Listen(
      [this](bool isPaused) { isPaused ? ScheduleAll() : CancelAll(); });
  // Headless runs don't schedule notifications when they end.
  if (Engine::Current().Options().IsHeadless) return;
  _quit = ApplicationLifecycle::ApplicationQuitListeners.Listen([this] {
    // A pause before the end has already scheduled everything, which shows in the filled list.
    // Scheduling again would enter each key twice.
    if (_ids.empty()) ScheduleAll();
  });
}

bool LocalNotifications::CheckPermission() const {
  // Without a context, consent doesn't count as revoked, and the other conditions decide.
  const auto* context = ApplicationContext::Instance();
  return IsOn && !(context && context->IsConsentRevoked) &&
         OSNotification::GetPermission() == NotificationPermission::ACCEPTED && _desktop.CheckPermission();
}

int LocalNotifications::NotificationCount() const {
  return _desktop.NotificationCount();
}

void LocalNotifications::ScheduleAll() {
  if (!CheckPermission()) return;
  ScheduleTimed();
  ScheduleHearts();
  // Written once after both calls, so the stored list is complete.
  KeepIds(_ids);
}

void LocalNotifications::CancelAll() {
  logger.Debug("CancelAll");
  _desktop.CancelAll();
  _ids.clear();
  KeepIds(_ids);
}

void LocalNotifications::ScheduleTimed() {
  int key = HeartsKey + 1;
  for (const LocalNotificationEntry& entry : _config->Schedule) {
    // The debug delay is multiplied by the key, so that notifications arrive one after another:
    // with 5 seconds, key 3 is due after 15000 milliseconds.
    const int64_t delay = DebugDelaySeconds > 0 ? int64_t{1000} * DebugDelaySeconds * key
                                                : entry.DelayInHours * MillisecondsInAnHour;
    Schedule(key++, entry.TextOptions, delay);
  }
  ScheduleDeliveryWarning(key);
}

void LocalNotifications::ScheduleHearts() {
  const int64_t seconds = _player.LivesModule.SecondsLeftToFullHearts();
  // Nothing is announced if the hearts are already full.
  if (seconds > 0) Schedule(HeartsKey, _config->HeartsRefilledTextOptions, seconds * 1000);
}

void LocalNotifications::ScheduleDeliveryWarning(int key) {
  if (DebugDelaySeconds > 0)
    return Schedule(key, _config->DeliveryWarningTextOptions, int64_t{1000} * DebugDelaySeconds * key);
  // Without GetDeliveryEnd the end is 0, so the remaining time is negative and the check below
  // returns.
  const int64_t end = GetDeliveryEnd ? GetDeliveryEnd() : 0;
  const int64_t left = end - TimeUtils::GetTimeNowInMilliseconds();
  if (left <= ShortestDelay) return;
  // Warns the configured time before the end, but not sooner than ShortestDelay. With a warning
  // time of 30 seconds, 60000 milliseconds left give a delay of 30000, while 35000 left would give
  // 5000 and are raised to 10000.
  Schedule(key, _config->DeliveryWarningTextOptions,
           std::max(ShortestDelay, left - _config->DeliveryWarningTimeSeconds * 1000));
}

void LocalNotifications::Schedule(int key, const std::vector<LocalizedText>& options, int64_t delay) {
  if (options.empty()) return;
  logger.Debug("Scheduling notification {0} at {1:%Y-%m-%d %H:%M:%S}", key,
               fmt::gmtime(static_cast<std::time_t>((TimeUtils::GetTimeNowInMilliseconds() + delay) / 1000)));
  // Checked after the first log entry, so the log also shows the time of a skipped notification.
  if (delay <= 0) return logger.Debug("Skipped notification {0} (already passed)", key);
  const auto chosen =
      static_cast<size_t>(GlobalRandomManager::RandNumber(0, static_cast<int>(options.size())));
  _desktop.Schedule(delay, key, LocalizationManager::Instance->Localize(TitleLocKey),
                    options[chosen].GetText());
  _ids.push_back(std::to_string(key));
}
