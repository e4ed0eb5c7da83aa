/*
 * Turns a formation into an update package and sends it under the id of its parent container. A
 * missing element or cell leaves its field empty, which lets a formation that placed nothing still
 * be reported.
 */
#include "level/match3/hits/ElementFormation.h"

#include "level/engine/session/LevelSequence.h"

void FormElementUpdatePackage::Describe(Fields& fields) {
  UpdatePackage::Describe(fields);
  fields("ElementToForm", ElementToForm);
  fields("Location", Location);
}

std::string ElementFormation::SendForm(LevelSequence& sequence) {
  std::shared_ptr<FormElementUpdatePackage> package = MakeUpdate();
  if (Element) package->ElementToForm = Element->ExportProfile();
  if (LocationToForm) package->Location = LocationToForm->GetPosition();
  return sequence.SendPackage(std::move(package), ParentContainerUniqueId);
}
