/*
 * Registers the general popup classes with the component classes passed in by the caller. It
 * creates no popup itself: that happens in the opening functions, which name the class and the
 * template to use.
 */
#include "engine/core/ComponentClasses.h"
#include "ui/UiComponents.h"
#include "ui/popups/general/AnimatedPanelTutorialPopup.h"
#include "ui/popups/general/BannerPopup.h"
#include "ui/popups/general/ClaimBoosterTutorialPopup.h"
#include "ui/popups/general/DeliveryTaskRewardPopup.h"
#include "ui/popups/general/ForceUpdatePopup.h"
#include "ui/popups/general/LevelErrorPopup.h"
#include "ui/popups/general/LoadingPopup.h"
#include "ui/popups/general/MissionSkipPopup.h"
#include "ui/popups/general/MultiActionPopup.h"
#include "ui/popups/general/ProblemOkPopup.h"
#include "ui/popups/general/SimpleActionPopup.h"
#include "ui/popups/general/SimpleInfoPopup.h"
#include "ui/popups/general/Static3PanelTutorialPopup.h"

// The types are given as template arguments, so their headers must be included above. A new popup
// class of this group needs both an include and an entry here.
void AddGeneralPopups(ComponentClasses& classes) {
  classes.Add<AnimatedPanelTutorialPopup>();
  classes.Add<BannerPopup>();
  classes.Add<ClaimBoosterTutorialPopup>();
  classes.Add<DeliveryTaskRewardPopup>();
  classes.Add<ForceUpdatePopup>();
  classes.Add<LevelErrorPopup>();
  classes.Add<LoadingPopup>();
  classes.Add<MissionSkipPopup>();
  classes.Add<MultiActionPopup>();
  classes.Add<ProblemOkPopup>();
  classes.Add<SimpleActionPopup>();
  classes.Add<SimpleInfoPopup>();
  classes.Add<Static3PanelTutorialPopup>();
}
