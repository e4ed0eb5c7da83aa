/*
 * Chooses the text table by the device's language at the start and again on later refreshes. Both
 * paths go through Apply, which sets the fallback before it switches the language.
 */
#include "app/start/LocalizationLoader.h"

#include "context/Debugging.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "framework/localization/ILanguageLoader.h"
#include "framework/localization/LocalizationManager.h"

namespace {

void Apply(LocalizationManager& texts, const std::string& language) {
  const bool needsFallback =
      language != LocalizationLoader::DefaultLanguage && LocalizationLoader::UseFallback();
  texts.SetFallbackLanguageTo(needsFallback ? LocalizationLoader::DefaultLanguage : "");
  texts.SwitchToLanguageIfAvailable(language);
}

}  // namespace

std::shared_ptr<LocalizationManager> LocalizationLoader::LoadLocalizations() {
  auto manager = std::make_shared<LocalizationManager>(
      DefaultLanguage, std::make_shared<SingleFileJsonLanguageLoader>(BaseFolder));
  Apply(*manager, GetLanguage());
  // Updates the labels of the first scene, which was created before the texts were loaded.
  LocalizationManager::LanguageChangedCallbacks();
  return manager;
}

void LocalizationLoader::RefreshLocalizations() {
  LocalizationManager* texts = LocalizationManager::Instance;
  const std::string language = GetLanguage();
  // Without a manager there is nothing to switch, and an unchanged language ends the call early,
  // so frequent calls cost little.
  if (!texts || texts->GetCurrentLanguage() == language) return;
  Apply(*texts, language);
}

std::string LocalizationLoader::GetLanguage() {
  return Engine::Current().GetDevice().Language();
}

bool LocalizationLoader::UseFallback() {
  using Debugging = KQConstants::Debugging;
  // The switch counts only in developer builds, so in a release the fallback is always allowed.
  return !Debugging::IsUsingPersistantOption(Debugging::DisableFallbackLanguage);
}
