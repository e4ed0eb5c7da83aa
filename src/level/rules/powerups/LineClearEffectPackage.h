#pragma once

#include <string>
#include <vector>

#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/powerups/PowerLaunchPackage.h"

/// One stroke of a line clear: from where, how far, and which way.
struct LineEffect {
  void Describe(Fields& fields);

  PositionProfile LineStartingLocation;
  PositionProfile LastCellAffectedByLineClear;
  int Direction = 0;
};

class LineClearEffectPackage : public PowerLaunchPackage {
 public:
  KIND(LineClearEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  /// The colour of the line.
  std::string MatchableTag;
  std::vector<LineEffect> LineEffects;
};

class DoubleBurstEffectPackage : public PowerLaunchPackage {
 public:
  KIND(DoubleBurstEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  int DepthOfClear = 0;
  /// 1 for the first burst, 0 for the second.
  int LaunchesLeft = 0;
};

/// Colour splashes over the affected cells.
class SplatEffectPackage : public PowerLaunchPackage {
 public:
  KIND(SplatEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  std::string Color;
};

/// Lightning strikes the affected cells.
class LightningEffectPackage : public PowerLaunchPackage {
 public:
  KIND(LightningEffectPackage, PowerLaunchPackage)
};

/// A piece flies out of a match to become a powerup elsewhere.
class RandomLineClearPopEffectPackage : public PowerLaunchPackage {
 public:
  KIND(RandomLineClearPopEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  std::string ColorOfItemToSendFlying;
};

/// An effect repaints an element or makes it a powerup.
class GlowingTransformElement : public TransformElementUpdatePackage {
 public:
  KIND(GlowingTransformElement, TransformElementUpdatePackage)
  using TransformElementUpdatePackage::TransformElementUpdatePackage;
};
