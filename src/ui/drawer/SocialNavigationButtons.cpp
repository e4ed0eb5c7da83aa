#include "ui/drawer/SocialNavigationButtons.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/PlayerManager.h"
#include "services/adapters/ZRKHelpshift.h"
#include "services/social/InboxService.h"
#include "ui/social/FacebookButtonRig.h"

void PlayerNavigationButton::OnFrame() {
  auto* player = _playerChanges ? nullptr : Services::Get<PlayerManager>();
  if (!player) return;
  _playerChanges = player->SomethingAboutThePlayerChangedListeners.Listen([this] { RefreshNotification(); });
  RefreshNotification();
}

void NavigationButtonMessages::Describe(Fields& fields) {
  NavigationButton::Describe(fields);
  fields("NotificationText", NotificationText, FieldRule::Required);
}

void NavigationButtonMessages::RefreshNotification() {
  const auto* inbox = Services::Get<InboxService>();
  const int count = inbox ? static_cast<int>(inbox->GetMessages().size()) : 0;
  RedNotification->SetActive(count > 0);
  NotificationText->Text = NormalNumberFormatter::DisplayInt(count, "n0");
}

void NavigationButtonSettings::RefreshNotification() {
  auto* support = Services::Get<ZRKHelpshift>();
  if (support && !_answers) {
    _answers = support->NotificationListeners.Listen([this] { RefreshNotification(); });
    // One may have come during the last level.
    support->RequestNotificationUpdate();
  }
  if (RedNotification) {
    RedNotification->SetActive(FacebookButtonRig::GetLabelKey("") == FacebookButtonRig::RECONNECT_KEY ||
                               (support && support->getNotificationCount() > 0));
  }
}
