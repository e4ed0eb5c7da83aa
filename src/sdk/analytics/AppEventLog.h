#pragma once

#include <filesystem>
#include <optional>

#include "sdk/recorder/Recorder.h"

/// Client of the social network's event log. Records events on the device. Main thread only.
class AppEventLog {
 public:
  explicit AppEventLog(std::filesystem::path file) : _records(std::move(file)) {}

  /// Reports that the player has opened or resumed the game.
  void ActivateApp() { _records.Write("activation", {}); }
  void LogAppEvent(const std::string& name, std::optional<double> value = std::nullopt,
                   const AnyValue::Map& parameters = {}) {
    AnyValue::Map data{{"event", name}, {"parameters", parameters}};
    if (value) data.Set("value", *value);
    _records.Write("event", data);
  }
  void LogPurchase(double amount, const std::string& currency) {
    _records.Write("purchase", {{"amount", amount}, {"currency", currency}});
  }

 private:
  Recorder _records;
};
