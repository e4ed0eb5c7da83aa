#pragma once

#include <nlohmann/json.hpp>

#include "framework/core/Fields.h"

// Only for .cpp files: the way from templates and other engine data to described members and back.

using Json = nlohmann::ordered_json;

/// Fills described members from engine data. What doesn't fit is reported with its place and leaves the
/// member as it was, and so is a key that no member has.
class JsonReader : public Fields {
 public:
  /// The place stands in front of each message: the file and what else helps to find the fault.
  JsonReader(const Json& top, std::string place) : _place(std::move(place)) {
    _stack.push_back({&top, {}, 0, {}});
  }

  /// The members of the object at the top.
  void Read(Describable& object) { Visit(object); }

  bool IsReading() const override { return true; }
  using Fields::Visit;
  void Visit(bool& value) override;
  void Visit(int32_t& value) override;
  void Visit(int64_t& value) override;
  void Visit(float& value) override;
  void Visit(double& value) override;
  void Visit(std::string& value) override;
  void Visit(AnyValue& value) override;
  void Visit(Describable& value) override;

 protected:
  const Json& Here() const { return *_stack.back().Value; }
  void Complain(std::string_view what) const;

  bool EnterField(std::string_view key, bool isOmitted) override;
  void LeaveField() override { _stack.pop_back(); }
  void ReportMissing(std::string_view key) override;
  size_t BeginList(size_t count) override;
  void EnterItem(size_t index) override;
  void LeaveItem() override { _stack.pop_back(); }
  void EndList() override {}
  std::vector<std::string> BeginMap() override;
  void EndMap() override {}
  bool IsNoneHere() const override { return Here().is_null(); }
  void WriteNone() override {}
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override;
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override;

 private:
  struct Level {
    const Json* Value;
    std::string Key;
    size_t Index;
    std::vector<std::string_view> Used;
  };
  std::string _place;
  std::vector<Level> _stack;
};

/// Writes described members as engine data.
class JsonWriter : public Fields {
 public:
  explicit JsonWriter(Json& top) { _stack.push_back(&top); }
  void Write(Describable& object) { Visit(object); }

  bool IsReading() const override { return false; }
  using Fields::Visit;
  void Visit(bool& value) override { Here() = value; }
  void Visit(int32_t& value) override { Here() = value; }
  void Visit(int64_t& value) override { Here() = value; }
  void Visit(float& value) override { Here() = value; }
  void Visit(double& value) override { Here() = value; }
  void Visit(std::string& value) override { Here() = value; }
  void Visit(AnyValue& value) override;
  void Visit(Describable& value) override;

 protected:
  Json& Here() { return *_stack.back(); }
  bool EnterField(std::string_view key, bool isOmitted) override;
  void LeaveField() override { _stack.pop_back(); }
  size_t BeginList(size_t count) override;
  void EnterItem(size_t index) override;
  void LeaveItem() override { _stack.pop_back(); }
  void EndList() override {}
  std::vector<std::string> BeginMap() override;
  void EndMap() override {}
  bool IsNoneHere() const override { return false; }
  void WriteNone() override { Here() = nullptr; }
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override { return nullptr; }
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override;

 private:
  std::vector<Json*> _stack;
};

/// Parses the text; comments are allowed. Null after a logged line with file, line and column.
std::optional<Json> ParseJson(const std::string& file, const std::string& text);
AnyValue ToAnyValue(const Json& json);
Json ToJson(const AnyValue& value);
