/*
 * Adds the utility components to the given registry. Each class must be listed by its type, since
 * nothing here finds components by itself.
 */
#include "engine/utilities/UtilityComponents.h"

#include "engine/core/ComponentClasses.h"
#include "engine/utilities/AspectRatioScaledTransformView.h"
#include "engine/utilities/EngineSafeAsyncPump.h"
#include "engine/utilities/FPSDisplay.h"
#include "engine/utilities/PersistantBehaviour.h"

void AddUtilityComponents(ComponentClasses& classes) {
  classes.Add<AspectRatioScaledTransformView>();
  classes.Add<EngineSafeAsyncPump>();
  classes.Add<FPSDisplay>();
  classes.Add<PersistantBehaviour>();
}
