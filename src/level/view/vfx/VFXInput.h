#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Transform.h"
#include "level/engine/board/CellElement.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"

class IBoardViewAccessor;
class ICellRelationships;

/// Parameters of an effect.
struct VFXInput {
  /// Start and extent of a wave of hopping pieces.
  struct Ripple {
    std::optional<CellPosition> Start;
    std::vector<int> Directions;
    int BaseEffectDepth = 0;
    int FinishingDepth = -1;
  };
  virtual ~VFXInput() = default;

  /// The effect moves with this transform.
  Handle<Transform> Parent;
  Vec3 StartingPoint;
  std::optional<CellPosition> StartingPosition;
  Vec3 EndingPoint;
  std::optional<CellPosition> EndingPosition;
  /// Returns the current position of the target piece, or nothing once the piece is gone. Optional; for
  /// effects that follow the piece.
  std::function<std::optional<Vec3>()> FindTarget;
  /// Watcher of the package whose completion the effect may delay.
  WatcherPtr Watcher;
  IBoardViewAccessor* ViewAccessor = nullptr;
  ICellRelationships* Layout = nullptr;
  CellElementPtr OptionalElement;
  std::string OptionalMatchIdentifier;
  std::vector<Ripple> OptionalRipples;
};
using VFXInputPtr = std::shared_ptr<VFXInput>;

/// A line from a cell in one or two directions.
struct DoubleLineEffect {
  CellPosition MidPoint;
  /// Last cell reached in each direction, in the order of `Directions`.
  std::vector<CellPosition> EndPoints;
  std::vector<int> Directions;
};

// The class of the input determines which effects can use it.

struct VFXColorInput : VFXInput {
  std::string MatchIdentifier;
};

struct VFXFacePopInput : VFXInput {
  std::string MatchIdentifier;
};

struct VFXPushPopInput : VFXInput {
  std::string MatchIdentifier;
};

struct VFXLineClearInput : VFXInput {
  CellElementPtr Element;
  /// Only the direction is used.
  Vec3 NormalizedVectorForMovement;
  DoubleLineEffect Line;
};

struct VFXLineBombClearInput : VFXInput {
  CellElementPtr Element;
};

struct VFXWindInput : VFXInput {
  Vec3 From, To;
};

struct VFXBossHitInput : VFXInput {
  /// The piece that hit the boss.
  CellElementPtr Element;
};

struct VFXBossGunTrailInput : VFXInput {
  float TrailDuration = 0;
};
