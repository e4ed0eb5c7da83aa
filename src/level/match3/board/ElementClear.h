#pragma once

#include <optional>
#include <string>

#include "level/engine/board/CellElement.h"
#include "level/engine/session/BoardEvent.h"

/// Record of a cleared element or layer. Scored and reported later.
class ElementClear : public RuleObject {
 public:
  KIND(ElementClear, RuleObject)

  CellElementPtr PreviousCellElement;
  CellElementPtr AfterClearElement;
  bool IsARemoval = true;
  bool IsLayerChange = false;
  std::optional<CellPosition> Pos;
  std::shared_ptr<BoardEvent> OriginEvent;
  /// Id of the package that announced the clear.
  std::string UniqueId;
};
