#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "framework/core/OrderedMap.h"
#include "framework/values/Point.h"
#include "level/view/board/CellContainer.h"
#include "level/view/board/TransformVectorAnimationGroup.h"

class BoardLayout;
class CellElementProfile;
class ElementAnimatorViewExtension;

/// Interface of the board view for extensions, element views and other module views.
class IBoardViewAccessor {
 public:
  using Action = std::function<void()>;
  using ElementViewMap = OrderedMap<int, ElementContainerPtr>;
  virtual ~IBoardViewAccessor() = default;

  virtual std::vector<CellContainerPtr> GetAllCellViews() const = 0;
  /// Returns null if the board has no such cell.
  virtual CellContainerPtr GetCellView(std::optional<CellPosition> position) const = 0;
  /// Returns the element's container, which may have no view yet. Null if the element isn't on the board.
  virtual ElementContainerPtr GetElementView(int uniqueId) const = 0;
  virtual ElementContainerPtr GetElementView(const CellElement* element) const = 0;
  virtual float GetLengthOfCell() const = 0;
  virtual ElementAnimatorViewExtension* GetAnimator() const = 0;
  /// A full board without elements, for geometry.
  virtual BoardLayout* GetEmptyLayout() const = 0;
  virtual void AddElementToCell(const ElementContainerPtr& element, const CellContainerPtr& cell,
                                bool silently) = 0;
  virtual void RemoveElement(const ElementContainerPtr& element) = 0;
  /// Returns null if the element is unknown, is never shown or was deleted before its creation.
  virtual ElementContainerPtr CreateElementContainer(const CellElementProfile& profile,
                                                     const CellContainerPtr& parent) = 0;
  virtual void MoveAndDestroyItem(Transform& item, Vec3 toPosition, float duration,
                                  float delayBeforeCompletion) = 0;
  virtual void MoveItem(Transform& item, Vec3 toPosition, float duration, Action onCompletion,
                        float delayBeforeCompletion) = 0;
  virtual void DeleteItem(int elementId, bool silently) = 0;
  virtual void Delay(Action action, float time) = 0;
  virtual RunningRoutine DoCoroutine(Routine routine) = 0;
  virtual CellPosition ProfileToCellPosition(PositionProfile position) const = 0;
  virtual bool AreTheyNeighbors(const CellContainerPtr& one, const CellContainerPtr& two) const = 0;
  virtual CellContainerPtr GetCellContainerAtLocation(std::optional<CellPosition> location) const = 0;
  /// Appends the groups to the animation queue of the container's view.
  virtual void AddAnimations(const AnimationGroups& groups, const ElementContainerPtr& container) = 0;
  virtual CellElementView* CreateElementViewInContainer(const ElementContainerPtr& container) = 0;
  /// Creates a view that isn't attached to a container yet.
  virtual CellElementView* MakeElementView(const CellElement& element, bool shouldStartActive) = 0;
  /// Also works for positions outside the board.
  virtual Vec2 ConvertImaginaryCellPositionToWorldPosition(CellPosition position) const = 0;
  virtual Vec2 ConvertLayoutPositionToWorldPosition(Point point) const = 0;
  virtual Point ConvertWorldPositionToLayoutPosition(Vec2 world) const = 0;
  virtual const ElementViewMap& GetElementViewAssociativity() const = 0;
  virtual ElementContainerPtr FindElementOnCellOnLayer(const CellContainerPtr& cell,
                                                       const Kind& layer) const = 0;
  virtual CellElementPtr MakeElement(const CellElementProfile& profile) = 0;
  virtual float ActiveSpeedMultiplier() const = 0;

  template <class Layer>
  ElementContainerPtr GetElementOnCellOnLayer(const CellContainerPtr& cell) const {
    return FindElementOnCellOnLayer(cell, Layer::ClassKind);
  }
};
