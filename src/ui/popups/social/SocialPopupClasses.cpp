/*
 * Adds the social popups, their list cells and the Facebook button to the given component classes.
 * The entries are in alphabetical order, so a missing one is easy to spot.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/social/DeviceLoginPopup.h"
#include "ui/popups/social/FacebookFriendsPopup.h"
#include "ui/popups/social/GameServicesPopup.h"
#include "ui/popups/social/ServerLoginPopup.h"
#include "ui/popups/social/SocialWheelPopupComponentView.h"
#include "ui/social/FacebookButtonRig.h"

void AddSocialPopups(ComponentClasses& classes) {
  classes.Add<AskOrSendLivesFriendCell>();
  classes.Add<AskOrSendLivesPopup>();
  // The device and server logins are added under their own classes; their common base,
  // SocialLoginPopup, is not.
  classes.Add<DeviceLoginPopup>();
  classes.Add<FacebookButtonRig>();
  classes.Add<FriendRowCell>();
  classes.Add<GameServicesCell>();
  classes.Add<GameServicesPopup>();
  classes.Add<InviteFriendsPopup>();
  classes.Add<KnownPersonCell>();
  classes.Add<ServerLoginPopup>();
  classes.Add<SocialPlayerRankView>();
  classes.Add<SocialWheelPopupComponentView>();
}
