/*
 * Reads described objects while turning each fault into a report, so that one bad member doesn't
 * stop the rest. The overrides run the base reader's work inside `Try`, or check the type
 * themselves before they descend. For each object, `Visit` opens a list in `_taken`, `EnterField`
 * adds the values that members claim, and whatever remains unclaimed goes to `FoundUnknown`.
 */
#pragma once

#include <algorithm>

#include "framework/core/Json.h"

/// A reader that goes on after a fault: it reports it, and leaves the member as it was. Each object also
/// tells which of its data no member took.
template <class Reader>
class ForgivingReader : public Reader {
 public:
  using Reader::Reader;

  using Fields::Visit;
  void Visit(bool& value) override { TryVisit(value); }
  void Visit(int32_t& value) override { TryVisit(value); }
  void Visit(int64_t& value) override { TryVisit(value); }
  void Visit(float& value) override { TryVisit(value); }
  void Visit(double& value) override { TryVisit(value); }
  void Visit(std::string& value) override { TryVisit(value); }
  // Needs no `Try`, because a value of any type fits.
  void Visit(AnyValue& value) override { Reader::Visit(value); }
  void Visit(Describable& value) override {
    const auto* members = this->Here().template As<AnyValue::Map>();
    if (!members) {
      if (!this->Here().IsNone()) Report("an object is expected at " + this->Place());
      return;
    }
    // Nested objects add their own list on top, so the last list belongs to the object being
    // described.
    _taken.emplace_back();
    value.Describe(*this);
    const auto taken = std::move(_taken.back());
    _taken.pop_back();
    AnyValue::Map unknown;
    for (const auto& [key, member] : *members) {
      // Compares addresses, not keys, because a member may have been matched ignoring case. If
      // "ID" was taken for "Id", the key differs but the address is the same.
      if (std::ranges::find(taken, &member) == taken.end()) unknown.Set(key, member);
    }
    if (!unknown.empty()) FoundUnknown(value, std::move(unknown));
  }

 protected:
  /// What is wrong, and at which place.
  virtual void Report(std::string_view problem) = 0;
  virtual void FoundUnknown(Describable& object, AnyValue::Map members) = 0;

  template <class Call>
  void Try(Call&& call) {
    try {
      call();
    } catch (const std::exception& error) {
      Report(error.what());
    }
  }

  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override {
    if (!Reader::EnterField(key, rule, isNone)) return false;
    // The base has already entered the member, so `Here` is its value and no longer the object.
    if (!_taken.empty()) _taken.back().push_back(&this->Here());
    return true;
  }
  size_t BeginList(size_t count) override {
    // Stays 0 if the base throws, so a value that isn't a list has no items to enter.
    size_t found = 0;
    Try([&] { found = Reader::BeginList(count); });
    return found;
  }
  std::vector<std::string> BeginMap() override {
    std::vector<std::string> keys;
    Try([&] { keys = Reader::BeginMap(); });
    return keys;
  }
  std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) override {
    if (this->IsNoneHere()) return nullptr;
    std::shared_ptr<Describable> object;
    if (const auto* data = this->Here().template As<AnyValue::Map>()) {
      Try([&] { object = this->MakeObject(declared, *data); });
    } else {
      Report("an object is expected at " + this->Place());
    }
    // Outside the `Try`, because `Visit` reports faults itself. The object is kept even if some
    // members fail.
    if (object) Visit(*object);
    return object;
  }
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override {
    Try([&] { Reader::VisitEnum(value, names, count); });
  }

 private:
  template <class T>
  void TryVisit(T& value) {
    Try([&] { Reader::Visit(value); });
  }

  /// For each object being read, the values that its members took.
  std::vector<std::vector<const AnyValue*>> _taken;
};
