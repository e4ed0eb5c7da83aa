#pragma once

#include <memory>

#include "framework/core/Kind.h"

/// The object as a shared T, or null when it is none.
template <class T, class U>
std::shared_ptr<T> AsShared(const std::shared_ptr<U>& object) {
  return As<T>(object.get()) ? std::static_pointer_cast<T>(object) : nullptr;
}
