#include "liveops/events/LiveOpsEventProfile.h"

#include "liveops/events/EventExtensions.h"

bool LiveOpsPromptVariantSet::IsSetValid() const {
  const auto isValid = [](const auto& prompt) { return prompt && prompt->IsMessageValid(); };
  return isValid(Default) && AreAllValid(isValid);
}

void LiveOpsPromptVariantSet::Describe(Fields& fields) {
  fields("DefaultPrompt", Default);
  fields("Variants", Variants);
}

bool MessageExtensionVariantSet::IsSetValid() const {
  const auto isValid = [](const auto& extension) { return extension && extension->IsExtensionValid(); };
  return isValid(Default) && AreAllValid(isValid);
}

void MessageExtensionVariantSet::Describe(Fields& fields) {
  fields("DefaultExtension", Default);
  fields("Variants", Variants);
}

bool ContentVariableVariantsGroup::IsSetValid() const {
  return (!Default || Default->IsValid()) &&
         AreAllValid([](const auto& profile) { return profile && profile->IsValid(); });
}

void ContentVariableVariantsGroup::Describe(Fields& fields) {
  fields("DefaultVariable", Default);
  fields("Variants", Variants);
}

std::shared_ptr<LiveOpsPrompt> LiveOpsEventProfile::GetMessagePrompt(const LiveOpsEventIdentifier& id) const {
  const LiveOpsPromptVariantSet* prompts = PromptsById.Find(id.ContentId);
  return prompts ? prompts->Get(id.VariantId) : nullptr;
}

std::vector<std::shared_ptr<LiveOpsExtension>> LiveOpsEventProfile::GetAllExtensionsForEvent(
    const LiveOpsEventIdentifier& id) const {
  std::vector<std::shared_ptr<LiveOpsExtension>> extensions;
  for (const MessageExtensionVariantSet& set : Extensions) {
    if (auto extension = set.Get(id.VariantId)) extensions.push_back(std::move(extension));
  }
  return extensions;
}

bool LiveOpsEventProfile::IsPremiumEvent(const LiveOpsEventIdentifier& id) const {
  const auto timer = GetExtension<TimedLiveOpsExtension>(id);
  return timer && timer->IsPremiumTimer;
}

bool LiveOpsEventProfile::IsEventValid() const {
  const auto isValid = [](const auto& entry) { return entry.second.IsSetValid(); };
  return std::all_of(PromptsById.begin(), PromptsById.end(), isValid) &&
         std::all_of(Variables.begin(), Variables.end(), isValid) &&
         std::all_of(Extensions.begin(), Extensions.end(), [](const auto& set) { return set.IsSetValid(); });
}

void LiveOpsEventProfile::Describe(Fields& fields) {
  fields("Variants", Variants);
  fields("Variables", Variables);
  fields("PromptsById", PromptsById);
  fields("Extensions", Extensions);
  fields("AllowedTriggers", AllowedTriggers);
  fields("AllowSilencing", AllowSilencing);
}
