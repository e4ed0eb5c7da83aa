/*
 * A powerup that keeps its axis in a ParallelDirectionalExtension and leaves the clearing to
 * LineClearEffect. LoadAllData adds the extension and must run first, because the other methods
 * use it without a check.
 */
#include "level/rules/powerups/LineClearPowerup.h"

#include "level/match3/elements/DirectionalExtension.h"
#include "level/rules/powerups/LineClearEffect.h"

void LineClearPowerup::LoadAllData() {
  Powerup::LoadAllData();
  AddExtension<ParallelDirectionalExtension>();
}

std::vector<CellElementPtr> LineClearPowerup::BuildAllPossibleVariants() const {
  std::vector<CellElementPtr> variants;
  for (const std::string& color : GetTag<MatchableTag>()->ValidMatchIdentifiers()) {
    for (const ParallelDirectionSet& set : GetExtension<ParallelDirectionalExtension>()->ValidDirections()) {
      // Colours and directions are combined, so 4 colours and 2 directions give 8 variants. The
      // ids are rebuilt last, once both values are set on the copy.
      const CellElementPtr& variant = variants.emplace_back(Copy());
      Repaint(*variant, color);
      variant->GetExtension<ParallelDirectionalExtension>()->SetDirection(set);
      variant->RebuildVariantIds();
    }
  }
  return variants;
}

void LineClearPowerup::LoadPowerupDirectionalEffects(int directionToUse) {
  auto& extension = *GetExtension<ParallelDirectionalExtension>();
  extension.LoadSingleDirection(directionToUse);
  extension.Validate();
  RebuildVariantIds();
}

void LineClearPowerup::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                      LevelCommunicationAccessor& comm) {
  const auto& direction = GetExtension<ParallelDirectionalExtension>()->Direction;
  // Without a direction the launch ends here, before anything is sent or hit.
  if (!direction) return;
  EffectReport report(launchInfo, *seq, comm, this);
  // With one line the only start is the launch cell, from which the line runs both ways along the
  // axis.
  LineClearEffect::ActivateLineClear(report, *this, {direction->H, direction->K}, 1, GetColor(this));
}
