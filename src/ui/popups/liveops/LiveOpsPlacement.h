#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "engine/core/Transform.h"
#include "framework/values/PlacementOffset.h"

/// Applies a message's offset to a UI element.
template <class T>
void MoveByPlacement(const Handle<T>& element, const std::optional<PlacementOffset>& placement) {
  if (element && placement && element->GetRect()) placement->MoveItem(*element->GetRect());
}
