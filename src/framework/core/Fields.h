#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "framework/core/AnyValue.h"
#include "framework/core/OrderedMap.h"

class Fields;

/// An object that lists its members in `Describe`, so that they can be read, written, copied and compared.
class Describable {
 public:
  virtual ~Describable() = default;
  virtual void Describe(Fields& fields) {}
};

/// Handling of missing values. `OmitNone`: writers omit the member if it is a null pointer, an empty optional
/// or an `AnyValue` without a value. `Required`: readers call `ReportMissing` if the data doesn't contain the
/// member.
enum class FieldRule { Always, OmitNone, Required };

/// Declared class of a shared object. Lets readers choose and create the concrete class.
struct DeclaredClass {
  std::type_index Type;
  /// Creates an object of the declared class. Returns null if the class is abstract or has no default
  /// constructor.
  std::shared_ptr<Describable> (*Make)();
  /// Throws a null pointer of this class, which `catch (Base*)` catches if the class is derived from `Base`.
  /// Also works for abstract classes.
  void (*ThrowPointer)();

  template <class T>
  static DeclaredClass Of() {
    return {typeid(T),
            +[]() -> std::shared_ptr<Describable> {
              if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
                return std::make_shared<T>();
              } else {
                return nullptr;
              }
            },
            +[] { throw static_cast<T*>(nullptr); }};
  }

  /// Returns whether this is `Base` or a subclass.
  template <class Base>
  bool Is() const {
    if (Type == typeid(Base)) return true;
    thread_local std::unordered_map<std::type_index, bool> known;
    const auto [entry, isNew] = known.try_emplace(Type, false);
    if (isNew) {
      try {
        ThrowPointer();
      } catch (Base*) {
        entry->second = true;
      } catch (...) {
      }
    }
    return entry->second;
  }
};

/// Names of an enum's values, in order from 0. Specialise it next to the enum: `template <> struct
/// EnumNames<Side> { static constexpr const char* Names[] = {...}; };` Enums without names are stored as
/// integers.
template <class E>
struct EnumNames;
template <class E>
concept NamedEnum = requires {
  EnumNames<E>::Names;
};

/// A member that some readers and writers handle specially by overriding `VisitLink`, for example a reference
/// to a picture by name.
class FieldLink {
 public:
  virtual ~FieldLink() = default;
  /// Visits the member as ordinary data, for all other readers and writers. Does nothing by default.
  virtual void VisitAsData(Fields& fields) {}
};

/// Types that have a function `void VisitField(Fields&, T&)` next to them, such as `Color`.
template <class T>
concept VisitedBesideItsType = requires(Fields& fields, T& value) {
  VisitField(fields, value);
};

/// Visits the described members of an object for reading or writing. Subclass it for a new format; data
/// classes only call `fields("Key", Member)`.
class Fields {
 public:
  virtual ~Fields() = default;
  virtual bool IsReading() const = 0;

  /// Visits a member. When reading, members without a key in the data keep their value.
  template <class T>
  void operator()(std::string_view key, T& member, FieldRule rule = FieldRule::Always) {
    if (!EnterField(key, rule, IsNone(member))) {
      if (rule == FieldRule::Required && IsReading()) ReportMissing(key);
      return;
    }
    Visit(member);
    LeaveField();
  }

  // Basic types. Each function reads or writes its argument.
  virtual void Visit(bool& value) = 0;
  virtual void Visit(int32_t& value) = 0;
  virtual void Visit(int64_t& value) = 0;
  virtual void Visit(float& value) = 0;
  virtual void Visit(double& value) = 0;
  virtual void Visit(std::string& value) = 0;
  virtual void Visit(AnyValue& value) = 0;
  /// An object held by value.
  virtual void Visit(Describable& value) = 0;

  virtual void VisitLink(FieldLink& link) { link.VisitAsData(*this); }

  template <VisitedBesideItsType T>
  void Visit(T& value) {
    VisitField(*this, value);
  }

  /// A small value type with a non-virtual `Describe`.
  template <class T>
  requires(!std::derived_from<T, Describable> &&
           requires(T value, Fields& fields) { value.Describe(fields); }) void Visit(T& value) {
    struct Adapter : Describable {
      explicit Adapter(T& value) : Value(value) {}
      void Describe(Fields& fields) override { Value.Describe(fields); }
      T& Value;
    } adapter(value);
    Visit(static_cast<Describable&>(adapter));
  }

  template <class E>
  requires std::is_enum_v<E>
  void Visit(E& value) {
    int32_t number = static_cast<int32_t>(value);
    if constexpr (NamedEnum<E>) {
      VisitEnum(number, EnumNames<E>::Names, std::size(EnumNames<E>::Names));
    } else {
      Visit(number);
    }
    if (IsReading()) value = static_cast<E>(number);
  }

  template <class T>
  void Visit(std::vector<T>& list) {
    if (IsReading()) {
      list.clear();
      const size_t count = BeginList(0);
      for (size_t i = 0; i < count; ++i) {
        EnterItem(i);
        T item{};
        Visit(item);
        list.push_back(std::move(item));
        LeaveItem();
      }
    } else {
      BeginList(list.size());
      for (size_t i = 0; i < list.size(); ++i) {
        EnterItem(i);
        if constexpr (std::is_same_v<T, bool>) {
          bool item = list[i];
          Visit(item);
        } else {
          Visit(list[i]);
        }
        LeaveItem();
      }
    }
    EndList();
  }

  template <class T>
  void Visit(OrderedMap<std::string, T>& map) {
    if (IsReading()) {
      map.Clear();
      for (const std::string& key : BeginMap()) {
        if (!EnterField(key, FieldRule::Always, false)) continue;
        T item{};
        Visit(item);
        map.Set(key, std::move(item));
        LeaveField();
      }
    } else {
      BeginMap();
      for (auto& [key, item] : map) {
        if (!EnterField(key, FieldRule::Always, false)) continue;
        Visit(item);
        LeaveField();
      }
    }
    EndMap();
  }

  template <class T>
  void Visit(std::optional<T>& value) {
    if (IsReading()) {
      value.reset();
      if (!IsNoneHere()) Visit(value.emplace());
    } else if (value) {
      Visit(*value);
    } else {
      WriteNone();
    }
  }

  /// An optional object. The data may determine its concrete class.
  template <class T>
  requires(std::derived_from<T, Describable> &&
           !VisitedBesideItsType<std::shared_ptr<T>>) void Visit(std::shared_ptr<T>& object) {
    if (IsReading()) {
      object = std::dynamic_pointer_cast<T>(ReadObject(DeclaredClass::Of<T>()));
    } else if (object) {
      Visit(static_cast<Describable&>(*object));
    } else {
      WriteNone();
    }
  }
  /// A shared object that is immutable after reading.
  template <class T>
  requires std::derived_from<T, Describable>
  void Visit(std::shared_ptr<const T>& object) {
    auto described = std::const_pointer_cast<T>(object);
    Visit(described);
    if (IsReading()) object = std::move(described);
  }

 protected:
  /// Enters the member. Returns false if there is nothing to read or write.
  virtual bool EnterField(std::string_view key, FieldRule rule, bool isNone) = 0;
  virtual void LeaveField() = 0;
  virtual void ReportMissing(std::string_view key) {}
  /// Reading: returns the number of items. Writing: receives it.
  virtual size_t BeginList(size_t count) = 0;
  virtual void EnterItem(size_t index) = 0;
  virtual void LeaveItem() = 0;
  virtual void EndList() = 0;
  /// Reading: returns the keys in the order of the data.
  virtual std::vector<std::string> BeginMap() = 0;
  virtual void EndMap() = 0;
  virtual bool IsNoneHere() const = 0;
  virtual void WriteNone() = 0;
  virtual std::shared_ptr<Describable> ReadObject(const DeclaredClass& declared) = 0;
  virtual void VisitEnum(int32_t& value, const char* const* names, size_t count) = 0;

 private:
  template <class T>
  static bool IsNone(const T&) {
    return false;
  }
  template <class T>
  static bool IsNone(const std::optional<T>& value) {
    return !value;
  }
  template <class T>
  static bool IsNone(const std::shared_ptr<T>& value) {
    return !value;
  }
  static bool IsNone(const AnyValue& value) { return value.IsNone(); }
};
