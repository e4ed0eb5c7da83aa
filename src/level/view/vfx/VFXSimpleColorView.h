#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "level/view/vfx/VFXView.h"

// Effects in the colour of the pieces that they are about. Many travel, and hold their package until the
// pieces that they hit should go.

/// On each cell that a powerup hits.
class VFXPowerupHitEffectView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXPowerupHitEffectView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  /// Cells further from the start, or from the board's middle, are hit later.
  bool UsesDiamondRipple = false;
  float DelayBetweenGapsOfRipple = 0;
  bool RippleAroundBoardCenter = false;
  /// In place of flying there.
  bool AlwaysAtEndPosition = false;
  float MinDelayBeforeStartOfEffect = 0, MaxDelayBeforeStartOfEffect = 0;
  float DurationOfEffectMovement = 0;
  float DelayAfterMovementBeforeAutoDestruction = 0;
  /// From the start of the effect.
  float DelayBeforeElementsAreRemovedFromBoard = 0;

 private:
  float StartDelay(const VFXInput& input) const;
  void Begin(const VFXInputPtr& input, const Action& mark);
  /// To its target, and then along with that.
  Routine Fly(VFXInputPtr input, Action end);
};

/// Ends with its particles.
class VFXSimpleColorView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXSimpleColorView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DurationOfEffectMovement = 0;
};

class VFXLargeExplodeView : public VFXSimpleColorView {
 public:
  static constexpr const char* ClassName = "VFXLargeExplodeView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 0.1f;
  float DelayBeforeDestroySelf = 0.2f;

 protected:
  /// From now on the effect ends with its particles.
  virtual void LetGo() { DoesStayAlive = false; }
};

class VFXSmallExplodeView : public VFXLargeExplodeView {
 public:
  static constexpr const char* ClassName = "VFXSmallExplodeView";
  void Describe(Fields& fields) override;

  /// Also while its particles still fly.
  bool DoesForceDestroy = false;

 protected:
  void LetGo() override;
};

/// Where a dispenser stands, in the colour of what it gives.
class VFXPopTrayColorView : public VFXSimpleColorView {
 public:
  static constexpr const char* ClassName = "VFXPopTrayColorView";
  void Describe(Fields& fields) override;
  /// Without extensions.
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforNextStep = 0.25f;
};

/// Appears, moves to its end, and ends at a fixed time.
class VFXTimedColorView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXTimedColorView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeStart = 0.5f;
  // From the start.
  float DelayUntilNextStep = 1.25f;
  float DelayUntilDestroyEffect = 2;
  float OptionalMovementDuration = 0;
};

/// A splat of colour that sets out some time after the others, and changes the piece that it reaches.
class VFXFacePopView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXFacePopView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float MinDelayBeforeStartOfEffect = 0.75f, MaxDelayBeforeStartOfEffect = 1;
  float DurationOfMovement = 1;
  // From its arrival.
  float DelayBeforeTileChangeAfterMove = 0.1f;
  float DelayBeforeDestructionAfterMove = 0.5f;
};

class VFXSnowConeView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXSnowConeView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float MinDelayBeforeStartOfEffect = 0, MaxDelayBeforeStartOfEffect = 0;
  float DelayBeforeDestroyTiles = 1.5f;
  float DurationOfSnowMovement = 0.5f;
};

/// A lump that flies into a piece and bursts there.
class VFXPushUpView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXPushUpView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeLumpFlying = 0.5f;
  float DurationOfFlyingPushUp = 0.5f;
  float DelayBeforeDestroyAfterReachingLocation = 1;
  Handle<Transform> Lump, Explosion;
  /// By the colours of the rules.
  SerializedColorDictionary ColorsForTop, ColorsForPaper;
  std::vector<Handle<SpriteRenderer>> TopTints, PaperTints;

 private:
  static void ColorBySheet(const SerializedColorDictionary& sheet,
                           const std::vector<Handle<SpriteRenderer>>& sprites,
                           const std::string& matchIdentifier);
};
