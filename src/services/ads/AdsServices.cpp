/*
 * Creates the ads manager, registers it in the context and adds its start step.
 */
#include "services/ads/AdsServices.h"

#include "context/ApplicationContext.h"
#include "context/StartSteps.h"
#include "services/ads/AdsManager.h"

void MakeAdsServices(ApplicationContext& context, StartSteps& steps) {
  steps.Add("AdsManager", context.Set(std::make_shared<AdsManager>()));
}
