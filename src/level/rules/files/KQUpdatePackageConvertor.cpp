#include "level/rules/files/KQUpdatePackageConvertor.h"

#include "level/rules/powerups/EffectPackages.h"
#include "level/rules/powerups/FormationMechanics.h"
#include "level/rules/powerups/LaunchMechanics.h"
#include "level/rules/session/KQCharacterLimitCheckMechanic.h"
#include "level/rules/session/KQGameStartMechanic.h"

KQUpdatePackageConvertor::KQUpdatePackageConvertor() {
  Add<KQGameStartUpdatePackage, KQCharacterLimitReachedUpdate, MatchFormElementUpdatePackage,
      TransformMovesIntoPowerupsUpdatePackage, GlowingTransformElement>();
  Add<LineClearEffectPackage, DoubleBurstEffectPackage, SplatEffectPackage, LightningEffectPackage,
      RandomLineClearPopEffectPackage>();
}
