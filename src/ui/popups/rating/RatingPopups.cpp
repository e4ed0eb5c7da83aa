/*
 * Registers the popups about rating, customer support and notifications with the component classes
 * that the caller passes in.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/rating/RateThisAppPopup.h"
#include "ui/popups/rating/SendToCSPopup.h"
#include "ui/popups/rating/StayUpToDatePopup.h"

void AddRatingPopups(ComponentClasses& classes) {
  classes.Add<RateThisAppPopup>();
  classes.Add<SendToCSPopup>();
  classes.Add<StayUpToDatePopup>();
}
