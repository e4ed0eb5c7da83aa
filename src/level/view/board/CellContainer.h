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

/// What a touch on a cell hits; the game derives it.
class CellCollider : public Component, public ICellHolder {
 public:
  static constexpr const char* ClassName = "CellCollider";
  CellPosition GetBoardPosition() const override { return BoardPosition; }
  CellPosition BoardPosition;
};

/// One cell of the board on the screen.
class CellContainer : public ICellHolder {
 public:
  explicit CellContainer(CellPosition position) : _boardPosition(position) {}
  CellPosition GetBoardPosition() const override { return _boardPosition; }

  /// Where the cell's elements stand in the world.
  Vec3 CellOffset;
  Handle<::CellCollider> CellCollider;

 private:
  CellPosition _boardPosition;
};

/// One element of the board on the screen: which cell it is in and the view that shows it. Kept by the board
/// view for as long as the element lives; animations may keep it longer.
class ElementContainer : public std::enable_shared_from_this<ElementContainer> {
 public:
  explicit ElementContainer(IBoardViewAccessor& accessor) : Accessor(&accessor) {}
  virtual ~ElementContainer() = default;

  virtual void RemoveFromCell();
  /// Takes the view off this container and answers it.
  virtual CellElementView* RemoveView();

  const CellContainerPtr& GetCell() const { return Container; }
  void ApplyAttributes(CellElementPtr element);
  /// The view jumps there, unless silently.
  void MoveToCell(CellContainerPtr cell, bool silently);
  /// The same element with new attributes.
  void Refresh(CellElementPtr element);
  /// -1: no override.
  void Reorder(int overrideNumber);
  void AttachView(CellElementView* view);
  int GetLayerOrder() const { return Layer ? Layer->Order : 0; }
  /// Null while there is none.
  CellElementView* GetView() const { return View.Get(); }

  IBoardViewAccessor* Accessor;
  int UniqueId = 0;
  BoardLayer* Layer = nullptr;
  /// As last applied.
  CellElementPtr LastElement;
  Handle<CellElementView> View;
  CellContainerPtr Container;
};
