/*
 * Asks for permission to send notifications and passes the answer to OSNotification. A flag in the
 * session data requests the question: TryToShowAfterLevel reads it, and OnEnable clears it once
 * the popup appears, so that the same request doesn't bring it up again.
 */
#include "ui/popups/rating/StayUpToDatePopup.h"

#include "context/OSNotification.h"
#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "meta/progress/ClientSessionData.h"
#include "presentation/popups/QuestionPopups.h"

void StayUpToDatePopup::Describe(Fields& fields) {
  Popup::Describe(fields);
  fields("YesPleaseButton", YesPleaseButton, FieldRule::Required);
  fields("NoThanksButton", NoThanksButton, FieldRule::Required);
}

bool StayUpToDatePopup::TryToShowAfterLevel() {
  const bool isOpen =
      !OSNotification::HasAnswered() || OSNotification::GetPermission() == NotificationPermission::DECLINED;
  // The popup comes last in the condition, because opening it is a side effect that must wait for
  // the other two checks. A null popup makes the result false.
  return Services::Need<ClientSessionData>().ShouldAskForNotifications && isOpen &&
         QuestionPopups::OpenNotificationsPermissionPopup();
}

void StayUpToDatePopup::OnEnable() {
  Services::Need<ClientSessionData>().ShouldAskForNotifications = false;
}

void StayUpToDatePopup::OnStart() {
  OnAnswer(NoThanksButton, [this] { Back(); });
  OnAnswer(YesPleaseButton, [this] {
    OSNotification::SetPermission(NotificationPermission::ACCEPTED);
    Close();
  });
}

void StayUpToDatePopup::Back() {
  OSNotification::SetPermission(NotificationPermission::DECLINED);
  Close();
}

Popup* QuestionPopups::OpenNotificationsPermissionPopup() {
  return Open<StayUpToDatePopup>("StayUpToDatePopup");
}
