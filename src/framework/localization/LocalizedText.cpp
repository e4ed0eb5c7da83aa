/*
 * Finds the string to show for a text from content files. A key goes through the
 * LocalizationManager; a literal text uses its own translation for the current language, or else
 * DefaultTitle. Literal texts therefore work without a manager as well.
 */
#include "framework/localization/LocalizedText.h"

#include "framework/localization/LocalizationManager.h"
#include "framework/values/GlobalRandomManager.h"

void LocalizedText::Describe(Fields& fields) {
  fields("IsLocalizationKey", IsLocalizationKey);
  fields("DefaultTitle", DefaultTitle);
  fields("Localizations", Localizations);
}

std::string LocalizedText::GetText() const {
  if (LocalizationManager* manager = LocalizationManager::Instance) {
    if (IsLocalizationKey && !DefaultTitle.empty()) return manager->Localize(DefaultTitle);
    if (const std::string* text = Localizations.Find(manager->GetCurrentLanguage())) return *text;
  } else if (IsLocalizationKey) {
    // DefaultTitle is a key here, and returning it would show the key to the player.
    return {};
  }
  return DefaultTitle;
}

const LocalizedText* GroupedLocalizedText::GetRandom() const {
  if (List.empty()) return nullptr;
  // The pointer leads into List, so it is valid only until List changes or the group is destroyed.
  return &List[GlobalRandomManager::RandNumber(0, static_cast<int>(List.size()))];
}

void GroupedLocalizedText::Describe(Fields& fields) {
  fields("List", List);
}

LocalizedText LocalizedText::Copy() const {
  return *this;
}

GroupedLocalizedText GroupedLocalizedText::Copy() const {
  return *this;
}
