#pragma once

#include <string>

#include "framework/analytics/AnalyticsEventService.h"

/// Writes the events it receives to a file, one JSON object a line.
class JsonLinesAnalyticsProvider : public IAnalyticsEventProvider {
 public:
  JsonLinesAnalyticsProvider(std::string id, std::string file) : _id(std::move(id)), _file(std::move(file)) {}

  std::string GetId() const override { return _id; }
  void Send(const std::string& eventName, const AnalyticsParameters& parameters, double value,
            const AnalyticsInput& originalInput) override;

 private:
  std::string _id;
  std::string _file;
};
