#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/threading/AsyncSeries.h"

class IDataStore;

struct DayRetentionAnalytics {
  struct Events {
    static constexpr const char* FirstDay = "day_first";
    static constexpr const char* SeventhDay = "day_seventh";
    static constexpr const char* FourteenthDay = "day_fourteenth";
    static constexpr const char* ThirtyDay = "day_thirty";
    static std::vector<std::string> Export() { return {FirstDay, SeventhDay, FourteenthDay, ThirtyDay}; }
  };
};

/// When this player first started the game, and which of the events were sent since.
class DayRetentionData : public Describable {
 public:
  int64_t StartTime = 0;
  OrderedMap<std::string, bool> HasBeenSentByEventKey;

  void Describe(Fields& fields) override {
    fields("StartTime", StartTime);
    fields("HasBeenSentByEventKey", HasBeenSentByEventKey);
  }
};

class IDayRetentionEventsAnalyticsDataStore {
 public:
  virtual ~IDayRetentionEventsAnalyticsDataStore() = default;
  virtual void SaveDayRetentionData(const std::shared_ptr<DayRetentionData>& dayRetentionData) = 0;
  /// Calls back on the main thread, with null when nothing is stored.
  virtual void LoadDayRetentionData(std::function<void(std::shared_ptr<DayRetentionData>)> callback) = 0;
};

/// Keeps the data as one entry of a key-value store.
class BaseDayRetentionAnalyticsDataStore : public IDayRetentionEventsAnalyticsDataStore {
 public:
  void SaveDayRetentionData(const std::shared_ptr<DayRetentionData>& dayRetentionData) override;
  void LoadDayRetentionData(std::function<void(std::shared_ptr<DayRetentionData>)> callback) override;

 protected:
  virtual IDataStore& DataStore() = 0;
  virtual std::string AnalyticsDataKey() = 0;
};

/// Sends one event each on the 1st, 7th, 14th and 30th day after the first launch, if the game is opened that
/// day. Owned by the application context.
class DayRetentionEventsAnalyticsService : public IAsyncInitializable {
 public:
  explicit DayRetentionEventsAnalyticsService(
      std::shared_ptr<IDayRetentionEventsAnalyticsDataStore> dataStore);
  ~DayRetentionEventsAnalyticsService() override;

  /// Calls back at once; the data arrives later.
  void AsyncInitialize(std::function<void()> callback) override;
  /// To be called again whenever the game is resumed.
  void SendDayRetentionEventsWhereApplicable();

  int64_t StartTime() const { return _data ? _data->StartTime : 0; }
  /// Empty for a day without an event.
  static std::string GetDayRetentionEventKey(int day);
  bool ShouldSendDayEvent(int day);

 private:
  void UseData(std::shared_ptr<DayRetentionData> data);
  void SendDayRetentionEvent(int day);

  std::shared_ptr<IDayRetentionEventsAnalyticsDataStore> _dataStore;
  std::shared_ptr<DayRetentionData> _data;
  /// Tells a late answer of the store whether this still lives.
  std::shared_ptr<bool> _life = std::make_shared<bool>(true);
};
