#pragma once

#include <optional>
#include <string>

#include "framework/core/Fields.h"

enum class GiftType { Lives, AskForLives };
template <>
struct EnumNames<GiftType> {
  static constexpr const char* Names[] = {"Lives", "AskForLives"};
};

/// Lives from a friend, or a friend's request for lives. Sent between players and kept in the inbox.
class FacebookGiftData : public Describable {
 public:
  GiftType type = GiftType::Lives;
  std::optional<std::string> id;
  std::optional<int32_t> count;
  std::optional<std::string> from;
  /// The sender's id on the social network.
  std::optional<std::string> fromId;

  void Describe(Fields& fields) override {
    fields("type", type);
    fields("id", id);
    fields("count", count);
    fields("from", from);
    fields("fromId", fromId);
  }
};
