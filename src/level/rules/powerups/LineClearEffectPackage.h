#pragma once

#include <string>
#include <vector>

#include "level/match3/hits/CrushMechanic.h"
#include "level/match3/powerups/PowerLaunchPackage.h"

/// Start, end and direction of a line clear.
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

  /// Colour of the line.
  std::string MatchableTag;
  std::vector<LineEffect> LineEffects;
};

class DoubleBurstEffectPackage : public PowerLaunchPackage {
 public:
  KIND(DoubleBurstEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  int DepthOfClear = 0;
  /// Number of bursts that follow this one.
  int LaunchesLeft = 0;
};

/// An effect changes the affected pieces to one colour.
class SplatEffectPackage : public PowerLaunchPackage {
 public:
  KIND(SplatEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  std::string Color;
};

/// An effect hits the affected cells, but changes no colours.
class LightningEffectPackage : public PowerLaunchPackage {
 public:
  KIND(LightningEffectPackage, PowerLaunchPackage)
};

/// A piece flies from a match to another cell and turns the piece there into a powerup.
class RandomLineClearPopEffectPackage : public PowerLaunchPackage {
 public:
  KIND(RandomLineClearPopEffectPackage, PowerLaunchPackage)
  void Describe(Fields& fields) override;

  std::string ColorOfItemToSendFlying;
};

/// An effect changes an element's colour or turns it into a powerup.
class GlowingTransformElement : public TransformElementUpdatePackage {
 public:
  KIND(GlowingTransformElement, TransformElementUpdatePackage)
  using TransformElementUpdatePackage::TransformElementUpdatePackage;
};
