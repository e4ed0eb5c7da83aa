#pragma once

#include <algorithm>

#include "framework/core/Json.h"

/// A reader that reports data without a matching member: misspelt keys, and keys of newer versions.
template <class Reader>
class UnknownKeyReader : public Reader {
 public:
  using Reader::Reader;

  using Fields::Visit;
  void Visit(Describable& value) override {
    if (this->IsNoneHere()) return;
    if (const auto* members = this->Here().template As<AnyValue::Map>()) {
      Fill(value, *members);
    } else {
      this->Fail("an object is expected");
    }
  }

 protected:
  virtual void FoundUnknown(Describable& object, AnyValue::Map members) = 0;

  void Fill(Describable& object, const AnyValue::Map& members) {
    _taken.emplace_back();
    object.Describe(*this);
    const auto taken = std::move(_taken.back());
    _taken.pop_back();
    AnyValue::Map unknown;
    for (const auto& [key, member] : members) {
      if (std::ranges::find(taken, &member) == taken.end()) unknown.Set(key, member);
    }
    if (!unknown.empty()) FoundUnknown(object, std::move(unknown));
  }
  bool EnterField(std::string_view key, FieldRule rule, bool isNone) override {
    if (!Reader::EnterField(key, rule, isNone)) return false;
    if (!_taken.empty()) _taken.back().push_back(&this->Here());
    return true;
  }

 private:
  /// For each object being read, the values already read into its members.
  std::vector<std::vector<const AnyValue*>> _taken;
};
