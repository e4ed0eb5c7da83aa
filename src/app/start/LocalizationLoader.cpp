#include "app/start/LocalizationLoader.h"

#include "context/KQConstants.h"
#include "engine/core/Engine.h"
#include "engine/platform/DeviceInformation.h"
#include "framework/localization/ILanguageLoader.h"
#include "framework/localization/LocalizationManager.h"

std::shared_ptr<LocalizationManager> LocalizationLoader::LoadLocalizations() {
  auto manager = std::make_shared<LocalizationManager>(
      DefaultLanguage, std::make_shared<SingleFileJsonLanguageLoader>(BaseFolder));
  const std::string language = GetLanguage();
  manager->SetFallbackLanguageTo(language != DefaultLanguage && UseFallback() ? DefaultLanguage : "");
  manager->SwitchToLanguageIfAvailable(language);
  // The first scene's labels have been waiting for their texts.
  LocalizationManager::LanguageChangedCallbacks();
  return manager;
}

std::string LocalizationLoader::GetLanguage() {
  return Engine::Current().GetDevice().Language();
}

bool LocalizationLoader::UseFallback() {
  using Debugging = KQConstants::Debugging;
  return !Debugging::IsUsingPersistantOption(Debugging::DisableFallbackLanguage);
}
