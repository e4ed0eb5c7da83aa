/*
 * Splits and joins the parts of an event identifier. Both constructors build `Key` from the parts,
 * so "sale" and "Default_sale" get the same key.
 */
#include "framework/content/LiveOpsEventIdentifier.h"

#include "framework/core/Text.h"

LiveOpsEventIdentifier::LiveOpsEventIdentifier(const std::string& key) {
  const std::vector<std::string> parts = Split(key, IdSeparator);
  if (parts.size() == 1) {
    *this = LiveOpsEventIdentifier(parts[0], "", DefaultVariant);
    return;
  }
  VariantId = parts[0];
  EventId = parts[1];
  Key = VariantId + IdSeparator + EventId;
  // Parts after the third are dropped: "A_sale_b_c" gets the content "b" and the key "A_sale_b".
  if (parts.size() > 2) {
    ContentId = parts[2];
    Key += IdSeparator + ContentId;
  }
}

LiveOpsEventIdentifier::LiveOpsEventIdentifier(const std::string& eventId, const std::string& contentId,
                                               const std::string& variantId)
    : VariantId(variantId.empty() ? DefaultVariant : variantId), EventId(eventId), ContentId(contentId) {
  Key = VariantId + IdSeparator + EventId;
  if (HasContent()) Key += IdSeparator + ContentId;
}

// Without a '#' this is the whole event id, and `ActionId` is empty.
std::string LiveOpsEventIdentifier::GroupId() const {
  return Split(EventId, ActionSeparator)[0];
}

std::string LiveOpsEventIdentifier::ActionId() const {
  const std::vector<std::string> parts = Split(EventId, ActionSeparator);
  return parts.size() > 1 ? parts[1] : "";
}
