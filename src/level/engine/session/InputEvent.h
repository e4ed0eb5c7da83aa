#pragma once

#include "framework/core/Kind.h"
#include "framework/profiles/ExtendableProfile.h"

/// Something the player did. Its "ClassId" chooses the receiver. Not changed once sent.
class InputEvent : public ExtendableProfile {
 public:
  KIND_ROOT(InputEvent)
  InputEvent() { AppendId("input"); }
};
