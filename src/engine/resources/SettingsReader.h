#pragma once

#include "framework/core/LenientReader.h"

/// Reads objects from content files. Errors and unknown settings are logged with their position, not thrown.
class SettingsReader : public LenientReader<JsonReader> {
 public:
  /// place: prefix of all messages, such as the file.
  SettingsReader(const AnyValue& value, std::string place) : LenientReader(value), _where(std::move(place)) {}

  void Read(Describable& object) { Visit(object); }

 protected:
  void ReportHere(std::string_view problem);

 private:
  void Report(std::string_view problem) override;
  void FoundUnknown(Describable& object, AnyValue::Map members) override;
  void ReportMissing(std::string_view key) override;

  std::string _where;
};

/// Reads an object from the text of a data file. Logs an error and returns false for invalid JSON.
bool ReadSettings(const std::string& file, const std::string& text, Describable& into);
