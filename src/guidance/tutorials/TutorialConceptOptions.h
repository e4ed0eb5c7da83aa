/*
 * Defines the strings that tie tutorials to the game: concept keys say what is explained, trigger
 * points say when it may start. Content maps a concept key to a sequence identifier, and the
 * sequence names its trigger point; `TutorialManagerService` joins them by looking up these
 * strings. The constants carry no state, and the functions gather them into vectors of copies.
 * Changing a value therefore cuts the link to content that still uses the old string, while
 * renaming a constant does not.
 */
#pragma once

#include <string>
#include <vector>

/// Concepts explained by tutorials. Levels, gates and screens refer to a concept; content assigns a sequence
/// to it.
struct TutorialConceptOptions {
  static constexpr const char* CombineSpecialsTutorial = "combine-specials";
  static constexpr const char* MissiclesTutorial = "missicles";
  static constexpr const char* PushPopTutorial = "push-pop";
  static constexpr const char* BonBombTutorial = "bon-bomb";
  static constexpr const char* SnowConeSpecialTutorial = "snow-cone-special";
  static constexpr const char* FacePopSpecialTutorial = "face-pop-special";
  static constexpr const char* JawbreakersTutorial = "jawbreaker";
  static constexpr const char* SundaeBlockerTutorial = "sundae-blocker";
  static constexpr const char* RootBeerFloatTutorial = "root-beer-float";
  static constexpr const char* ConveyorBeltTutorial = "conveyor-belts";
  static constexpr const char* ICEYMachineTutorial = "icey-machine";
  static constexpr const char* IceTutorial = "ice";
  static constexpr const char* CaramelLockTutorial = "caramel-lock";
  static constexpr const char* FlipperTutorial = "flipper";
  static constexpr const char* IcePopDispenserTutorial = "ice-pop-dispenser";
  static constexpr const char* WrapperTutorial = "wrapper";
  static constexpr const char* SprinkleCannonTutorial = "sprinkle-cannon";
  static constexpr const char* ColorEnergizerTutorial = "color-energizer";
  // Content has to use the literal, which here has little in common with the constant's name.
  static constexpr const char* FulfillModeTutorial = "complete-orders";
  static constexpr const char* UnpackingModeTutorial = "unpackin-mode";
  static constexpr const char* HarvestModeTutorial = "harvest-mode";
  static constexpr const char* CollectModeTutorial = "collect-mode";
  static constexpr const char* BossIntroTutorial = "boss-intro";
  static constexpr const char* BossStunTutorial = "boss-stun";
  static constexpr const char* BossCannonTutorial = "boss-cannon";
  static constexpr const char* BossSwipeTutorial = "boss-swipe";
  static constexpr const char* BossSlapTutorial = "boss-slap";
  static constexpr const char* MysteryBoxTutorial = "mystery-box";
  // The keys of the next three boosters also differ from their constants' names. The booster
  // reminders further down reuse these keys with a suffix.
  static constexpr const char* BoosterLineClearVerticalTutorial = "rocket-pop";
  static constexpr const char* BoosterLineClearHorizontalTutorial = "tornado-pop";
  static constexpr const char* BoosterTilePopTutorial = "scoop";
  static constexpr const char* PlusMovesPreBoosterTutorial = "plus-moves-pre-booster";
  static constexpr const char* SnowConeBoosterTutorial = "snow-cone-booster";
  static constexpr const char* FacePopBoosterTutorial = "face-pop-booster";
  static constexpr const char* GateIntroTutorial = "gate-intro";
  static constexpr const char* GateSkipTutorial = "gate-skip";
  static constexpr const char* DeliveryIntroTutorial = "deliveries-intro";
  static constexpr const char* ShopIntroTutorial = "shop-intro";
  static constexpr const char* ShopEnterFirstLevelTutorial = "shop-enter-first-level";
  static constexpr const char* ShopEnterSecondLevelTutorial = "shop-enter-second-level";
  static constexpr const char* InventoryTutorial = "inventory";
  static constexpr const char* UnlimitedBoosterTutorial = "unlimited-booster-intro";
  static constexpr const char* GenericMidGameBoosterReminder = "generic-mid-game-booster-reminder";
  // Each booster reminder is the key of the booster's tutorial plus `-reminder`, so `scoop` gives
  // `scoop-reminder`. They are separate keys, so a reminder can have a different sequence from the
  // tutorial.
  static constexpr const char* BoosterReminderTilePop = "scoop-reminder";
  static constexpr const char* BoosterReminderLineClearVertical = "rocket-pop-reminder";
  static constexpr const char* BoosterReminderLineClearHorizontal = "tornado-pop-reminder";
  // For testing tutorials.
  static constexpr const char* Testing1 = "zzz-Test-1";
  // The `zzz` prefix puts the test concepts behind the others when keys are sorted alphabetically.
  static constexpr const char* Testing2 = "zzz-Test-2";
  static constexpr const char* Testing3 = "zzz-Test-3";
  static constexpr const char* Testing4 = "zzz-Test-4";
  static constexpr const char* Testing5 = "zzz-Test-5";
  static constexpr const char* Testing6 = "zzz-Test-6";
  static constexpr const char* Testing7 = "zzz-Test-7";
  static constexpr const char* Testing8 = "zzz-Test-8";
  static constexpr const char* Testing9 = "zzz-Test-9";

  using Concepts = std::vector<std::string>;
  // Includes the test concepts, so a caller that doesn't want them must filter the result.
  static Concepts GetAllTutorialConceptsForDisplay();
  /// Counted as seen if the player skips the tutorials about shops.
  static Concepts GetAllOptOutShopTutorials();
  /// Not shown while the shops are disabled.
  static Concepts GetAllShopFeatureRelatedTutorials();
  // Leaves out `GenericMidGameBoosterReminder`, whose key names no particular booster.
  static Concepts GetAllReminderBoosterSpecificConcepts();
};

/// Points of the game at which a tutorial may start.
struct TutorialTriggerPoints {
  // The `TriggerPoint` of a sequence must equal one of these strings, or its concept is not listed
  // for any trigger.
  static constexpr const char* EnterLevel = "enter_level";
  static constexpr const char* TapNode = "tap_node";
  static constexpr const char* ExitLevel = "exit_level";
  static constexpr const char* EnterMap = "enter_map";
  static constexpr const char* OpenPopup = "open_popup";
  static constexpr const char* MidLevel = "mid_level";

  // `TutorialManagerService::UpdateData` creates one concept list for each value returned here and
  // ignores sequences with other trigger points. A new constant must therefore be added here as
  // well. The order doesn't influence which concepts a trigger point gets.
  static std::vector<std::string> GetAllTriggerPoints() {
    return {EnterLevel, MidLevel, TapNode, ExitLevel, EnterMap, OpenPopup};
  }
};
