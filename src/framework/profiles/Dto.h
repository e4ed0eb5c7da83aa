#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "framework/core/UnknownMembers.h"
#include "framework/profiles/DescribedValues.h"

/// Base of everything that is kept for the player. `T` is the class whose versions are merged with one
/// another.
template <class T>
class Dto : public Describable, public SelfMaking, public UnknownMembers {
 public:
  /// A new, empty object of the same class.
  virtual std::shared_ptr<T> Make() const = 0;
  /// A deep copy.
  virtual std::shared_ptr<T> Copy() const = 0;
  /// Whether there is nothing new to save. False for another class, and for null.
  virtual bool IsEqual(const Describable* other) const = 0;
  /// Fills this object from what the device holds, what both sides last agreed on and what the server holds.
  /// This object may be one of the three.
  virtual void Merge(const T& local, const T& cache, const T& remote) {
    throw std::logic_error("this kind of player data can't be merged by itself");
  }
};

/// A `Dto` that sits in lists or maps of mixed classes.
template <class T>
class ExtendableDto : public Dto<T> {
 public:
  std::string ClassId;

  void Describe(Fields& fields) override { fields("ClassId", ClassId); }

 protected:
  explicit ExtendableDto(std::string classId) : ClassId(std::move(classId)) {}
};

/// Gives `Self` its `Make`, `Copy` and `IsEqual`, all by its description: `class Stars : public
/// CopiedByValue<Stars, Progress>`. A class that leaves members out of the comparison has a `bool
/// HasSameValues(const Self& other) const` of its own.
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

/// Player data of one class.
template <class Self>
using PlayerRecord = CopiedByValue<Self, Dto<Self>>;
