/*
 * Asks the player for a rating, records the answer in the player's rating history and reports each
 * step to analytics with the source stored there. AttemptShowRating opens the popup if
 * PopupShouldTrigger is set. A low rating then leads to another popup, and a high one to the app's
 * page.
 */
#include "ui/popups/rating/RateThisAppPopup.h"

#include "context/ApplicationContext.h"
#include "context/KQAnalyticsOptions.h"
#include "context/KQConstants.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "meta/player/PlayerData.h"
#include "meta/player/PlayerManager.h"
#include "presentation/popups/ProblemPopups.h"
#include "presentation/popups/QuestionPopups.h"

namespace {

// Returns a reference, so that assignments through it change the player data itself.
RatingHistoryData& History() {
  return Services::Need<PlayerManager>().PlayerData().History.AppRating;
}

void Send(const char* event) {
  AnalyticsEventService::Send(event, {{BaseAnalytics::Parameters::Source, History().Source}});
}

}  // namespace

void RateThisAppPopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("GiveLowRating", GiveLowRating, FieldRule::Required);
  fields("GiveHighRating", GiveHighRating, FieldRule::Required);
}

bool RateThisAppPopup::WillShowRating() {
  return History().PopupShouldTrigger;
}

void RateThisAppPopup::AttemptShowRating() {
  // The flag is cleared as it is read, so a second call opens nothing until it is set again.
  if (std::exchange(History().PopupShouldTrigger, false)) QuestionPopups::OpenRateThisAppPopup();
}

void RateThisAppPopup::OnStart() {
  Send(KQAnalyticsEventOptions::RateScreenViewed);
  OnAnswer(GiveLowRating, [this] { GaveLowRating(); });
  OnAnswer(GiveHighRating, [this] { GaveHighRating(); });
}

void RateThisAppPopup::GaveLowRating() {
  // The history stores 1 for a low rating and 2 for a high one.
  History().RatingGiven = 1;
  Send(KQAnalyticsEventOptions::RatedLow);
  Close();
  QuestionPopups::OpenSendToCSPopup();
}

void RateThisAppPopup::GaveHighRating() {
  History().RatingGiven = 2;
  Send(KQAnalyticsEventOptions::RatedHigh);
  Close();
  ProblemPopups::OpenPage(KQConstants::AppURL);
}

Popup* QuestionPopups::OpenRateThisAppPopup() {
  return Show(Make<RateThisAppPopup>("RateThisAppPopup"), false);
}
