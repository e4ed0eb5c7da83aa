/*
 * Turns board objects into packages of plain data that report a launch or a hit. The constructors
 * export profiles and positions at once, so a package keeps no pointer to a cell or element.
 * Describe lists the base class's fields first, then its own.
 */
#include "level/match3/powerups/PowerLaunchPackage.h"

#include "level/engine/session/LevelSequence.h"

namespace {

std::shared_ptr<CellElementProfile> Export(const CellElement* element) {
  return element ? element->ExportProfile() : nullptr;
}

// A missing cell gives an empty optional, which stays distinct from every real position.
std::optional<PositionProfile> Export(const Cell* cell) {
  return cell ? std::optional(cell->GetPosition()) : std::nullopt;
}

}  // namespace

PowerLaunchPackage::PowerLaunchPackage(const CellElement* launchable, const CellElement* secondary,
                                       const Cell* location, const std::vector<Cell*>* affected)
    : Launchable(Export(launchable)), Secondary(Export(secondary)), LaunchLocation(Export(location)) {
  if (!affected) return;
  // Without a list the field stays unset; a list of zero cells gives a set but empty field. Cells
  // in the list must not be null.
  CellsAffectedByLaunch.emplace();
  for (const Cell* cell : *affected) CellsAffectedByLaunch->push_back(cell->GetPosition());
}

void PowerLaunchPackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Launchable", Launchable);
  fields("Secondary", Secondary);
  fields("LaunchLocation", LaunchLocation);
  fields("CellsAffectedByLaunch", CellsAffectedByLaunch);
}

// The hit cell is the first parameter, although EffectPosition is the first field. Both are cells,
// so the compiler wouldn't notice swapped arguments.
CellHitByEffectUpdate::CellHitByEffectUpdate(const Cell* hit, const Cell* effect, const CellElement* primary,
                                             const CellElement* secondary)
    : EffectPosition(Export(effect)),
      HitPosition(Export(hit)),
      Primary(Export(primary)),
      Secondary(Export(secondary)) {}

std::string CellHitByEffectUpdate::Send(LevelSequence& seq, const std::string& parentId, const Cell* hit,
                                        const Cell* effect, const CellElement* primary,
                                        const CellElement* secondary, const std::string& optionalColor) {
  // The constructor doesn't take the colour, so it is set before the package is handed over.
  auto package = std::make_shared<CellHitByEffectUpdate>(hit, effect, primary, secondary);
  package->OptionalRelatedMatchIdentifier = optionalColor;
  return seq.SendPackage(std::move(package), parentId);
}

void CellHitByEffectUpdate::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("EffectPosition", EffectPosition);
  fields("HitPosition", HitPosition);
  fields("Primary", Primary);
  fields("Secondary", Secondary);
  fields("OptionalRelatedMatchIdentifier", OptionalRelatedMatchIdentifier);
}
