#include "services/consent/ConsentServices.h"

#include "framework/core/Services.h"
#include "sdk/backend/BackEnd.h"
#include "sdk/privacy/PrivacyDesk.h"
#include "services/consent/GDPRManager.h"
#include "services/online/PlayerInitializer.h"

void MakeConsentServices() {
  PrivacyDesk::Open(Services::Need<BackEnd>());
  Services::Need<PlayerInitializer>().Steps.Add("GDPRManager::Consent",
                                                AsyncSeries::Step(GDPRManager::Consent));
}
