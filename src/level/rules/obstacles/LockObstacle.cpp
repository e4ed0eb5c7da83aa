/*
 * Builds the lock from tags on the overlay layer: it can be cleared itself, while it blocks
 * falling, clearing and touching.
 */
#include "level/rules/obstacles/LockObstacle.h"

#include "level/match3/elements/LayeredElementExtension.h"

LockObstacle::LockObstacle() {
  AppendId("lock");
  SetLayer<OverlayLayer>();
}

void LockObstacle::LoadAllData() {
  AddAbilityTag<ClearableTag>();
  AddAbilityTag<IgnoreAdjacentHitsTag>();
  AddBlockingTag<CascadableTag>();
  AddBlockingTag<ClearableTag>();
  AddBlockingTag<TouchableTag>();
  AddExtension<LayeredElementExtension>();
}
