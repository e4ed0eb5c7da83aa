/*
 * Appends each event as one JSON line with its time, provider id, name and parameters. The file is
 * opened and closed again on every call.
 */
#include "framework/analytics/JsonLinesAnalyticsProvider.h"

#include <filesystem>
#include <fstream>

#include "framework/core/Json.h"
#include "framework/core/Log.h"
#include "framework/values/TimeUtils.h"

namespace {
const Logger logger("JsonLinesAnalyticsProvider");
}

void JsonLinesAnalyticsProvider::Send(const std::string& eventName, const AnalyticsParameters& parameters,
                                      double value, const AnalyticsInput& originalInput) {
  AnyValue::Map line;
  line.Set("time", TimeUtils::GetTimeNowInMilliseconds());
  line.Set("provider", _id);
  line.Set("event", eventName);
  if (value != 0) line.Set("value", value);
  line.Set("parameters", parameters);
  std::error_code error;
  // The error code keeps a file system failure from throwing here; a file that can't be opened
  // then shows in the check of `flush` below.
  std::filesystem::create_directories(std::filesystem::path(_file).parent_path(), error);
  std::ofstream out(_file, std::ios::app);
  out << WriteJson(AnyValue(line)) << '\n';
  if (!out.flush()) logger.Warn("can't write the event {0} to {1}", eventName, _file);
}
