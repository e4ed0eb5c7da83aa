#pragma once

#include <memory>

#include "level/engine/board/CellElement.h"

class CellElementView;
class IBoardViewAccessor;

/// The special look of some kinds of elements. The board view keeps one example of each; every element view
/// that needs it owns its own.
class CellElementViewExtension {
 public:
  virtual ~CellElementViewExtension() = default;
  virtual std::unique_ptr<CellElementViewExtension> Make() const = 0;
  virtual bool Supports(const CellElement& element) const = 0;
  virtual bool ApplyAttributes(const CellElementPtr& element, bool refreshOnly) = 0;
  /// True: the extension shows the element's end itself.
  virtual bool HandleDestroyAnimation(const CellElementPtr& element) = 0;
  virtual void RespondToReposition() {}
  virtual void Cleanup() {}

  CellElementView* View = nullptr;
  IBoardViewAccessor* Accessor = nullptr;
};
