/*
 * Connects the help, privacy and data buttons to their popups and pages, and keeps the support
 * badge in step with the notification count, both on notifications and when the section is
 * enabled.
 */
#include "ui/drawer/HelpSettings.h"

#include "context/KQAnalyticsOptions.h"
#include "engine/resources/ObjectLink.h"
#include "framework/analytics/AnalyticsEventService.h"
#include "framework/core/Services.h"
#include "presentation/popups/PrivacyPopups.h"
#include "presentation/popups/ProblemPopups.h"
#include "services/adapters/ZRKHelpshift.h"
#include "services/consent/GDPRManager.h"

using Events = KQAnalyticsEventOptions;

void HelpSettings::Describe(Fields& fields) {
  fields("HelpButton", HelpButton, FieldRule::Required);
  fields("PrivacyPolicyButton", PrivacyPolicyButton);
  fields("DataButton", DataButton);
  fields("HelpNotificationBadge", HelpNotificationBadge);
}

void HelpSettings::OnCreate() {
  HelpButton->Clicked.ListenForever([this] { OpenHelp(); });
  _onNotification = Services::Need<ZRKHelpshift>().NotificationListeners.Listen([this] { ShowBadge(); });
  // This button and the data button are optional fields, so a layout may omit them.
  if (PrivacyPolicyButton) {
    PrivacyPolicyButton->Clicked.ListenForever([] {
      AnalyticsEventService::Send(Events::SettingsPrivacyPolicy);
      ProblemPopups::OpenPage(GDPRManager::GetPrivacyPolicyUrl());
    });
  }
  if (!DataButton) return;
  // Checked once at creation; a later change of country doesn't affect the button.
  DataButton->Object().SetActive(GDPRManager::DeviceIsInGDPRCountry());
  DataButton->Clicked.ListenForever([] {
    AnalyticsEventService::Send(Events::SettingsData);
    PrivacyPopups::OpenGDPRDataPopup();
  });
}

void HelpSettings::OpenHelp() {
  const bool isOpen = Services::Need<ZRKHelpshift>().OpenHelp();
  // Sent whether or not help could be opened. The popup below appears just for the failure.
  AnalyticsEventService::Send(Events::SettingsHelp);
  if (!isOpen) ProblemPopups::ShowNoInternetPopup();
}

void HelpSettings::ShowBadge() {
  // The count is read anew each time, so the badge also disappears once it is back to zero.
  if (HelpNotificationBadge)
    HelpNotificationBadge->SetActive(Services::Need<ZRKHelpshift>().getNotificationCount() > 0);
}
