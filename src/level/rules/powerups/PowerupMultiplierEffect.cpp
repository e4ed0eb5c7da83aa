/*
 * Launches the combination of a powerup that affects whole colours with a partner that has a
 * colour. The launch sorts the two into multiplier and partner, derives the affected colours and
 * an optional new colour, and collects the matching cells before it changes any. Plain tiles are
 * replaced by new powerups and hit at once, while powerups already on the board are repainted and
 * hit in a second pass. An empty splat colour means that nothing is repainted, and it selects the
 * package types and the treatment of other elements throughout.
 */
#include "level/rules/powerups/PowerupMultiplierEffect.h"

#include <algorithm>

#include "level/engine/session/LevelCommunicationAccessor.h"
#include "level/match3/board/MatchThreeBoardCommunicator.h"
#include "level/match3/elements/Tile.h"
#include "level/match3/powerups/PowerupCommunicator.h"
#include "level/rules/powerups/ColorChangerPowerup.h"
#include "level/rules/powerups/EffectReport.h"

namespace {

/// Affected colours, and the colour to change them to, which is empty for colour clears.
struct Reach {
  std::vector<std::string> Colors;
  std::string Splat;
};

Reach FindReach(Powerup& multiplier, const MatchThreeBoardCommunicator& board,
                const std::string& partnerColor) {
  // The partner's colour is always affected. It is the only one if the multiplier has no colour of
  // its own, and Splat then stays empty.
  Reach reach{{partnerColor}, ""};
  if (!dynamic_cast<const IComboMultiplierEffect&>(multiplier).HasColor()) return reach;
  if (auto* changer = As<ColorChangerPowerup>(&multiplier)) {
    reach.Splat = changer->GetColorToSpread(partnerColor);
    // The list now holds the partner's colour and the colour to spread, followed by the colours
    // that the changer eliminates on this board.
    reach.Colors.push_back(reach.Splat);
    for (auto& color : changer->GetColorsToEliminate(board, partnerColor, reach.Splat))
      reach.Colors.push_back(color);
  } else if (reach.Splat = GetColor(&multiplier); !reach.Splat.empty()) {
    reach.Colors.push_back(reach.Splat);
  }
  return reach;
}

std::shared_ptr<PowerLaunchPackage> MakeLaunchPackage(const std::string& splat) {
  if (splat.empty()) return std::make_shared<LightningEffectPackage>();
  auto package = std::make_shared<SplatEffectPackage>();
  package->Color = splat;
  return package;
}

}  // namespace

PowerupMultiplierEffect::Identity PowerupMultiplierEffect::DeterminePowerupIdentity(
    const ComboSwapEvent& combo) {
  // If both powerups are multipliers, the controlling one takes that role. If it isn't one, the
  // secondary must be, because FindReach casts the multiplier to a reference and a failed cast
  // throws.
  if (dynamic_cast<const IComboMultiplierEffect*>(combo.ControllingPowerup.get())) {
    return {combo.ControllingPowerup, combo.SecondaryPowerup};
  }
  return {combo.SecondaryPowerup, combo.ControllingPowerup};
}

std::vector<Cell*> PowerupMultiplierEffect::FindCellsWithMatchablePhysicalElementsOfColors(
    const MatchThreeBoardCommunicator& board, const std::vector<std::string>& colors,
    const std::string& partnerColor) {
  std::vector<Cell*> found;
  for (Cell* cell : board.Layout().GetAllCells()) {
    const CellElement* element = cell->GetElementOnLayer<MainLayer>();
    // The tag comes from the cell, not from the element on the main layer, so DoLaunchEffect
    // checks the element's own tag again before it works on it.
    const auto* tag = element ? cell->GetActiveTag<MatchableTag>() : nullptr;
    if (!tag || tag->MatchIdentifier.empty()) continue;
    // With the colours red and blue and a red partner, a blue tile or powerup is found, but
    // another kind of element only if it is red.
    const bool isWanted = As<Tile>(element) || As<Powerup>(element)
                              ? std::ranges::find(colors, tag->MatchIdentifier) != colors.end()
                              : tag->MatchIdentifier == partnerColor;
    if (isWanted) found.push_back(cell);
  }
  return found;
}

std::shared_ptr<Powerup> PowerupMultiplierEffect::CreateAppropriatePowerup(
    const PowerupCommunicator& powerups, const Identity& identity) {
  std::string color = GetColor(identity.Partner.get());
  // The new powerup takes the partner's colour, unless a colour changer is the multiplier and
  // chooses the colour to spread.
  if (auto* changer = As<ColorChangerPowerup>(identity.Multiplier.get()))
    color = changer->GetColorToSpread(color);
  return powerups.CreateNewPowerupFromExample(*identity.Partner, color, -1);
}

void PowerupMultiplierEffect::DoLaunchEffect(const LaunchableItemInformation& launchInfo, LevelSequence* seq,
                                             LevelCommunicationAccessor& comm) {
  const auto* combo = As<ComboSwapEvent>(launchInfo.OriginEvent.get());
  if (!combo) return;
  const Identity identity = DeterminePowerupIdentity(*combo);
  const std::string partnerColor = GetColor(identity.Partner.get());
  if (partnerColor.empty()) return;

  EffectReport report(launchInfo, *seq, comm, combo->ControllingPowerup.get(), combo->SecondaryPowerup.get());
  const Reach reach = FindReach(*identity.Multiplier, report.Board, partnerColor);
  const std::string& splat = reach.Splat;
  const std::vector<Cell*> affected =
      FindCellsWithMatchablePhysicalElementsOfColors(report.Board, reach.Colors, partnerColor);
  // Without affected cells the effect ends before the launch package is sent.
  if (affected.empty()) return;
  report.SendLaunch(MakeLaunchPackage(splat), &affected);
  const auto sendTransform = [&](const CellElement& before, const CellElement& after, const Cell& cell,
                                 const std::string& parentId) {
    std::shared_ptr<TransformElementUpdatePackage> package;
    if (splat.empty()) {
      package = std::make_shared<TransformElementUpdatePackage>(before, after, cell.GetPosition());
    } else {
      package = std::make_shared<GlowingTransformElement>(before, after, cell.GetPosition());
    }
    return report.Send(std::move(package), parentId);
  };

  const auto& powerups = *comm.GetCommunicator<PowerupCommunicator>();
  const auto self = std::dynamic_pointer_cast<RuleObject>(launchInfo.Launchable);
  // Starts with all affected cells, so that HitBeside doesn't also hit a cell that this effect
  // already handles itself.
  std::vector<Cell*> alreadyHit = affected;
  std::vector<std::pair<Cell*, Powerup*>> found;
  for (Cell* cell : affected) {
    CellElement* element = cell->GetElementOnLayer<MainLayer>();
    if (!element->HasTag<MatchableTag>()) continue;
    if (auto* powerup = As<Powerup>(element)) {
      // Powerups that were on the board before wait for the second loop, after all tiles have been
      // replaced. The powerups created below aren't added to this list, so they get their one hit
      // in this loop.
      found.emplace_back(cell, powerup);
      continue;
    }
    const std::string cellId = report.SendCell(*cell, splat);
    if (As<Tile>(element)) {
      const auto powerup = CreateAppropriatePowerup(powerups, identity);
      report.AnnounceFormation(powerup);
      // The removed tile is kept in a pointer because the transform package below still needs it
      // as the state before the change.
      const CellElementPtr tile = cell->RemoveElement(element);
      cell->AddElement(powerup);
      report.Hit(*cell, identity.Multiplier, sendTransform(*tile, *powerup, *cell, cellId));
    } else if (splat.empty()) {
      // Without a new colour, other elements are hit by the effect itself, and so are their
      // neighbours.
      report.Hit(*cell, self, cellId);
      report.HitBeside({cell}, self, cellId, alreadyHit);
    } else {
      // With a new colour, other elements are only repainted and take no hit. The same element is
      // passed as before and after, since it is changed in place.
      Repaint(*element, splat);
      report.Send(std::make_shared<GlowingTransformElement>(*element, *element, cell->GetPosition()), cellId);
    }
  }
  for (const auto& [cell, powerup] : found) {
    const std::string cellId = report.SendCell(*cell, splat);
    // Repainting comes before the transform package and the hit, so the powerup already has the
    // new colour when it is hit.
    if (!splat.empty()) Repaint(*powerup, splat);
    report.Hit(*cell, identity.Multiplier, sendTransform(*powerup, *powerup, *cell, cellId));
  }
}
