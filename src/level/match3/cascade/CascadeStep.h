#pragma once

#include <memory>
#include <vector>

#include "framework/profiles/ProfileConverter.h"
#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/CellPosition.h"
#include "level/engine/session/UpdatePackage.h"

enum class CascadeStepType { Generate = 0, Move = 1 };

/// A step of a cascade, for the board view.
class CascadeStep : public Describable {
 public:
  KIND_ROOT(CascadeStep)
  void Describe(Fields& fields) override;

  CascadeStepType Type = CascadeStepType::Generate;
  int MovementDirection = 0;
  PositionProfile FromPosition;
  PositionProfile ToPosition;
  /// Position of the piece in a flow of pieces that follow one another, starting at 0. The view delays the
  /// piece's first movement by this number of ticks.
  int OptionalCascadeFlowNumber = 0;
};

class GenerationStep : public CascadeStep {
 public:
  KIND(GenerationStep, CascadeStep)
  void Describe(Fields& fields) override;

  std::shared_ptr<CellElementProfile> Element;
};

class MoveStep : public CascadeStep {
 public:
  KIND(MoveStep, CascadeStep)
  MoveStep() { Type = CascadeStepType::Move; }
  void Describe(Fields& fields) override;

  /// `UniqueId` of the element.
  int ElementToMoveId = 0;
};

/// The steps of a tick, in order.
using CascadeTick = std::vector<std::shared_ptr<CascadeStep>>;

/// A whole cascade, tick by tick.
class CascadeUpdatePackage : public UpdatePackage {
 public:
  KIND(CascadeUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::vector<CascadeTick> Instructions;
};

/// Reads steps by their "Type".
class CascadeStepConverter : public ProfileConverter<CascadeStep> {
 public:
  const char* Name() const override { return "CascadeStepConverter"; }
  std::shared_ptr<CascadeStep> Create(const DeclaredClass& declared,
                                      const AnyValue::Map& data) const override;
};
