#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/ExtendableProfile.h"

/// Base of content classes that are copied and compared; `T` is the base class of the hierarchy. Concrete
/// classes derive from `CopiedByValue`, which implements the functions below with `Describe`.
template <class T>
class CopiedProfile : public ExtendableProfile, public SelfMaking {
 public:
  /// Returns a new object of the same class with default values.
  virtual std::shared_ptr<T> Make() const = 0;
  /// A deep copy.
  virtual std::shared_ptr<T> Copy() const = 0;
  /// Returns false for null and for other classes.
  virtual bool IsEqual(const Describable* other) const = 0;

 protected:
  explicit CopiedProfile(const char* classId) { ClassId = classId; }
};
