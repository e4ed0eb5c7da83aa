/*
 * Passes the stored fields of the board's profile classes by name to a `Fields` object, and builds
 * variant ids and board copies. An element's unique id and revision are left out here, so they
 * exist only in memory. `BoardProfile::Copy` gets its new object from the virtual `Make`.
 */
#include "level/engine/board/BoardProfile.h"

#include "framework/profiles/WithoutNulls.h"

void CellElementProfile::Describe(Fields& fields) {
  fields("ClassId", ClassId);
  fields("VariantObjects", VariantObjects);
  fields("Extensions", Extensions);
}

// Uses the same "name_text" form as `CellElement::RebuildVariantIds`, so the two sets can be
// compared. An entry "Color" whose text is "red" gives "Color_red".
std::set<std::string> CellElementProfile::BuildVariantIds() const {
  std::set<std::string> ids;
  for (const auto& [name, value] : VariantObjects) ids.insert(name + "_" + VariantText(value));
  return ids;
}

void CellProfile::Describe(Fields& fields) {
  DescribeWithoutNulls(fields, "ElementExports", ElementExports);
  fields("Position", Position);
}

void BoardElementProfile::Describe(Fields& fields) {
  fields("ClassId", ClassId);
  fields("ShortUniqueId", ShortUniqueId);
}

void BoardProfile::Describe(Fields& fields) {
  DescribeWithoutNulls(fields, "Cells", Cells);
  DescribeWithoutNulls(fields, "BoardElements", BoardElements);
}

std::shared_ptr<BoardProfile> BoardProfile::Copy() const {
  // A subclass that overrides `Make` gets a copy of its own class, but fields that it adds have to
  // be copied by its own override.
  std::shared_ptr<BoardProfile> copy = Make();
  copy->Cells = Cells;
  copy->BoardElements = BoardElements;
  return copy;
}

void CellElementExtensionProfile::Describe(Fields& fields) {
  fields("ClassId", ClassId);
}

std::shared_ptr<BoardProfile> BoardProfile::Make() const {
  return std::make_shared<BoardProfile>();
}
