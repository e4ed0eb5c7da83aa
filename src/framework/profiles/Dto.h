#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "framework/core/UnknownMembers.h"
#include "framework/profiles/DescribedValues.h"

/// Base of the player's stored data. `T` is the class whose versions are merged.
template <class T>
class Dto : public Describable, public SelfMaking, public UnknownMembers {
 public:
  /// Returns a new object of the same class with default values.
  virtual std::shared_ptr<T> Make() const = 0;
  /// A deep copy.
  virtual std::shared_ptr<T> Copy() const = 0;
  /// Returns whether both have equal values, so that nothing has to be saved. False for null and for other
  /// classes.
  virtual bool IsEqual(const Describable* other) const = 0;
  /// Three-way merge of the device's version, the last common version (cache) and the server's version. This
  /// object receives the result and may be one of the three.
  virtual void Merge(const T& local, const T& cache, const T& remote) {
    throw std::logic_error("this kind of player data can't be merged by itself");
  }
};

/// Base of stored data in lists and maps whose entries can have different classes.
template <class T>
class ExtendableDto : public Dto<T> {
 public:
  std::string ClassId;

  void Describe(Fields& fields) override { fields("ClassId", ClassId); }

 protected:
  explicit ExtendableDto(std::string classId) : ClassId(std::move(classId)) {}
};

/// Implements `Make`, `Copy` and `IsEqual` of `Self` with its `Describe`: `class Stars : public
/// CopiedByValue<Stars, Progress>`. Classes that exclude members from the comparison define `bool
/// HasSameValues(const Self& other) const`.
template <class Self, class Base>
class CopiedByValue : public Base {
 public:
  using Base::Base;
  auto Make() const -> decltype(std::declval<const Base&>().Make()) override {
    return std::make_shared<Self>();
  }
  std::shared_ptr<Describable> MakeSame() const override { return std::make_shared<Self>(); }
  auto Copy() const -> decltype(std::declval<const Base&>().Make()) override {
    auto copy = std::make_shared<Self>();
    DescribedValues::Copy(*this, *copy);
    return copy;
  }
  bool IsEqual(const Describable* other) const override {
    return other && typeid(*other) == typeid(Self) &&
           static_cast<const Self&>(*this).HasSameValues(static_cast<const Self&>(*other));
  }
  bool HasSameValues(const Self& other) const { return DescribedValues::AreEqual(*this, other); }
};

/// Base of player data classes without subclasses.
template <class Self>
using PlayerRecord = CopiedByValue<Self, Dto<Self>>;
