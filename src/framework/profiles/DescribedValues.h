#pragma once

#include "framework/core/Fields.h"

/// Creates an object of its own class with default values. Required for objects that are copied through a
/// base pointer.
class SelfMaking {
 public:
  virtual ~SelfMaking() = default;
  virtual std::shared_ptr<Describable> MakeSame() const = 0;
};

/// Operations on all described members of an object.
class DescribedValues {
 public:
  /// Returns whether both have the same class and equal values in all described members. The order of map
  /// entries is ignored.
  static bool AreEqual(const Describable& one, const Describable& other);
  /// Quickly checks whether an object is unchanged since it was copied. May return false for an unchanged
  /// object.
  static bool IsLikeCopy(const Describable& object, const Describable& copy);
  /// Copies all values to another object of the same class. Objects behind pointers are copied, too; records
  /// of a `RecordMap` may be shared.
  static void Copy(const Describable& from, Describable& to);
};
