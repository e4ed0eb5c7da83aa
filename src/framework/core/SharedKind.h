#pragma once

#include <memory>

#include "framework/core/Kind.h"

/// Casts the object to a shared T, or returns null if it isn't one.
template <class T, class U>
std::shared_ptr<T> AsShared(const std::shared_ptr<U>& object) {
  return As<T>(object.get()) ? std::static_pointer_cast<T>(object) : nullptr;
}
