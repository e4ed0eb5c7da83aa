/*
 * Turns an object into a tree of `AnyValue` by walking through its described members. `_at` is a
 * stack of pointers to the values being filled, and its last one receives the next write. Entering
 * a field or item adds a new value to the map or list there and pushes it, and leaving pops it, so
 * the calls must be paired.
 */
#pragma once

#include "framework/core/Fields.h"

/// Stores the described members of an object in memory, for copying it.
class SettingsWriter : public Fields {
 public:
  explicit SettingsWriter(AnyValue& into) : _at{&into} {}
  void Write(Describable& object) { Visit(object); }

  bool IsReading() const override { return false; }
  using Fields::Visit;
  void Visit(bool& value) override { Here() = value; }
  void Visit(int32_t& value) override { Here() = value; }
  void Visit(int64_t& value) override { Here() = value; }
  void Visit(float& value) override { Here() = double{value}; }
  void Visit(double& value) override { Here() = value; }
  void Visit(std::string& value) override { Here() = value; }
  void Visit(AnyValue& value) override { Here() = value; }
  void Visit(Describable& value) override {
    // Must come before `Describe`, because `EnterField` expects a map here and `std::get` throws
    // for other content.
    Here() = AnyValue::Map();
    value.Describe(*this);
  }

 protected:
  AnyValue& Here() { return *_at.back(); }
  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override {
    // Returns before the push, so an omitted field leaves neither a key nor a stack entry.
    if (rule == FieldRule::OmitNone && isNone) return false;
    // Only the innermost value grows, so the pointers to the outer ones stay valid.
    _at.push_back(&std::get<AnyValue::Map>(Here().Value)[std::string(key)]);
    return true;
  }
  void LeaveField() override { _at.pop_back(); }
  size_t BeginList(size_t count) override {
    Here() = AnyValue::List();
    return count;
  }
  // Growing the list may move its earlier items, which is harmless because `LeaveItem` has already
  // popped their pointers.
  void EnterItem(size_t) override { _at.push_back(&std::get<AnyValue::List>(Here().Value).emplace_back()); }
  void LeaveItem() override { _at.pop_back(); }
  void EndList() override {}
  std::vector<std::string> BeginMap() override {
    Here() = AnyValue::Map();
    return {};
  }
  void EndMap() override {}
  bool IsNoneHere() const override { return false; }
  void WriteNone() override { Here() = AnyValue(); }
  std::shared_ptr<Describable> ReadObject(const DeclaredClass&) override { return nullptr; }
  // Stores the number of the enum value and ignores the names.
  void VisitEnum(int32_t& value, const char* const*, size_t) override { Visit(value); }

 private:
  std::vector<AnyValue*> _at;
};
