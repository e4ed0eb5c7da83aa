#pragma once

#include "framework/core/ForgivingReader.h"

/// Fills objects from what designers write. Each fault is logged with its place and leaves the member as it
/// was, and so does a setting that no member has; nothing throws.
class SettingsReader : public ForgivingReader<JsonReader> {
 public:
  /// The place stands in front of each message: the file and what else helps to find the fault.
  SettingsReader(const AnyValue& value, std::string place)
      : ForgivingReader(value), _where(std::move(place)) {}

  void Read(Describable& object) { Visit(object); }

 protected:
  void ReportHere(std::string_view problem);

 private:
  void Report(std::string_view problem) override;
  void FoundUnknown(Describable& object, AnyValue::Map members) override;
  void ReportMissing(std::string_view key) override;

  std::string _where;
};

/// Fills an object from the text of a data file. False, with a logged line, when the text is no JSON.
bool ReadSettings(const std::string& file, const std::string& text, Describable& into);
