#pragma once

#include "framework/profiles/ProfileParser.h"

/// Reads what is kept for the player. A member that can't be read keeps the value that it was made with, and
/// the log says which; all others are read. What only a newer version knows stays with its object.
class SavedDataReader : public ProfileReader {
 public:
  using ProfileReader::ProfileReader;
  /// Everything could be read.
  bool IsWhole() const { return _isWhole; }

  using Fields::Visit;
  void Visit(bool& value) override {
    Try([&] { JsonReader::Visit(value); });
  }
  void Visit(int32_t& value) override { VisitNumber(value); }
  void Visit(int64_t& value) override { VisitNumber(value); }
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
  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override;
  size_t BeginList(size_t count) override;
  std::vector<std::string> BeginMap() override;
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override;
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override;

 private:
  template <class Call>
  void Try(Call&& call) {
    try {
      call();
    } catch (const std::exception& error) {
      Report(error.what());
    }
  }
  /// Takes a text that holds the number, too.
  template <class T>
  void VisitNumber(T& value);
  void Report(std::string_view problem);

  bool _isWhole = true;
  /// For each object being read, the values that its members took.
  std::vector<std::vector<const AnyValue*>> _taken;
};
