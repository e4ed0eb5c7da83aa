#pragma once

#include "framework/core/Json.h"

/// Fills objects from what designers write. Each fault is logged with its place and leaves the member as it
/// was, and so does a setting that no member has; nothing throws.
class SettingsReader : public JsonReader {
 public:
  /// The place stands in front of each message: the file and what else helps to find the fault.
  SettingsReader(const AnyValue& value, std::string place) : JsonReader(value), _where(std::move(place)) {}

  void Read(Describable& object) { Visit(object); }

  using Fields::Visit;
  void Visit(bool& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(int32_t& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(int64_t& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(float& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(double& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(std::string& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(AnyValue& value) override { JsonReader::Visit(value); }
  void Visit(Describable& value) override;

 protected:
  void Report(std::string_view problem) const;

  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override;
  void ReportMissing(std::string_view key) override;
  size_t BeginList(size_t count) override;
  std::vector<std::string> BeginMap() override;
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override;
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override;

 private:
  template <class Call>
  void Try(Call&& call) const {
    try {
      call();
    } catch (const JsonError& error) {
      Log(error.what());
    }
  }
  void Log(std::string_view text) const;

  std::string _where;
  /// For each object being read, the settings that a member took.
  std::vector<std::vector<std::string>> _known;
};

/// Fills an object from the text of a data file. False, with a logged line, when the text is no JSON.
bool ReadSettings(const std::string& file, const std::string& text, Describable& into);
