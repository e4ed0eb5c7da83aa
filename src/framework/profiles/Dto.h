#pragma once

#include <memory>
#include <stdexcept>
#include <string>

#include "framework/core/Json.h"

/// Base of everything that is kept for the player. `T` is the class whose versions are merged with one
/// another.
template <class T>
class Dto : public Describable {
 public:
  /// A new, empty object of the same class.
  virtual std::shared_ptr<T> Make() const = 0;
  /// A deep copy.
  virtual std::shared_ptr<T> Copy() const { return Make(); }
  /// Same class and the same described members.
  virtual bool IsEqual(const Describable* other) const {
    if (!other) return false;
    const Describable& self = *this;
    return typeid(self) == typeid(*other) && WriteJson(self) == WriteJson(*other);
  }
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

/// Gives `Self` the `Make` and `Copy` of a class that holds its members by value, where copying it is already
/// deep: `class Wallet : public CopiedByValue<Wallet, Dto<Wallet>>`.
template <class Self, class Base>
class CopiedByValue : public Base {
 public:
  using Base::Base;
  auto Make() const -> decltype(std::declval<const Base&>().Make()) override {
    return std::make_shared<Self>();
  }
  auto Copy() const -> decltype(std::declval<const Base&>().Make()) override {
    return std::make_shared<Self>(static_cast<const Self&>(*this));
  }
};

/// Player data of one class, with its members held by value.
template <class Self>
using PlayerRecord = CopiedByValue<Self, Dto<Self>>;
