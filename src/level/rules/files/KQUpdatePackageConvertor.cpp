/*
 * Registers the update package types that this game's rules add to those of the match-three base.
 * KQLevelProfileParser places one instance among the session converters, so the same list is in
 * use for every mode. All the work is done in the constructor, and nothing is registered later.
 */
#include "level/rules/files/KQUpdatePackageConvertor.h"

#include "level/rules/boss/BossAttack.h"
#include "level/rules/boss/BossMechanics.h"
#include "level/rules/boss/BossModule.h"
#include "level/rules/difficulty/DebuggingUpdate.h"
#include "level/rules/elements/GatherCollector.h"
#include "level/rules/elements/HarvestCollector.h"
#include "level/rules/obstacles/ConveyorBeltController.h"
#include "level/rules/obstacles/ElementDispenser.h"
#include "level/rules/obstacles/FlipperObstacle.h"
#include "level/rules/obstacles/LineClearCannon.h"
#include "level/rules/obstacles/ObstaclePackages.h"
#include "level/rules/powerups/CreatePowerupAttemptMechanic.h"
#include "level/rules/powerups/LineClearEffectPackage.h"
#include "level/rules/powerups/RelaunchPowerupMechanic.h"
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"

// The base constructor runs first, so these types extend its list. A new package type has to be
// added to one of these calls; declaring its class is not enough.
KQUpdatePackageConvertor::KQUpdatePackageConvertor() {
  Add<KQGameStartUpdatePackage, KQCharacterLimitReachedUpdate, MatchFormElementUpdatePackage,
      TransformMovesIntoPowerupsUpdatePackage, GlowingTransformElement>();
  Add<LineClearEffectPackage, DoubleBurstEffectPackage, SplatEffectPackage, LightningEffectPackage,
      RandomLineClearPopEffectPackage>();
  Add<ActivateCellElementUpdate, LayerLockUpdate, ZoneFormUpdate, ZoneDisplayUpdate,
      BurstClearObstacleLaunchUpdate, FlipperObstacleUpdatePackage>();
  Add<ConveyorMoveUpdatePackage, DispenserMovingFormElementUpdate, DispenserMovingTransformUpdate,
      LineClearCannonDisplayUpdate, GathererHasCollectedTargetUpdate, HarvestCollectorExitUpdate>();
  // Registered whatever the mode, since the convertor knows nothing of the session's setup.
  Add<BossCreationUpdatePackage, BossHitUpdatePackage, BossHealthUpdatePackage, BossStunUpdatePackage,
      BossTellUpdatePackage, BossTauntUpdatePackage, BossRoundHealthDropUpdatePackage,
      BossAttackUpdatePackage, BossSlapAttackUpdatePackage>();
  Add<DebuggingUpdate>();
}
