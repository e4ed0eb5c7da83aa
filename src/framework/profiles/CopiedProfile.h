#pragma once

#include "framework/profiles/Dto.h"
#include "framework/profiles/ExtendableProfile.h"

/// Base of designers' data that is copied and compared, `T` being the class at the top. Concrete classes add
/// `CopiedByValue` and get all of it by their description.
template <class T>
class CopiedProfile : public ExtendableProfile, public SelfMaking {
 public:
  /// A new, empty object of the same class.
  virtual std::shared_ptr<T> Make() const = 0;
  /// A deep copy.
  virtual std::shared_ptr<T> Copy() const = 0;
  /// False for another class, and for null.
  virtual bool IsEqual(const Describable* other) const = 0;

 protected:
  explicit CopiedProfile(const char* classId) { ClassId = classId; }
};
