#pragma once

#include <cstdint>

#include "framework/core/Fields.h"

enum class SocialEventType { Invite, AskForLives, SendLives };

/// A request or gift to friends. Counted by `KQMissionLifecycle`.
struct SocialEvent {
  SocialEventType Type = SocialEventType::Invite;
  /// Number of friends.
  int32_t Amount = 0;
};

template <>
struct EnumNames<SocialEventType> {
  static constexpr const char* Names[] = {"Invite", "AskForLives", "SendLives"};
};
