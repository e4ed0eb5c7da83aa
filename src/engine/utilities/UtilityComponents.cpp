#include "engine/utilities/UtilityComponents.h"

#include "engine/core/ComponentClasses.h"
#include "engine/utilities/AspectRatioScaledTransformView.h"
#include "engine/utilities/FPSDisplay.h"
#include "engine/utilities/MirroredScenery.h"
#include "engine/utilities/PersistantBehaviour.h"
#include "engine/utilities/RewardablesContent.h"

void AddUtilityComponents(ComponentClasses& classes) {
  classes.Add<AspectRatioScaledTransformView>();
  classes.Add<FPSDisplay>();
  classes.Add<MirroredScenery>();
  classes.Add<PersistantBehaviour>();
  classes.Add<RewardablesContent>();
  classes.Add<StoreContent>();
}
