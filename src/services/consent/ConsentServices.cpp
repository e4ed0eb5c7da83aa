#include "services/consent/ConsentServices.h"

#include "framework/core/Services.h"
#include "services/consent/GDPRManager.h"
#include "services/online/PlayerInitializer.h"

void MakeConsentServices() {
  Services::Need<PlayerInitializer>().Steps.Add("GDPRManager::Consent",
                                                AsyncSeries::Step(GDPRManager::Consent));
}
