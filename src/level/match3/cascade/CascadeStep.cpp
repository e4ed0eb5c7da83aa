/*
 * Names the stored fields of the steps and their package, and picks the class of a step when it is
 * read back.
 */
#include "level/match3/cascade/CascadeStep.h"

#include "framework/core/MapValue.h"

void CascadeStep::Describe(Fields& fields) {
  fields("Type", Type);
  fields("MovementDirection", MovementDirection);
  fields("FromPosition", FromPosition);
  fields("ToPosition", ToPosition);
  fields("OptionalCascadeFlowNumber", OptionalCascadeFlowNumber);
}

void GenerationStep::Describe(Fields& fields) {
  CascadeStep::Describe(fields);
  fields("Element", Element);
}

void MoveStep::Describe(Fields& fields) {
  CascadeStep::Describe(fields);
  fields("ElementToMoveId", ElementToMoveId);
}

void CascadeUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("Instructions", Instructions);
}

std::shared_ptr<CascadeStep> CascadeStepConverter::Create(const DeclaredClass&,
                                                          const AnyValue::Map& data) const {
  // The stored number decides, whatever class was declared: 0 creates a `GenerationStep` and 1 a
  // `MoveStep`. If it is missing or unknown, a plain `CascadeStep` results, which has neither an
  // element nor an element id.
  const auto* number = FindIn<int64_t>(data, "Type");
  if (number && *number == static_cast<int64_t>(CascadeStepType::Generate))
    return std::make_shared<GenerationStep>();
  if (number && *number == static_cast<int64_t>(CascadeStepType::Move)) return std::make_shared<MoveStep>();
  return std::make_shared<CascadeStep>();
}
