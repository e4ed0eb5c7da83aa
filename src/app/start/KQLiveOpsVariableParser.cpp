#include "app/start/KQLiveOpsVariableParser.h"

#include "liveops/store/DynamicExtraMovesStoreProfile.h"
#include "liveops/store/OutOfMovesControlsManager.h"
#include "liveops/store/StoreProfiles.h"
#include "meta/catalogue/UniverseAccessor.h"
#include "meta/progress/AppRatingManager.h"
#include "meta/rewards/MysteryBoxProfiles.h"
#include "meta/rewards/RewardableItemSettings.h"
#include "meta/rewards/VideoAdRewardsModule.h"

// Their defaults are loaded in this order, from data/LiveOps/Defaults.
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
  AddContent<MapSettingsProfile>();
  AddContent<OutOfMovesVisualsProfile>();
  AddContent<AppRatingProfile>();
}
