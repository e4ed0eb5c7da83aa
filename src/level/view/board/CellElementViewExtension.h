#pragma once

#include <memory>

#include "level/engine/board/CellElement.h"

class CellElementView;
class IBoardViewAccessor;

/// Special appearance of certain elements. The board view keeps one prototype of each extension; every
/// element view that needs it gets its own copy.
class CellElementViewExtension {
 public:
  virtual ~CellElementViewExtension() = default;
  virtual std::unique_ptr<CellElementViewExtension> Make() const = 0;
  virtual bool Supports(const CellElement& element) const = 0;
  virtual bool ApplyAttributes(const CellElementPtr& element, bool refreshOnly) = 0;
  /// Returns true if the extension shows the element's removal itself.
  virtual bool HandleDestroyAnimation(const CellElementPtr& element) = 0;
  virtual void RespondToReposition() {}
  virtual void Cleanup() {}

  CellElementView* View = nullptr;
  IBoardViewAccessor* Accessor = nullptr;
};
