/*
 * Creates the download client, the content manager and the refresh manager, and connects them to
 * the services that must react to new content. Start steps load the installed content first. After
 * that, responders pass each change on to the texts, the live-ops variables and the universe. The
 * first two report back at once, while the universe calls `done` itself.
 */
#include "services/downloads/DownloadServices.h"

#include "context/StartSteps.h"
#include "engine/core/Engine.h"
#include "framework/content/LiveOpsVariableService.h"
#include "framework/core/SafeInvoke.h"
#include "framework/core/Services.h"
#include "framework/localization/LocalizationManager.h"
#include "framework/network/HttpClient.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "sdk/downloads/DownloadsClient.h"
#include "services/adapters/LeanplumGameService.h"
#include "services/adapters/RecordsFolder.h"
#include "services/adapters/ZRKHelpshift.h"
#include "services/content/DLCManager.h"
#include "services/downloads/DataRefreshManager.h"
#include "services/online/GameSparksService.h"

namespace {

/// Loads the texts again after downloaded ones were added or removed.
void ReloadTexts() {
  // Without a localization manager there are no loaded texts to replace.
  LocalizationManager* texts = LocalizationManager::Instance;
  if (!texts) return;
  // English is the fallback language.
  for (const std::string& language : {std::string("English"), texts->GetCurrentLanguage()}) {
    // If loading fails, the previous texts are kept.
    texts->LoadLanguage(language);
    texts->ClearMissingLanguages();
  }
  // Sent after both languages are loaded, so that listeners don't read a mix of old and new texts.
  LocalizationManager::LanguageChangedCallbacks();
  // The device's language may have been added.
  SafeInvoke(Services::Need<DataRefreshManager>().RefreshTexts);
}

bool HasTexts(const DLCManifest& content) {
  return std::ranges::any_of(content.bundles, [](const DLCBundle& bundle) {
    return std::ranges::any_of(
        bundle.Files, [](const std::string& file) { return file.starts_with("Data/Localizations/"); });
  });
}

}  // namespace

void MakeDownloadServices(Services& services, StartSteps& steps) {
  auto& service = services.Set(std::make_shared<DownloadsClient>(Services::Need<OnlineStore>()));
  auto& content = services.Set(std::make_shared<DLCManager>(Engine::Current().Options().PersistentFolder,
                                                            service, Services::Need<HttpClient>()));
  // Looked up at each call, so the log-in state is current. The store and the HTTP client,
  // however, must exist before this function runs.
  content.IsLoggedIn = [] { return Services::Need<GameSparksService>().IsLoggedIn(); };
  // Tells whether the installed content has texts. Shared, because the start step and the
  // responder use it after this function has returned.
  const auto hasTexts = std::make_shared<bool>(false);
  steps.Add("DLCManager::InitializeCritical", [&content, hasTexts] {
    content.InitializeCritical();
    *hasTexts = HasTexts(content.LocalManifest());
    if (*hasTexts) ReloadTexts();
  });
  steps.Add("DLCManager::InitializeNonCritical", [&content] { content.InitializeNonCritical(); });

  // The flag is renewed even if nothing changed. If a bundle with texts is withdrawn, it goes from
  // true to false, and the old value still causes the reload.
  content.AddResponder([&content, hasTexts](bool didChange, const DLCManager::Callback& done) {
    // Also reloads the texts if the downloaded ones were just removed.
    const bool hadTexts = std::exchange(*hasTexts, HasTexts(content.LocalManifest()));
    if (didChange && (*hasTexts || hadTexts)) ReloadTexts();
    done();
  });
  content.AddResponder([](bool didChange, const DLCManager::Callback& done) {
    Services::Need<LiveOpsVariableService>().ApplyDownloadedContent(didChange);
    done();
  });
  content.AddResponder([](bool didChange, const DLCManager::Callback& done) {
    Services::Need<UniverseAccessor>().ApplyDownloadedContent(didChange, done);
  });

  const auto refreshing = std::make_shared<DataRefreshManager>(content);
  refreshing->UpdateVariables = [](const DataRefreshManager::Action& done) {
    Services::Need<LeanplumGameService>().ForceLeanplumUpdate(true, done);
  };
  refreshing->RequestNotificationUpdate = [] { Services::Need<ZRKHelpshift>().RequestNotificationUpdate(); };
  // Set under its own type in any case, because `ReloadTexts` and `DataRefreshManager::Instance`
  // look it up that way.
  services.Set(refreshing);
  // Tests may have installed their own service.
  if (!Services::Get<IDataRefreshing>()) services.Set<IDataRefreshing>(refreshing);
}
