/*
 * Supplies the extension fallbacks: a fresh instance as the copy, the owning element as sole
 * variant.
 */
#include "level/engine/board/CellElementExtension.h"

#include "level/engine/board/CellElement.h"

std::unique_ptr<CellElementExtension> CellElementExtension::Copy() const {
  return Make();
}

std::vector<CellElementPtr> CellElementExtension::BuildAllPossibleVariants() const {
  return {Element->shared_from_this()};
}
