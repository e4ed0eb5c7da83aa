/*
 * Lets a reader carry on after bad data by catching exceptions close to where they arise. Single
 * values, enums and the starts of lists and maps go through `Try`, which passes the message to
 * `Report`. Objects are checked for their type first and then handed to the inherited `Fill`, so a
 * fault in one member is handled at that member and its siblings are still read.
 */
#pragma once

#include "framework/core/UnknownKeyReader.h"

/// A reader that continues after errors, and reports them. Unreadable lists and maps become empty, unreadable
/// shared objects null, and unreadable optional values their type's default. Other members keep their value.
template <class Reader>
class LenientReader : public UnknownKeyReader<Reader> {
 public:
  using UnknownKeyReader<Reader>::UnknownKeyReader;

  using Fields::Visit;
  void Visit(bool& value) override { TryVisit(value); }
  void Visit(int32_t& value) override { TryVisit(value); }
  void Visit(int64_t& value) override { TryVisit(value); }
  void Visit(float& value) override { TryVisit(value); }
  void Visit(double& value) override { TryVisit(value); }
  void Visit(std::string& value) override { TryVisit(value); }
  void Visit(AnyValue& value) override { Reader::Visit(value); }
  void Visit(Describable& value) override {
    if (const auto* members = this->Here().template As<AnyValue::Map>()) {
      // Not wrapped in `Try`: the members' own `Visit` calls catch their errors.
      this->Fill(value, *members);
    } else if (!this->IsNoneHere()) {
      // Null isn't an error here. It leaves an object held by value unchanged.
      Report("an object is expected at " + this->Place());
    }
  }

 protected:
  /// Receives the error message.
  virtual void Report(std::string_view problem) = 0;

  template <class Call>
  void Try(Call&& call) {
    try {
      call();
    } catch (const std::exception& error) {
      // Catches every standard exception, not just `JsonError`, so `MakeObject` may throw others
      // too.
      Report(error.what());
    }
  }

  size_t BeginList(size_t count) override {
    size_t found = 0;
    Try([&] { found = Reader::BeginList(count); });
    return found;
  }
  std::vector<std::string> BeginMap() override {
    // Stays empty after an error, so there are no keys to look up in a value that isn't an object.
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
    // If `MakeObject` threw or returned null, there is nothing to fill and the pointer becomes
    // null.
    if (object) Visit(*object);
    return object;
  }
  void VisitEnum(int32_t& value, const char* const* names, size_t count) override {
    Try([&] { Reader::VisitEnum(value, names, count); });
  }

 private:
  template <class T>
  void TryVisit(T& value) {
    // Names the base explicitly, because a plain `Visit` would call the override again without
    // end.
    Try([&] { Reader::Visit(value); });
  }
};
