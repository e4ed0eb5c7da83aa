#pragma once

#include <memory>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/session/LevelMechanic.h"
#include "level/engine/session/UpdatePackage.h"
#include "level/match3/board/ElementClear.h"

/// An element leaves the board.
class ItemDeleteUpdatePackage : public UpdatePackage {
 public:
  KIND(ItemDeleteUpdatePackage, UpdatePackage)
  explicit ItemDeleteUpdatePackage(int elementToDeleteId = 0) : ElementToDeleteId(elementToDeleteId) {}
  void Describe(Fields& fields) override;

  int ElementToDeleteId;
};

/// An element is replaced by another one or loses a layer.
class TransformElementUpdatePackage : public UpdatePackage {
 public:
  KIND(TransformElementUpdatePackage, UpdatePackage)
  TransformElementUpdatePackage() = default;
  TransformElementUpdatePackage(const CellElement& before, const CellElement& after,
                                std::optional<CellPosition> position);
  explicit TransformElementUpdatePackage(const ElementClear& clear);
  void Describe(Fields& fields) override;

  bool IsALayerChange = false;
  int OldElementId = 0;
  std::shared_ptr<CellElementProfile> NewElement;
  std::optional<PositionProfile> Location;
};

/// Scores and reports queued clears, one per call.
class CrushMechanic : public LevelMechanic {
 public:
  KIND(CrushMechanic, LevelMechanic)
  CrushMechanic();
  bool Act() override;

 protected:
  /// Removes the clear from the queue and returns true if this mechanic handles it. nextClear is null if the
  /// queue is empty.
  virtual bool UseNextClear(const std::shared_ptr<ElementClear>& nextClear);
  virtual void ScoreClear(const std::shared_ptr<ElementClear>& nextClear);
  virtual void SendClear(const std::shared_ptr<ElementClear>& nextClear);
  virtual void ProcessClear(const std::shared_ptr<ElementClear>& nextClear);
};
