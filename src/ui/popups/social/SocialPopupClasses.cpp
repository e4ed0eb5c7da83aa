#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/social/FacebookFriendsPopup.h"
#include "ui/popups/social/GameServicesPopup.h"
#include "ui/popups/social/ServerLoginPopup.h"
#include "ui/popups/social/SocialLoginPopup.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"
#include "ui/social/FacebookButtonRig.h"

void AddSocialPopups(ComponentClasses& classes) {
  classes.Add<AskOrSendLivesFriendCell>();
  classes.Add<AskOrSendLivesPopup>();
  classes.Add<FacebookButtonRig>();
  classes.Add<FriendRowCell>();
  classes.Add<GameServicesCell>();
  classes.Add<GameServicesPopup>();
  classes.Add<InviteFriendsPopup>();
  classes.Add<ServerLoginPopup>();
  classes.Add<SocialLoginPopup>();
  classes.Add<SocialPlayerRankView>();
  classes.Add<SocialWheelPopupComponentView>();
}
