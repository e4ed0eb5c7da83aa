#pragma once

#include <algorithm>
#include <vector>

#include "framework/content/LiveOpsVariableProfile.h"
#include "liveops/events/LiveOpsExtension.h"
#include "liveops/events/LiveOpsPrompt.h"

/// What is the same for every player of an event but for those in some variants.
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

/// All of one class.
class MessageExtensionVariantSet : public ByVariant<LiveOpsExtension> {
 public:
  bool IsSetValid() const;
  void Describe(Fields& fields);
};

/// Takes the place of the game's tunable content while the event runs.
class ContentVariableVariantsGroup : public ByVariant<LiveOpsVariableProfile> {
 public:
  bool IsSetValid() const;
  void Describe(Fields& fields);
};

/// An event as designers write it: `data/LiveOps/Actions/<event id>.json`, or a downloaded file of that name.
class LiveOpsEventProfile : public ExtendableProfile {
 public:
  static constexpr const char* CLASS_ID = "LiveOpsEventProfile";

  std::vector<std::string> Variants;
  /// By content key.
  OrderedMap<std::string, ContentVariableVariantsGroup> Variables;
  /// By content id.
  OrderedMap<std::string, LiveOpsPromptVariantSet> PromptsById;
  std::vector<MessageExtensionVariantSet> Extensions;
  /// Moments of the game besides the map at which its messages may appear.
  std::vector<std::string> AllowedTriggers;
  /// It falls silent once the player got everything.
  bool AllowSilencing = false;

  LiveOpsEventProfile() { ClassId = CLASS_ID; }

  /// Null when the event has none for the content id.
  std::shared_ptr<LiveOpsPrompt> GetMessagePrompt(const LiveOpsEventIdentifier& id) const;
  /// In their order in the file.
  std::vector<std::shared_ptr<LiveOpsExtension>> GetAllExtensionsForEvent(
      const LiveOpsEventIdentifier& id) const;
  /// The one of this class, or with this ability; null when the event has none.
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
  /// The player has a record of it while it runs.
  bool IsPremiumEvent(const LiveOpsEventIdentifier& id) const;
  /// The first part that makes the whole event invalid, such as "PromptsById/gift"; empty for a valid event.
  std::string FindInvalidPart() const;
  bool IsEventValid() const { return FindInvalidPart().empty(); }
  void Describe(Fields& fields) override;
};
