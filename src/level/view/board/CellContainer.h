#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Geometry.h"
#include "level/engine/board/CellElement.h"

class CellContainer;
class CellElementView;
class ElementContainer;
class IBoardViewAccessor;
using CellContainerPtr = std::shared_ptr<CellContainer>;
using ElementContainerPtr = std::shared_ptr<ElementContainer>;

class ICellHolder {
 public:
  virtual ~ICellHolder() = default;
  virtual CellPosition GetBoardPosition() const = 0;
};

/// Component beside a cell's `BoxCollider`. Identifies the cell that was touched. Subclassed by the game.
class CellCollider : public Component, public ICellHolder {
 public:
  static constexpr const char* ClassName = "CellCollider";
  CellPosition GetBoardPosition() const override { return BoardPosition; }
  CellPosition BoardPosition;
};

/// A cell of the board view.
class CellContainer : public ICellHolder {
 public:
  explicit CellContainer(CellPosition position) : _boardPosition(position) {}
  CellPosition GetBoardPosition() const override { return _boardPosition; }

  /// World position of the cell's elements.
  Vec3 CellOffset;
  Handle<::CellCollider> CellCollider;

 private:
  CellPosition _boardPosition;
};

/// Connects an element of the board with its cell and its view. The board view keeps it until the element is
/// removed; animations may keep it longer.
class ElementContainer : public std::enable_shared_from_this<ElementContainer> {
 public:
  explicit ElementContainer(IBoardViewAccessor& accessor) : Accessor(&accessor) {}
  virtual ~ElementContainer() = default;

  virtual void RemoveFromCell();
  /// Detaches the view from this container and returns it.
  virtual CellElementView* RemoveView();

  const CellContainerPtr& GetCell() const { return Container; }
  void ApplyAttributes(CellElementPtr element);
  /// Also moves the view to the cell, unless silently is set.
  void MoveToCell(CellContainerPtr cell, bool silently);
  /// Replaces the element by a version with new attributes.
  void Refresh(CellElementPtr element);
  /// Sets the view's drawing order; -1 selects the default order.
  void Reorder(int overrideNumber);
  void AttachView(CellElementView* view);
  int GetLayerOrder() const { return Layer ? Layer->Order : 0; }
  /// Null if the element isn't shown.
  CellElementView* GetView() const { return View.Get(); }

  IBoardViewAccessor* Accessor;
  int UniqueId = 0;
  BoardLayer* Layer = nullptr;
  /// Latest version of the element.
  CellElementPtr LastElement;
  Handle<CellElementView> View;
  CellContainerPtr Container;
};
