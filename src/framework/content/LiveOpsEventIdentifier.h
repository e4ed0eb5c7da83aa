#pragma once

#include <string>

/// Names a live-ops event, the variant of it that this player is in, and
/// optionally one piece of its content. As a text "variant_event_content"; an
/// event id alone means the default variant.
class LiveOpsEventIdentifier {
 public:
  static constexpr char IdSeparator = '_';
  static constexpr char ActionSeparator = '#';
  static constexpr const char* DefaultVariant = "Default";

  std::string Key, VariantId, EventId, ContentId;

  explicit LiveOpsEventIdentifier(const std::string& key);
  LiveOpsEventIdentifier(const std::string& eventId, const std::string& contentId,
                         const std::string& variantId);

  /// An event id may be "group#action".
  std::string GroupId() const;
  std::string ActionId() const;
  bool HasContent() const { return !ContentId.empty(); }
};
