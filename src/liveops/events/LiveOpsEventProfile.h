#pragma once

#include <algorithm>
#include <vector>

#include "framework/content/LiveOpsVariableProfile.h"
#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"

class Product;

/// A default value, and different values for some variants.
template <class T>
class ByVariant {
 public:
  std::shared_ptr<T> Default;
  OrderedMap<std::string, std::shared_ptr<T>> Variants;

  std::shared_ptr<T> Get(const std::string& variant) const { return Variants.Get(variant, Default); }
  template <class IsValid>
  bool AreAllValid(IsValid isValid) const {
    return std::all_of(Variants.begin(), Variants.end(),
                       [&](const auto& entry) { return isValid(entry.second); });
  }
};

class LiveOpsPromptVariantSet : public ByVariant<LiveOpsPrompt> {
 public:
  bool IsSetValid() const;
  void Describe(Fields& fields);
};

/// An extension of an event, by variant.
class MessageExtensionVariantSet : public ByVariant<LiveOpsExtension> {
 public:
  bool IsSetValid() const;
  void Describe(Fields& fields);
};

/// Replaces tunable content of the game while the event is running.
class ContentVariableVariantsGroup : public ByVariant<LiveOpsVariableProfile> {
 public:
  bool IsSetValid() const;
  void Describe(Fields& fields);
};

/// A live event: `data/LiveOps/Actions/<event id>.json` or a downloaded file with that name.
class LiveOpsEventProfile : public ExtendableProfile {
 public:
  static constexpr const char* CLASS_ID = "LiveOpsEventProfile";

  std::vector<std::string> Variants;
  /// By content key.
  OrderedMap<std::string, ContentVariableVariantsGroup> Variables;
  /// By content id.
  OrderedMap<std::string, LiveOpsPromptVariantSet> PromptsById;
  std::vector<MessageExtensionVariantSet> Extensions;
  /// Points of the game at which messages may appear, in addition to the map.
  std::vector<std::string> AllowedTriggers;
  /// Hides a mission event once all its rewards were collected.
  bool AllowSilencing = false;

  LiveOpsEventProfile() { ClassId = CLASS_ID; }

  /// Returns null if there is none with this content id.
  std::shared_ptr<LiveOpsPrompt> GetMessagePrompt(const LiveOpsEventIdentifier& id) const;
  /// In the order of the file.
  std::vector<std::shared_ptr<LiveOpsExtension>> GetAllExtensionsForEvent(
      const LiveOpsEventIdentifier& id) const;
  /// Returns the extension of this class or interface with the highest priority, or null.
  template <class T>
  std::shared_ptr<T> GetExtension(const LiveOpsEventIdentifier& id) const {
    std::shared_ptr<T> best;
    int priority = 0;
    for (const auto& extension : GetAllExtensionsForEvent(id)) {
      auto candidate = std::dynamic_pointer_cast<T>(extension);
      if (!candidate || (best && extension->GetPriority() <= priority)) continue;
      best = std::move(candidate);
      priority = extension->GetPriority();
    }
    return best;
  }
  /// Returns whether the player's document stores a record of the event while it is running.
  bool IsPremiumEvent(const LiveOpsEventIdentifier& id) const;
  /// The first part that makes the whole event invalid, such as "PromptsById/gift"; empty for a valid event.
  std::string FindInvalidPart() const;
  bool IsEventValid() const { return FindInvalidPart().empty(); }
  void Describe(Fields& fields) override;

 private:
  /// Finds a product in the Variables by any id that `StoreManager::GetProduct` accepts. Returns null if
  /// there is none.
  std::shared_ptr<const Product> FindOwnProduct(const std::string& id, const std::string& variant) const;
};
