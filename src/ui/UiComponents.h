/*
 * Declares one registration function for each area of the UI and a single function that runs them
 * all on the same ComponentClasses object. The areas are implemented in separate source files, so
 * this header needs none of the component headers.
 */
#pragma once

// Passed by reference only, so the full type is needed just where classes are added.
class ComponentClasses;

// Each function registers the component classes of an area of the UI.
void AddGeneralPopups(ComponentClasses& classes);
void AddLevelPopups(ComponentClasses& classes);
void AddMap(ComponentClasses& classes);
void AddDrawer(ComponentClasses& classes);
void AddPlayerViews(ComponentClasses& classes);
void AddGatePopups(ComponentClasses& classes);
void AddPrivacyPopups(ComponentClasses& classes);
void AddRatingPopups(ComponentClasses& classes);
void AddRewardPopups(ComponentClasses& classes);
void AddRoadPopups(ComponentClasses& classes);
void AddLivesPopups(ComponentClasses& classes);
void AddLiveOpsPopups(ComponentClasses& classes);
void AddRewardViews(ComponentClasses& classes);
void AddSocialPopups(ComponentClasses& classes);
void AddSupportPopups(ComponentClasses& classes);
void AddVideos(ComponentClasses& classes);
void AddStorePopups(ComponentClasses& classes);
void AddMissionPopups(ComponentClasses& classes);

/// Registers the component classes of all these areas.
inline void AddUiComponents(ComponentClasses& classes) {
  // A new area needs a call here besides its declaration above. Without the call the code still
  // builds, but this function leaves the area's classes out.
  AddGeneralPopups(classes);
  AddLevelPopups(classes);
  AddMap(classes);
  AddDrawer(classes);
  AddPlayerViews(classes);
  AddGatePopups(classes);
  AddPrivacyPopups(classes);
  AddRatingPopups(classes);
  AddRewardPopups(classes);
  AddRoadPopups(classes);
  AddLivesPopups(classes);
  AddLiveOpsPopups(classes);
  AddRewardViews(classes);
  AddSocialPopups(classes);
  AddSupportPopups(classes);
  AddVideos(classes);
  AddStorePopups(classes);
  AddMissionPopups(classes);
}
