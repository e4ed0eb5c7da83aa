#include "services/consent/ConsentServices.h"

#include "framework/core/Services.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/privacy/PrivacyDesk.h"
#include "services/consent/GDPRManager.h"
#include "services/online/PlayerInitializer.h"

void MakeConsentServices() {
  if (auto* backEnd = Services::Get<BackEnd>()) PrivacyDesk::Open(*backEnd);
  if (auto* player = Services::Get<PlayerInitializer>()) {
    player->Steps.Add("GDPRManager::Consent", AsyncSeries::Step(GDPRManager::Consent));
  }
}
