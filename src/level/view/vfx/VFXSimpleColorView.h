#pragma once

#include "engine/utilities/SerializedDictionary.h"
#include "level/view/vfx/VFXView.h"

// Effects of powerups, obstacles and cleared pieces. Most are tinted in the colour of a piece.

/// Shown on a cell that was hit by a powerup or an energizer.
class VFXPowerupHitEffectView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXPowerupHitEffectView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  /// If set, the delay grows with the cell's distance from the effect's start or, with
  /// RippleAroundBoardCenter, from the centre of the board.
  bool UsesDiamondRipple = false;
  float DelayBetweenGapsOfRipple = 0;
  bool RippleAroundBoardCenter = false;
  /// Starts at the target instead of flying there.
  bool AlwaysAtEndPosition = false;
  float MinDelayBeforeStartOfEffect = 0, MaxDelayBeforeStartOfEffect = 0;
  float DurationOfEffectMovement = 0;
  float DelayAfterMovementBeforeAutoDestruction = 0;
  /// Seconds after the start of the effect.
  float DelayBeforeElementsAreRemovedFromBoard = 0;

 private:
  float StartDelay(const VFXInput& input) const;
  void Begin(const VFXInputPtr& input, const Action& mark);
  /// Flies to the target and then follows it.
  Routine Fly(VFXInputPtr input, Action end);
};

/// Ends when its particles have disappeared.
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
  /// Lets the effect end with its particles.
  virtual void LetGo() { DoesStayAlive = false; }
};

class VFXSmallExplodeView : public VFXLargeExplodeView {
 public:
  static constexpr const char* ClassName = "VFXSmallExplodeView";
  void Describe(Fields& fields) override;

  /// Ends the effect even if particles are still alive.
  bool DoesForceDestroy = false;

 protected:
  void LetGo() override;
};

/// Shown at a dispenser, in the colour of the dispensed piece.
class VFXPopTrayColorView : public VFXSimpleColorView {
 public:
  static constexpr const char* ClassName = "VFXPopTrayColorView";
  void Describe(Fields& fields) override;
  /// Ignores `ExtensionData`.
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforNextStep = 0.25f;
};

/// Appears, moves to its target, and ends after a fixed time.
class VFXTimedColorView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXTimedColorView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeStart = 0.5f;
  // Seconds after the appearance. After `DelayUntilNextStep` the package may complete.
  float DelayUntilNextStep = 1.25f;
  float DelayUntilDestroyEffect = 2;
  float OptionalMovementDuration = 0;
};

/// A tinted effect that moves to its target after a random delay.
class VFXFacePopView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXFacePopView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float MinDelayBeforeStartOfEffect = 0.75f, MaxDelayBeforeStartOfEffect = 1;
  float DurationOfMovement = 1;
  // Seconds after the arrival.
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

/// A lump that flies into a piece and bursts.
class VFXPushUpView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXPushUpView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeLumpFlying = 0.5f;
  float DurationOfFlyingPushUp = 0.5f;
  float DelayBeforeDestroyAfterReachingLocation = 1;
  Handle<Transform> Lump, Explosion;
  /// Keys are match identifiers, such as "RED".
  SerializedColorDictionary ColorsForTop, ColorsForPaper;
  std::vector<Handle<SpriteRenderer>> TopTints, PaperTints;

 private:
  static void ColorBySheet(const SerializedColorDictionary& sheet,
                           const std::vector<Handle<SpriteRenderer>>& sprites,
                           const std::string& matchIdentifier);
};
