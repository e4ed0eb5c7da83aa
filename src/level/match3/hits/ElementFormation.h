#pragma once

#include <memory>
#include <string>

#include "level/engine/board/BoardProfile.h"
#include "level/engine/board/Cell.h"
#include "level/engine/session/UpdatePackage.h"

class LevelSequence;

class FormElementUpdatePackage : public UpdatePackage {
 public:
  KIND(FormElementUpdatePackage, UpdatePackage)
  void Describe(Fields& fields) override;

  std::shared_ptr<CellElementProfile> ElementToForm;
  std::optional<PositionProfile> Location;
};

/// An element to place in a cell. Queued formations are executed by `FormElementMechanic`.
class ElementFormation : public RuleObject {
 public:
  KIND(ElementFormation, RuleObject)
  virtual std::shared_ptr<FormElementUpdatePackage> MakeUpdate() const {
    return std::make_shared<FormElementUpdatePackage>();
  }
  /// Reports the formation and returns the package's id.
  virtual std::string SendForm(LevelSequence& sequence);

  CellElementPtr Element;
  Cell* LocationToForm = nullptr;
  bool IsHitOnFormation = false;
  bool AllowDestructionOfExistingElement = false;
  std::string ParentContainerUniqueId;
};
