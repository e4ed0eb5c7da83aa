/*
 * Collects all cells of the colour before the first hit, reports the launch, and then hits the
 * launch cell, the collected cells and their surroundings.
 */
#include "level/rules/powerups/ColorClearEffect.h"

#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/powerups/Powerup.h"
#include "level/rules/powerups/EffectReport.h"

void ColorClearEffect::DoLaunchEffect(const std::string& colorToClear,
                                      const LaunchableItemInformation& launchInfo, LevelSequence& seq,
                                      LevelCommunicationAccessor& comm) {
  if (colorToClear.empty()) return;
  EffectReport report(launchInfo, seq, comm, dynamic_cast<const CellElement*>(launchInfo.Launchable.get()));
  const std::vector<Cell*> affected = report.Board.FindMatchableCellsOfColors({colorToClear});
  // Starts with every cell of the colour, so that a red piece beside another red piece isn't hit
  // again as its neighbour.
  std::vector<Cell*> alreadyHit = affected;
  // Requires that a shared_ptr owns the effect.
  const auto self = shared_from_this();
  report.SendLaunch(std::make_shared<LightningEffectPackage>(), &affected);
  report.Hit(report.LaunchCell(), self, report.ParentId());
  for (Cell* cell : affected) {
    const std::string cellId = report.SendCell(*cell, colorToClear);
    report.Hit(*cell, self, cellId);
    if (!cell->GetElement<Powerup>()) report.HitBeside({cell}, self, cellId, alreadyHit);
  }
}
