#pragma once

#include "level/view/vfx/VFXView.h"

// Effects of powerups and boosters. They delay the completion of their package until the pieces should
// disappear.

/// Beam along a row or column. The template points along +x and is rotated in the line's direction.
class VFXRowClearView : public VFXTintedView {
 public:
  static constexpr const char* ClassName = "VFXRowClearView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  // Seconds after the setup.
  float DelayBeforeAppearance = 1;
  float DelayBeforeDestroyTiles = 1;
  /// Seconds after the appearance.
  float DelayBeforeDestroyEffect = 1;
  /// Stretched to cover all cells on the line.
  std::vector<Handle<SpriteRenderer>> Beams;
  /// Particles that fly along the line to the board's edge.
  std::vector<Handle<ParticleSystem>> Runners;

 protected:
  /// Fits the beams and runners to the board's cells.
  void KeepOnBoard(const VFXInput& input);
  void Sweep(const VFXInput& input, const CellElementPtr& element);
};

/// Effect of an area clear combined with a line clear: horizontal and vertical beams.
class VFXLineBombClearView : public VFXRowClearView {
 public:
  static constexpr const char* ClassName = "VFXLineBombClearView";
  void Setup(const VFXInputPtr& input) override;
};

/// Sweeps the row of the booster's cell.
class VFXRowBoosterView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXRowBoosterView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 0.5f;
};

/// Sweeps the column of the booster's cell.
class VFXColumnBoosterView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXColumnBoosterView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 0.75f;
  float DelayBeforeDestroySelf = 1.5f;
};

/// Shown when a booster removes a single piece.
class VFXScoopBoosterView : public VFXView {
 public:
  static constexpr const char* ClassName = "VFXScoopBoosterView";
  void Describe(Fields& fields) override;
  void Setup(const VFXInputPtr& input) override;

  float DelayBeforeDestroyTiles = 1;
  float DelayBeforeDestroySelf = 1.5f;
};
