#pragma once

#include <cstdint>

#include "framework/core/Fields.h"

enum class SocialEventType { Invite, AskForLives, SendLives };

/// The player has turned to friends. `MissionLifecycle` counts it.
struct SocialEvent {
  SocialEventType Type = SocialEventType::Invite;
  /// How many friends.
  int32_t Amount = 0;
};

template <>
struct EnumNames<SocialEventType> {
  static constexpr const char* Names[] = {"Invite", "AskForLives", "SendLives"};
};
