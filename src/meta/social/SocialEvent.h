#pragma once

#include <cstdint>

#include "framework/core/Fields.h"

/// The player has turned to friends. `MissionLifecycle` counts it.
struct SocialEvent {
  enum class Kind { Invite, AskForLives, SendLives };
  Kind Type = Kind::Invite;
  /// How many friends.
  int32_t Amount = 0;
};

template <>
struct EnumNames<SocialEvent::Kind> {
  static constexpr const char* Names[] = {"Invite", "AskForLives", "SendLives"};
};
