/*
 * Makes a box clearable in layers and a blocker of falling, matching and clearing in its cell.
 */
#include "level/rules/elements/Box.h"

#include "level/match3/elements/LayeredElementExtension.h"

void Box::LoadAllData() {
  AddAbilityTag<ClearableTag>();
  AddBlockingTag<CascadableTag>();
  AddBlockingTag<MatchableTag>();
  AddBlockingTag<ClearableTag>();
  AddExtension<LayeredElementExtension>();
}
