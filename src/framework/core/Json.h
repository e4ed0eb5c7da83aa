#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "framework/core/Fields.h"

/// Invalid JSON, or values that don't fit the object to read.
class JsonError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Throws a `JsonError` unless the text is exactly one valid value with limited nesting.
AnyValue ParseJson(std::string_view text);

/// Reads described objects from a parsed value. Keys are matched exactly, or else ignoring case. Unknown keys
/// are ignored. Null clears texts, lists, maps, optional values and shared objects, but doesn't change
/// numbers, bools, enums and objects held by value. Values of the wrong type throw a `JsonError` with their
/// position.
class JsonReader : public Fields {
 public:
  /// value must outlive the reader.
  explicit JsonReader(const AnyValue& value) : _at{&value} {}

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
  /// Creates the object for a shared pointer; the reader fills it afterwards. If the result is null, the
  /// pointer becomes null. By default, creates the declared class. Override it to select the class by the
  /// data.
  virtual std::shared_ptr<Describable> MakeObject(const DeclaredClass& declared, const AnyValue::Map& data);
  [[noreturn]] void Fail(std::string_view problem) const;
  const AnyValue& Here() const { return *_at.back(); }
  /// For example "/Grants/0/Id".
  std::string Place() const;

  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override;
  void LeaveField() override;
  size_t BeginList(size_t count) override;
  void EnterItem(size_t index) override;
  void LeaveItem() override { LeaveField(); }
  void EndList() override {}
  std::vector<std::string> BeginMap() override;
  void EndMap() override {}
  bool IsNoneHere() const override { return _at.back()->IsNone(); }
  void WriteNone() override {}
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override;
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override;

 private:
  int64_t WholeNumber(int64_t low, int64_t high) const;
  double Number() const;

  std::vector<const AnyValue*> _at;
  std::vector<std::string> _path;
};

/// Format of a `JsonWriter`.
struct JsonStyle {
  bool IsIndented = false;
  /// Omits all members without a value, whatever their `FieldRule`.
  bool OmitsNone = false;
};

/// Writes described objects as JSON, with the members in the order of `Describe`.
class JsonWriter : public Fields {
 public:
  explicit JsonWriter(JsonStyle style = {}) : _style(style) {}
  const std::string& Text() const& { return _text; }
  std::string Text() && { return std::move(_text); }

  bool IsReading() const override { return false; }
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
  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override;
  void LeaveField() override {}
  size_t BeginList(size_t count) override;
  void EnterItem(size_t index) override { Separate(); }
  void LeaveItem() override {}
  void EndList() override { Close(']'); }
  std::vector<std::string> BeginMap() override;
  void EndMap() override { Close('}'); }
  bool IsNoneHere() const override { return false; }
  void WriteNone() override { _text += "null"; }
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override { return nullptr; }
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override;

 private:
  void Open(char bracket);
  void Separate();
  void Close(char bracket);
  void WriteText(std::string_view text);

  JsonStyle _style;
  std::string _text;
  size_t _depth = 0;
  bool _isFirst = true;
};

/// Returns the JSON text of any type that `Fields` supports.
template <class T>
std::string WriteJson(const T& value, JsonStyle style = {}) {
  JsonWriter writer(style);
  // `Describe` isn't const because it is also used for reading. Writers don't change the object.
  writer.Visit(const_cast<T&>(value));
  return std::move(writer).Text();
}
