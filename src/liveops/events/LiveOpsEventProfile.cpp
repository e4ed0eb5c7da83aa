/*
 * Reads and validates event files, and picks the prompts, extensions and variables that apply to a
 * variant of an event. Lookups fall back to the default where a variant has no value of its own.
 * After reading, product extensions are linked to the products that the same file brings along, so
 * that they needn't be searched for later.
 */
#include "liveops/events/LiveOpsEventProfile.h"

#include "liveops/events/EventExtensions.h"
#include "liveops/events/StoreLiveOps.h"
#include "liveops/store/StoreProfiles.h"

// A default prompt is required, even if there are variants. One invalid variant makes the whole
// set invalid.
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
  // Unlike prompts and extensions, a variable may lack a default. Variants without a value then
  // get null, and the manager doesn't claim the variable for them.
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
    // Skips sets without a value. Valid events have none, but the manager also uses the files of
    // invalid events to end them.
    if (auto extension = set.Get(id.VariantId)) extensions.push_back(std::move(extension));
  }
  return extensions;
}

bool LiveOpsEventProfile::IsPremiumEvent(const LiveOpsEventIdentifier& id) const {
  // Whether an event stores a record depends on its timer alone, so an event without one isn't
  // premium.
  const auto timer = GetExtension<TimedLiveOpsExtension>(id);
  return timer && timer->IsPremiumTimer;
}

// Checks prompts, variables and extensions in this order and stops at the first problem. If just
// the third extension is invalid, the result is "Extensions/2", counted from 0.
std::string LiveOpsEventProfile::FindInvalidPart() const {
  for (const auto& [id, prompts] : PromptsById) {
    if (!prompts.IsSetValid()) return "PromptsById/" + id;
  }
  for (const auto& [key, profiles] : Variables) {
    if (!profiles.IsSetValid()) return "Variables/" + key;
  }
  for (size_t i = 0; i < Extensions.size(); ++i) {
    if (!Extensions[i].IsSetValid()) return "Extensions/" + std::to_string(i);
  }
  return "";
}

std::shared_ptr<const Product> LiveOpsEventProfile::FindOwnProduct(const std::string& id,
                                                                   const std::string& variant) const {
  for (const auto& [key, group] : Variables) {
    // Variables of other kinds, and groups without a value for this variant, give null here.
    const auto store = std::dynamic_pointer_cast<StoreProductsProfile>(group.Get(variant));
    if (!store) continue;
    for (const auto& product : store->AvailableProducts) {
      // An empty id must not match a product whose own id or Sku is empty.
      if (!product || id.empty()) continue;
      // The id "gems" finds a product with the UniqueId "gems" or "default_gems", or with the Sku
      // "gems". The first match in the file's order wins.
      if (product->UniqueId == id || product->UniqueId == "default_" + id || product->Sku == id)
        return product;
    }
  }
  return nullptr;
}

void LiveOpsEventProfile::Describe(Fields& fields) {
  fields("Variants", Variants);
  fields("Variables", Variables);
  fields("PromptsById", PromptsById);
  fields("Extensions", Extensions);
  fields("AllowedTriggers", AllowedTriggers);
  fields("AllowSilencing", AllowSilencing);
  // The same method also serves other uses than reading. Linking needs the Variables and
  // Extensions that were just read, so it comes after all fields.
  if (!fields.IsReading()) return;
  // Searches the products of the extension's own variant, since the same id may stand for a
  // different product there. OwnProduct becomes null if the file has no such product.
  const auto link = [this](const auto& extension, const std::string& variant) {
    if (const auto sold = std::dynamic_pointer_cast<ProductLiveOpsExtension>(extension))
      sold->OwnProduct = FindOwnProduct(sold->ExternalProductId, variant);
  };
  for (const MessageExtensionVariantSet& set : Extensions) {
    link(set.Default, "");
    for (const auto& [variant, extension] : set.Variants) link(extension, variant);
  }
}
