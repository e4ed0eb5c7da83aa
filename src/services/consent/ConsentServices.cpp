/*
 * Adds the consent step to the player's steps and deletes the downloaded privacy page when a
 * player leaves; the removal takes an error code, so a missing file or a failure throws nothing.
 */
#include "services/consent/ConsentServices.h"

#include <filesystem>

#include "framework/core/Services.h"
#include "meta/account/AccountManager.h"
#include "services/consent/GDPRManager.h"
#include "services/online/PlayerInitializer.h"

void MakeConsentServices() {
  Services::Need<PlayerInitializer>().Steps.Add("GDPRManager::Consent",
                                                AsyncSeries::Step(GDPRManager::Consent));
  Services::Need<AccountManager>().PlayerLeft.ListenForever([] {
    // The page may contain a copy of the player's data.
    std::error_code error;
    std::filesystem::remove(GDPRManager::GetPageFile(), error);
  });
}
