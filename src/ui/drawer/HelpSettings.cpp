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
  if (auto* support = Services::Get<ZRKHelpshift>()) {
    _onNotification = support->NotificationListeners.Listen([this] { ShowBadge(); });
  }
  if (PrivacyPolicyButton) {
    PrivacyPolicyButton->Clicked.ListenForever([] {
      AnalyticsEventService::Send(Events::SettingsPrivacyPolicy);
      ProblemPopups::OpenPage(GDPRManager::GetPrivacyPolicyUrl());
    });
  }
  if (!DataButton) return;
  DataButton->Object().SetActive(GDPRManager::DeviceIsInGDPRCountry());
  DataButton->Clicked.ListenForever([] {
    AnalyticsEventService::Send(Events::SettingsData);
    PrivacyPopups::OpenGDPRDataPopup();
  });
}

void HelpSettings::OpenHelp() {
  auto* support = Services::Get<ZRKHelpshift>();
  const bool isOpen = support && support->OpenHelp();
  AnalyticsEventService::Send(Events::SettingsHelp);
  if (!isOpen) ProblemPopups::ShowNoInternetPopup();
}

void HelpSettings::ShowBadge() {
  const auto* support = Services::Get<ZRKHelpshift>();
  if (HelpNotificationBadge) HelpNotificationBadge->SetActive(support && support->getNotificationCount() > 0);
}
