/*
 * Registers the popups for data requests, deletion and consent as component classes. GDPRPopup is
 * left out, as it only serves as their base.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/privacy/GDPRPopup.h"
#include "ui/popups/privacy/GDPRSoftSellConsentPopup.h"

void AddPrivacyPopups(ComponentClasses& classes) {
  classes.Add<GDPRRequestDataSubmitPopup>();
  classes.Add<GDPRRequestDataStatusPopup>();
  classes.Add<GDPRDeleteDataSubmitPopup>();
  classes.Add<GDPRGoodbyePopup>();
  classes.Add<GDPRSoftSellConsentPopup>();
}
