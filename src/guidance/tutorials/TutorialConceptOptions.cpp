/*
 * Builds lists of concept keys from the constants of `TutorialConceptOptions`. One list holds
 * every declared concept, test concepts included; the others pick out smaller groups for code that
 * treats shops or booster reminders differently. Each call returns a new vector of string copies,
 * so a caller may change its result freely. Nothing links a constant to these lists automatically:
 * a new concept has to be added by hand to each list it belongs to.
 */
#include "guidance/tutorials/TutorialConceptOptions.h"

using Options = TutorialConceptOptions;

Options::Concepts Options::GetAllTutorialConceptsForDisplay() {
  // Keeps the order of the declarations in the header, which makes it easier to spot a concept
  // that was left out.
  return {CombineSpecialsTutorial,
          MissiclesTutorial,
          PushPopTutorial,
          BonBombTutorial,
          SnowConeSpecialTutorial,
          FacePopSpecialTutorial,
          JawbreakersTutorial,
          SundaeBlockerTutorial,
          RootBeerFloatTutorial,
          ConveyorBeltTutorial,
          ICEYMachineTutorial,
          IceTutorial,
          CaramelLockTutorial,
          FlipperTutorial,
          IcePopDispenserTutorial,
          WrapperTutorial,
          SprinkleCannonTutorial,
          ColorEnergizerTutorial,
          FulfillModeTutorial,
          UnpackingModeTutorial,
          HarvestModeTutorial,
          CollectModeTutorial,
          BossIntroTutorial,
          BossStunTutorial,
          BossCannonTutorial,
          BossSwipeTutorial,
          BossSlapTutorial,
          MysteryBoxTutorial,
          BoosterLineClearVerticalTutorial,
          BoosterLineClearHorizontalTutorial,
          BoosterTilePopTutorial,
          PlusMovesPreBoosterTutorial,
          SnowConeBoosterTutorial,
          FacePopBoosterTutorial,
          GateIntroTutorial,
          GateSkipTutorial,
          DeliveryIntroTutorial,
          ShopIntroTutorial,
          ShopEnterFirstLevelTutorial,
          ShopEnterSecondLevelTutorial,
          InventoryTutorial,
          UnlimitedBoosterTutorial,
          GenericMidGameBoosterReminder,
          BoosterReminderTilePop,
          BoosterReminderLineClearVertical,
          BoosterReminderLineClearHorizontal,
          Testing1,
          Testing2,
          Testing3,
          Testing4,
          Testing5,
          Testing6,
          Testing7,
          Testing8,
          Testing9};
}

Options::Concepts Options::GetAllOptOutShopTutorials() {
  return {ShopIntroTutorial, ShopEnterFirstLevelTutorial, ShopEnterSecondLevelTutorial};
}

// A superset of the opt-out list. `GetTutorialConceptsForTriggerPoint` erases exactly these keys
// while the shops are inactive, so a concept added here is no longer offered then.
Options::Concepts Options::GetAllShopFeatureRelatedTutorials() {
  return {ShopIntroTutorial, ShopEnterFirstLevelTutorial, ShopEnterSecondLevelTutorial, InventoryTutorial,
          UnlimitedBoosterTutorial};
}

Options::Concepts Options::GetAllReminderBoosterSpecificConcepts() {
  return {BoosterReminderTilePop, BoosterReminderLineClearVertical, BoosterReminderLineClearHorizontal};
}
