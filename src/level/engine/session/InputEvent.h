#pragma once

#include "framework/core/Kind.h"
#include "framework/profiles/ExtendableProfile.h"

/// An input of the player. Its "ClassId" selects the receiver. Immutable once sent.
class InputEvent : public ExtendableProfile {
 public:
  KIND_ROOT(InputEvent)
  InputEvent() { AppendId("input"); }
};
