#pragma once

#include "framework/core/Kind.h"

/// Common base of objects that rules pass on without knowing their class: scored objects, causes of hits,
/// direct updates for responders. Use `As<T>` to cast.
class RuleObject {
 public:
  KIND_ROOT(RuleObject)
  virtual ~RuleObject() = default;
};
