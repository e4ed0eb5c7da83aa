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

/// What a view tells of the effect that it asks for; it fills what the effect needs.
struct VFXInput {
  /// From where pieces hop, and how far that spreads.
  struct Ripple {
    std::optional<CellPosition> Start;
    std::vector<int> Directions;
    int BaseEffectDepth = 0;
    int FinishingDepth = -1;
  };
  virtual ~VFXInput() = default;

  /// The effect moves along with it.
  Handle<Transform> Parent;
  Vec3 StartingPoint;
  std::optional<CellPosition> StartingPosition;
  Vec3 EndingPoint;
  std::optional<CellPosition> EndingPosition;
  /// Where the piece that it goes to is now, for effects that follow it. Nothing once it has gone.
  std::function<std::optional<Vec3>()> FindTarget;
  /// Of the package that the effect may hold.
  WatcherPtr Watcher;
  IBoardViewAccessor* ViewAccessor = nullptr;
  ICellRelationships* Layout = nullptr;
  CellElementPtr OptionalElement;
  std::string OptionalMatchIdentifier;
  std::vector<Ripple> OptionalRipples;
};
using VFXInputPtr = std::shared_ptr<VFXInput>;

/// A line that goes from one cell to one or two sides.
struct DoubleLineEffect {
  CellPosition MidPoint;
  /// The last cells reached, in the order of the directions.
  std::vector<CellPosition> EndPoints;
  std::vector<int> Directions;
};

// The class of the input decides which effects can serve it.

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
  /// Only its direction counts.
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
  /// The piece that hit.
  CellElementPtr Element;
};

struct VFXBossGunTrailInput : VFXInput {
  float TrailDuration = 0;
};
