/*
 * Declares the packages that report a launch and the cells its effect hits. Both can be made
 * empty, as the package convertor does, or from board objects, whose profiles and positions they
 * then export.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/Cell.h"
#include "level/engine/session/UpdatePackage.h"

/// A powerup or another effect is triggered.
class PowerLaunchPackage : public UpdatePackage {
 public:
  KIND(PowerLaunchPackage, UpdatePackage)
  PowerLaunchPackage() = default;
  /// All arguments may be null.
  PowerLaunchPackage(const CellElement* launchable, const CellElement* secondary, const Cell* location,
                     const std::vector<Cell*>* affected = nullptr);
  void Describe(Fields& fields) override;

  std::shared_ptr<CellElementProfile> Launchable;
  std::shared_ptr<CellElementProfile> Secondary;
  // Unset if the launch was reported without a cell.
  std::optional<PositionProfile> LaunchLocation;
  // Unset if no list was given, which differs from a list without cells.
  std::optional<std::vector<PositionProfile>> CellsAffectedByLaunch;
};

/// An effect reaches a cell.
class CellHitByEffectUpdate : public UpdatePackage {
 public:
  KIND(CellHitByEffectUpdate, UpdatePackage)
  CellHitByEffectUpdate() = default;
  // Each argument may be null and then leaves its field empty.
  CellHitByEffectUpdate(const Cell* hit, const Cell* effect, const CellElement* primary,
                        const CellElement* secondary);
  /// Returns the package's id.
  static std::string Send(LevelSequence& seq, const std::string& parentId, const Cell* hit,
                          const Cell* effect, const CellElement* primary, const CellElement* secondary,
                          const std::string& optionalColor = "");
  void Describe(Fields& fields) override;

  std::optional<PositionProfile> EffectPosition;
  std::optional<PositionProfile> HitPosition;
  std::shared_ptr<CellElementProfile> Primary;
  std::shared_ptr<CellElementProfile> Secondary;
  // Send fills this from its optionalColor argument; neither constructor sets it.
  std::string OptionalRelatedMatchIdentifier;
};
