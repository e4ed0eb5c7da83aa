/*
 * Decides when the inbox and settings buttons show their marker. The shared base refreshes on the
 * first frame and after each player change through the virtual RefreshNotification, so a subclass
 * supplies just its rule.
 */
#include "ui/drawer/SocialNavigationButtons.h"

#include "engine/resources/ObjectLink.h"
#include "framework/core/Services.h"
#include "framework/values/NormalNumberFormatter.h"
#include "meta/player/PlayerManager.h"
#include "services/adapters/ZRKHelpshift.h"
#include "services/social/InboxService.h"
#include "ui/social/FacebookButtonRig.h"

void PlayerNavigationButton::OnFirstFrame() {
  _playerChanges = Services::Need<PlayerManager>().SomethingAboutThePlayerChangedListeners.Listen(
      [this] { RefreshNotification(); });
  RefreshNotification();
}

void NavigationButtonMessages::Describe(Fields& fields) {
  NavigationButton::Describe(fields);
  fields("NotificationText", NotificationText, FieldRule::Required);
}

void NavigationButtonMessages::RefreshNotification() {
  const int count = static_cast<int>(Services::Need<InboxService>().GetMessages().size());
  RedNotification->SetActive(count > 0);
  NotificationText->Text = NormalNumberFormatter::DisplayInt(count, "n0");
}

void NavigationButtonSettings::RefreshNotification() {
  ZRKHelpshift& support = Services::Need<ZRKHelpshift>();
  // Subscribes on the first refresh, which can be the one in Populate. The subscription is stored
  // before the update is requested, so an immediate answer is heard and its nested refresh skips
  // this block.
  if (!_answers) {
    _answers = support.NotificationListeners.Listen([this] { RefreshNotification(); });
    // A reply may have arrived during the last level.
    support.RequestNotificationUpdate();
  }
  if (RedNotification) {
    RedNotification->SetActive(FacebookButtonRig::GetLabelKey("") == FacebookButtonRig::RECONNECT_KEY ||
                               support.getNotificationCount() > 0);
  }
}
