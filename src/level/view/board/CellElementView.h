#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "level/view/board/CellContainer.h"
#include "level/view/board/CellElementViewExtension.h"
#include "level/view/board/TransformVectorAnimationGroup.h"
#include "level/view/playback/BaseUpdatePackageWatcher.h"
#include "presentation/animation/IDisplayAdapter.h"

class ICellRelationships;

/// Shows one element of the board. Instances are pooled by the board view. The game's subclass loads the
/// element's picture or skeleton.
class CellElementView : public Component {
 public:
  virtual void InitializeWithElement(const CellElementPtr& element, bool refreshOnly);
  virtual void LoadAsset(const CellElementPtr& element) = 0;
  /// Returns true on the first call after `Clean`.
  virtual bool Initialize();
  /// Resets the view. Called when the pool creates it, hands it out or takes it back.
  virtual void Clean();
  virtual void SetAlpha(float alpha) = 0;
  virtual void HandDisplayLayer(const std::string& layerName);
  virtual void HandleDisplayOrder(int order);
  /// Moves to the cell without an animation.
  virtual void Reposition(const CellContainerPtr& cell);
  /// Sets the drawing order. overrideNumber: -1 selects the default order.
  virtual void Reorder(const CellContainerPtr& cell, const ElementContainer* container, int overrideNumber);
  virtual void ApplyAttributes(const CellElementPtr& element, IBoardViewAccessor& accessor, bool refreshOnly);
  /// Plays the animation of a new element.
  virtual void Form(const CellElementPtr& element);
  /// Shows the element's removal, then returns the view to the pool.
  virtual void DestroyAnimation(const CellElementPtr& element, float duration);
  virtual void ScaleToOne(WatcherPtr watcher, float duration);

  void AddExtension(std::unique_ptr<CellElementViewExtension> extension);
  template <class T>
  T* AddExtension() {
    auto extension = std::make_unique<T>();
    T* added = extension.get();
    AddExtension(std::unique_ptr<CellElementViewExtension>(std::move(extension)));
    return added;
  }
  template <class T>
  T* GetExtension() const {
    for (const auto& extension : Extensions) {
      if (T* found = dynamic_cast<T*>(extension.get())) return found;
    }
    return nullptr;
  }
  /// Runs the callbacks of the groups at their times, without moving the view.
  void AddAnimationGroups(const AnimationGroups& groups) { AnimationCtrl->AddAnimationGroups(groups); }
  /// Returns the view to the pool, or destroys it if it isn't pooled.
  void Destroy();
  /// Moves to the centre of the cell. The watcher, which may be null, gets its mark when the movement ends or
  /// is stopped.
  void MoveToCenter(WatcherPtr watcher, float duration);
  /// Replaces the running movement, if any.
  void StartMovement(Routine movement);
  std::optional<CellPosition> LastPosition() const;

  /// Set by the subclass.
  std::shared_ptr<IDisplayAdapter> ActiveDisplayAdapter;
  /// Position of the view's cell.
  Vec3 ParentPosition;
  std::function<void()> OnDestroyAction;
  std::vector<std::unique_ptr<CellElementViewExtension>> Extensions;
  ICellRelationships* Grid = nullptr;
  IBoardViewAccessor* ViewAccessor = nullptr;
  CellElementPtr LastElement;
  /// Container to which the view is attached, or null.
  ElementContainerPtr LastContainer;
  std::shared_ptr<TransformVectorAnimationQueueController> AnimationCtrl =
      std::make_shared<TransformVectorAnimationQueueController>();
  bool IsInitialized = false;

 protected:
  // Overrides of OnFrame must call the base version.
  void OnFrame() override;
  virtual Routine FixReposition(std::function<void()> onArrival, float duration);
  virtual Routine DefaultDestroyAnimation(float duration);
  virtual Routine ScaleItemOne(std::function<void()> onEnd, float duration);

 private:
  RunningRoutine _scaling;
  RunningRoutine _moving;
};
