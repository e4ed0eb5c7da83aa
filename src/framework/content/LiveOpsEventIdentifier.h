#pragma once

#include <string>

/// Identifies a live-ops event, the player's variant of it, and optionally a part of its content. Text form:
/// "variant_event_content". An event id alone means the default variant.
class LiveOpsEventIdentifier {
 public:
  static constexpr char IdSeparator = '_';
  static constexpr char ActionSeparator = '#';
  static constexpr const char* DefaultVariant = "Default";

  std::string Key, VariantId, EventId, ContentId;

  explicit LiveOpsEventIdentifier(const std::string& key);
  LiveOpsEventIdentifier(const std::string& eventId, const std::string& contentId,
                         const std::string& variantId);

  /// Event ids can have the form "group#action".
  std::string GroupId() const;
  std::string ActionId() const;
  bool HasContent() const { return !ContentId.empty(); }
};
