#pragma once

#include "level/view/vfx/VFXView.h"

// Powerups and boosters that sweep a line. Each holds its package until the swept pieces should go.

/// Drawn along +x; turned into the line's direction.
class VFXRowClearView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXRowClearView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  // From the set-up.
  float DelayBeforeAppearance = 1;
  float DelayBeforeDestroyTiles = 1;
  /// From the appearance.
  float DelayBeforeDestroyEffect = 1;
  /// Reach from the first to the last cell of the line that they lie on.
  std::vector<Handle<SpriteRenderer>> Beams;
  /// Each throws particles that fly on to the line's last cell.
  std::vector<Handle<ParticleSystem>> Runners;

 protected:
  /// Nothing of it covers what is around the board.
  void KeepOnBoard(const VFXInput& input);
  void Sweep(const VFXInput& input, const CellElementPtr& element);
};

/// A burst and a line together: lines in both directions.
class VFXLineBombClearView : public VFXRowClearView {
 public:
  static constexpr const char* ClassName = "VFXLineBombClearView";
  void Setup(const VFXInputPtr& input) override;
};

/// Runs along the row of the booster's cell.
class VFXRowBoosterView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXRowBoosterView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 0.5f;
};

/// Runs along the column of the booster's cell.
class VFXColumnBoosterView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXColumnBoosterView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 0.75f;
  float DelayBeforeDestroySelf = 1.5f;
};

/// Takes one piece off the board.
class VFXScoopBoosterView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXScoopBoosterView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 1;
  float DelayBeforeDestroySelf = 1.5f;
};
