/*
 * Sends an event once when the game runs in the day-long window that starts 1, 7, 14 or 30 days
 * after the stored start time. `AsyncInitialize` requests the stored data, and `UseData` accepts
 * it or creates a new record and then makes the first pass over the days. Later passes come from
 * outside through `SendDayRetentionEventsWhereApplicable` and do nothing until the data is there.
 * Each pass hands the record back to the store, so that the sent flags are kept.
 */
#include "framework/analytics/DayRetentionEventsAnalyticsService.h"

#include <stdexcept>

#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Log.h"
#include "framework/core/SafeInvoke.h"
#include "framework/profiles/JsonHelper.h"
#include "framework/storage/IDataStore.h"
#include "framework/threading/ThreadUtil.h"
#include "framework/values/TimeUtils.h"

namespace {
const Logger logger("DayRetentionEventsAnalyticsService");
}

void BaseDayRetentionAnalyticsDataStore::SaveDayRetentionData(
    const std::shared_ptr<DayRetentionData>& dayRetentionData) {
  if (!dayRetentionData) throw std::invalid_argument("no data to store under " + AnalyticsDataKey());
  DataStore().Set(AnalyticsDataKey(), JsonHelper::SerializeObject(*dayRetentionData));
}

void BaseDayRetentionAnalyticsDataStore::LoadDayRetentionData(
    std::function<void(std::shared_ptr<DayRetentionData>)> callback) {
  ThreadUtil::ExecuteOnMainThread([this, callback = std::move(callback)] {
    // Nothing stored reads as an empty text and is passed on as null, which `UseData` takes as a
    // first launch.
    const std::string text = DataStore().Get(AnalyticsDataKey(), "");
    callback(text.empty() ? nullptr : JsonHelper::DeserializeObject<DayRetentionData>(text));
  });
}

DayRetentionEventsAnalyticsService::DayRetentionEventsAnalyticsService(
    std::shared_ptr<IDayRetentionEventsAnalyticsDataStore> dataStore)
    : _dataStore(std::move(dataStore)) {}

DayRetentionEventsAnalyticsService::~DayRetentionEventsAnalyticsService() {
  *_life = false;
}

void DayRetentionEventsAnalyticsService::AsyncInitialize(std::function<void()> callback) {
  // The callback holds the store, because the load task in `BaseDayRetentionAnalyticsDataStore`
  // uses its plain `this`. The shared `life` flag can be read even after this service is gone, and
  // `UseData` is then skipped.
  _dataStore->LoadDayRetentionData(
      [this, life = _life, store = _dataStore](std::shared_ptr<DayRetentionData> data) {
        if (*life) UseData(std::move(data));
      });
  SafeInvoke(callback);
}

void DayRetentionEventsAnalyticsService::UseData(std::shared_ptr<DayRetentionData> data) {
  if (data) {
    logger.Debug("Saved day retention data loaded");
  } else {
    data = std::make_shared<DayRetentionData>();
    data->StartTime = TimeUtils::GetTimeNowInMilliseconds();
    _dataStore->SaveDayRetentionData(data);
    logger.Debug("New day retention data initialized");
  }
  _data = std::move(data);
  logger.Debug("Day retention data is ready, send retention events");
  SendDayRetentionEventsWhereApplicable();
}

void DayRetentionEventsAnalyticsService::SendDayRetentionEventsWhereApplicable() {
  if (!_data) return;
  for (const int day : {1, 7, 14, 30}) SendDayRetentionEvent(day);
  _dataStore->SaveDayRetentionData(_data);
}

void DayRetentionEventsAnalyticsService::SendDayRetentionEvent(int day) {
  logger.Debug("Attempting to send event for day: {0}", day);
  if (!ShouldSendDayEvent(day)) {
    logger.Debug("Day not in range to be sent: {0}", day);
    return;
  }
  const std::string key = GetDayRetentionEventKey(day);
  AnalyticsEventService::Send(key);
  // Changes only the record in memory; the caller saves it after the loop.
  _data->HasBeenSentByEventKey.Set(key, true);
}

std::string DayRetentionEventsAnalyticsService::GetDayRetentionEventKey(int day) {
  switch (day) {
    case 1:
      return DayRetentionAnalytics::Events::FirstDay;
    case 7:
      return DayRetentionAnalytics::Events::SeventhDay;
    case 14:
      return DayRetentionAnalytics::Events::FourteenthDay;
    case 30:
      return DayRetentionAnalytics::Events::ThirtyDay;
    default:
      return "";
  }
}

bool DayRetentionEventsAnalyticsService::ShouldSendDayEvent(int day) {
  const std::string key = GetDayRetentionEventKey(day);
  if (!_data || key.empty()) return false;
  if (_data->HasBeenSentByEventKey[key]) {
    logger.Debug("Event already sent for day: {0}", day);
    return false;
  }
  // Day 1 covers 24 to 48 hours after the start and day 7 covers 168 to 192, both ends included. A
  // window that passes without a call is not made up for later.
  const int64_t from = _data->StartTime + day * TimeUtils::MILLISECONDS_IN_A_DAY;
  const int64_t now = TimeUtils::GetTimeNowInMilliseconds();
  return from <= now && now <= from + TimeUtils::MILLISECONDS_IN_A_DAY;
}
