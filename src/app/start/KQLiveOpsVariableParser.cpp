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

// Order in which the defaults are loaded from data/LiveOps/Defaults.
KQLiveOpsVariableParser::KQLiveOpsVariableParser() {
  AddContent<StandardRewardsMysteryBoxesProfile>();
  AddContent<CustomRewardsMysteryBoxesProfile>();
  AddContent<RewardsMysteryBoxTriggerPointsProfile>();
  AddContent<RewardableItemSettingsProfile>();
  AddContent<StoreProductsProfile>(StoreProductsProfile::StoreIAPSupplierKey);
  AddContent<StoreProductsProfile>(StoreProductsProfile::StoreSoftSupplierKey);
  AddContent<StoreProductsProfile>(StoreProductsProfile::PromoHardSupplierKey);
  AddContent<StoreProductsProfile>(StoreProductsProfile::PromoSoftSupplierKey);
  AddContent<DynamicExtraMovesStoreProfile>();
  AddContent<StoreFrontProfile>();
  AddContent<StoreVisualsProfile>();
  AddContent<VideoAdRewardsProfile>();
  AddContent<FacebookRewardsProfile>();
  AddContent<MapSettingsProfile>();
  AddContent<SagaMapBadgesProfile>();
  AddContent<OutOfMovesVisualsProfile>();
  AddContent<AppRatingProfile>();
  AddContent<LocalNotificationsProfile>();
  AddContent<MissionDataProfile>();
  AddContent<AvailableMissionsProfile>();
  AddContent<MissionSystemSettingsProfile>();
  AddContent<StoryMissionDataProfile>();
  AddContent<StoryMissionListProfile>();
  AddContent<StoryMissionSystemSettingsProfile>();
  AddContent<TutorialManagementDataProfile>();
  AddContent<TutorialManagementOptionSelectionProfile>();
}
