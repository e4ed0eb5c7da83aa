#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "framework/core/Fields.h"
#include "framework/core/Log.h"
#include "framework/core/MapValue.h"

/// Selects the concrete class of objects when reading a profile. Shared by readers on several threads, so
/// `CreateObject` must be thread-safe.
class BaseProfileConverter {
 public:
  virtual ~BaseProfileConverter() = default;
  virtual const char* Name() const = 0;
  virtual bool Claims(const DeclaredClass& declared) const = 0;
  /// Returns an empty object to be filled from the data. Returns null or throws if no class fits the data.
  virtual std::shared_ptr<Describable> CreateObject(const DeclaredClass& declared,
                                                    const AnyValue::Map& data) const = 0;
  /// All valid values of "ClassId". Empty if the converter also accepts others.
  virtual std::vector<std::string> ListClassIds() const { return {}; }
};

using ConverterList = std::vector<std::shared_ptr<const BaseProfileConverter>>;

/// Base of converters for all members declared as `T` or a subclass.
template <class T>
class ProfileConverter : public BaseProfileConverter {
 public:
  bool Claims(const DeclaredClass& declared) const override { return declared.Is<T>(); }
  std::shared_ptr<Describable> CreateObject(const DeclaredClass& declared,
                                            const AnyValue::Map& data) const final {
    return Create(declared, data);
  }
  virtual std::shared_ptr<T> Create(const DeclaredClass& declared, const AnyValue::Map& data) const = 0;

 protected:
  static std::shared_ptr<T> MakeDeclared(const DeclaredClass& declared) {
    return std::dynamic_pointer_cast<T>(declared.Make());
  }
};

/// Selects the class by "ClassId". An unknown id selects the declared class.
template <class T>
class ClassIdJsonConverter : public ProfileConverter<T> {
 public:
  const char* Name() const override { return "ClassIdJsonConverter"; }

  /// `U` must declare `static constexpr const char* CLASS_ID`.
  template <class U>
  void AddClassIdConverter() {
    AddClassIdConverter<U>(U::CLASS_ID);
  }
  template <class U>
  void AddClassIdConverter(const std::string& classId) {
    _typeMap.Set(
        classId, +[]() -> std::shared_ptr<T> { return std::make_shared<U>(); });
  }

  std::shared_ptr<T> Create(const DeclaredClass& declared, const AnyValue::Map& data) const override {
    const auto* make = _typeMap.Find(TextIn(data, "ClassId"));
    return make ? (*make)() : this->MakeDeclared(declared);
  }
  std::vector<std::string> ListClassIds() const override { return _typeMap.Keys(); }

 private:
  OrderedMap<std::string, std::shared_ptr<T> (*)()> _typeMap;
};

/// A class that a converter can create, with a prototype that defines its class id.
template <class T>
struct ProfileOption {
  std::shared_ptr<const T> Example;
  std::shared_ptr<T> (*Make)();

  template <class U>
  static ProfileOption Of() {
    return {std::make_shared<U>(), +[]() -> std::shared_ptr<T> { return std::make_shared<U>(); }};
  }
};

/// Selects the class by the `ClassId` of registered prototypes.
template <class T>
class ExtendableProfileConverter : public ProfileConverter<T> {
 public:
  std::vector<ProfileOption<T>> Options;

  const char* Name() const override { return "ExtendableProfileConverter"; }
  std::shared_ptr<T> Create(const DeclaredClass& declared, const AnyValue::Map& data) const override {
    const std::string classId = TextIn(data, "ClassId");
    for (const ProfileOption<T>& option : Options) {
      if (option.Example->ClassId == classId) return option.Make();
    }
    if (auto object = this->MakeDeclared(declared)) return object;
    throw std::runtime_error("no class for the id \"" + classId + "\", and the declared one is abstract");
  }
  std::vector<std::string> ListClassIds() const override {
    std::vector<std::string> ids;
    for (const ProfileOption<T>& option : Options) ids.push_back(option.Example->ClassId);
    return ids;
  }
};

/// Creates the game's subclass `S` for members declared as `T`.
template <class T, class S>
class CustomSubClassConverter : public ProfileConverter<T> {
 public:
  const char* Name() const override { return "CustomSubClassConverter"; }
  std::shared_ptr<T> Create(const DeclaredClass&, const AnyValue::Map&) const override {
    return std::make_shared<S>();
  }
};

/// Creates objects with a function that receives the class id.
template <class T>
class CustomActionProfileConverter : public ProfileConverter<T> {
 public:
  std::function<std::shared_ptr<T>(const std::string& classId)> OnCreate;

  const char* Name() const override { return "CustomActionProfileConverter"; }
  std::shared_ptr<T> Create(const DeclaredClass&, const AnyValue::Map& data) const override {
    return OnCreate ? OnCreate(TextIn(data, "ClassId")) : nullptr;
  }
};

/// Selects the class by the value of a custom key, which must exist. An unknown value selects the declared
/// class.
template <class T>
class JsonTypeConverter : public ProfileConverter<T> {
 public:
  explicit JsonTypeConverter(std::string fieldName) : _fieldName(std::move(fieldName)) {}

  template <class S>
  JsonTypeConverter& Map(const std::string& typeName) {
    _typeMap.Set(
        typeName, +[]() -> std::shared_ptr<T> { return std::make_shared<S>(); });
    return *this;
  }

  const char* Name() const override { return "JsonTypeConverter"; }
  std::shared_ptr<T> Create(const DeclaredClass& declared, const AnyValue::Map& data) const override {
    if (!data.Contains(_fieldName))
      throw std::runtime_error("an object lacks the key \"" + _fieldName + "\"");
    const std::string typeName = TextIn(data, _fieldName);
    if (const auto* make = _typeMap.Find(typeName)) return (*make)();
    if (auto object = this->MakeDeclared(declared)) return object;
    throw std::runtime_error("no class for \"" + typeName + "\", and the declared one is abstract");
  }

 private:
  std::string _fieldName;
  OrderedMap<std::string, std::shared_ptr<T> (*)()> _typeMap;
};
