/*
 * The constructor registers the game's content classes with the base class through AddContent and
 * has no other work. The class is given as the template argument, so new content needs its header
 * and one call here. The position of a call matters, as it decides when the defaults of that class
 * are loaded.
 */
#include "app/start/KQLiveOpsVariableParser.h"

#include "guidance/missions/CategorizedMissionProfiles.h"
#include "guidance/story/StoryMissionProfiles.h"
#include "guidance/tutorials/TutorialManagerService.h"
#include "liveops/events/SagaMapBadgesManager.h"
#include "liveops/store/DynamicExtraMovesStoreProfile.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "liveops/store/StoreProfiles.h"
#include "meta/catalogue/MapSettingsProfile.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/rewards/FacebookRewardsModule.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/rewards/VideoAdRewardsModule.h"
#include "services/social/LocalNotifications.h"

// The defaults are loaded in this order from data/LiveOps/Defaults, starting with the two largest files.
KQLiveOpsVariableParser::KQLiveOpsVariableParser() {
  AddContent<StoryMissionDataProfile>();
  AddContent<TutorialManagementDataProfile>();
  AddContent<StandardRewardsMysteryBoxesProfile>();
  AddContent<CustomRewardsMysteryBoxesProfile>();
  AddContent<RewardsMysteryBoxTriggerPointsProfile>();
  AddContent<RewardableItemSettingsProfile>();
  // One class serves four product lists, so each registration passes its own supplier key. The
  // other calls pass none and are told apart by the class alone.
  AddContent<StoreProductsProfile>(StoreProductsProfile::StoreIAPSupplierKey);
  AddContent<StoreProductsProfile>(StoreProductsProfile::StoreSoftSupplierKey);
  AddContent<StoreProductsProfile>(StoreProductsProfile::PromoHardSupplierKey);
  AddContent<StoreProductsProfile>(StoreProductsProfile::PromoSoftSupplierKey);
  AddContent<DynamicExtraMovesStoreProfile>();
  AddContent<StoreFrontProfile>();
  AddContent<StoreVisualsProfile>();
  AddContent<AppRatingProfile>();
  AddContent<FacebookRewardsProfile>();
  AddContent<VideoAdRewardsProfile>();
  AddContent<LocalNotificationsProfile>();
  AddContent<StoryMissionSystemSettingsProfile>();
  AddContent<StoryMissionListProfile>();
  AddContent<TutorialManagementOptionSelectionProfile>();
  AddContent<MapSettingsProfile>();
  AddContent<SagaMapBadgesProfile>();
  AddContent<OutOfMovesVisualsProfile>();
  // Mission data, available missions and settings are three separate contents. The story missions
  // are divided in a similar way, but their data stands at the very top, far from their settings
  // and list.
  AddContent<MissionDataProfile>();
  AddContent<AvailableMissionsProfile>();
  AddContent<MissionSystemSettingsProfile>();
}
