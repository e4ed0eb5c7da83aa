#pragma once

#include "framework/core/Kind.h"

/// The root of what rules hand each other without knowing what it is: what gets scored, what caused a hit,
/// what responders are told about directly. Ask with `As<T>`.
class RuleObject {
 public:
  KIND_ROOT(RuleObject)
  virtual ~RuleObject() = default;
};
