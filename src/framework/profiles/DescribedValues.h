#pragma once

#include "framework/core/Fields.h"

/// Makes an empty object of its own class. Objects need it that are held by a pointer to their base and
/// copied by their description.
class SelfMaking {
 public:
  virtual ~SelfMaking() = default;
  virtual std::shared_ptr<Describable> MakeSame() const = 0;
};

/// What the description of an object's members gives for free.
class DescribedValues {
 public:
  /// The same class, and the same values in all described members. Maps may differ in their order.
  static bool AreEqual(const Describable& one, const Describable& other);
  /// Whether an object is still as it was when it was copied. At a glance, however long it is; now and then
  /// it takes one for changed that isn't.
  static bool IsLikeCopy(const Describable& object, const Describable& copy);
  /// Gives an object the values of another one of its class. Objects that the other holds by pointers are
  /// copied, too.
  static void Copy(const Describable& from, Describable& to);
};
