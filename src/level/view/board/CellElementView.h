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

/// Shows one element of the board. The board view keeps these in a pool; the game derives it and loads the
/// element's picture or skeleton.
class CellElementView : public Component {
 public:
  virtual void InitializeWithElement(const CellElementPtr& element, bool refreshOnly);
  virtual void LoadAsset(const CellElementPtr& element) = 0;
  /// True the first time after the view left the pool.
  virtual bool Initialize();
  /// Whenever the pool makes the view, gives it out or takes it back.
  virtual void Clean();
  virtual void SetAlpha(float alpha) = 0;
  virtual void HandDisplayLayer(const std::string& layerName);
  virtual void HandleDisplayOrder(int order);
  /// Jumps to the cell.
  virtual void Reposition(const CellContainerPtr& cell);
  /// -1: no override.
  virtual void Reorder(const CellContainerPtr& cell, const ElementContainer* container, int overrideNumber);
  virtual void ApplyAttributes(const CellElementPtr& element, IBoardViewAccessor& accessor, bool refreshOnly);
  /// Grows in.
  virtual void Form(const CellElementPtr& element);
  /// Shrinks and then goes back to the pool.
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
  /// On the view's own queue, which moves nothing and only runs the actions in their time.
  void AddAnimationGroups(const AnimationGroups& groups) { AnimationCtrl->AddAnimationGroups(groups); }
  /// Back to the pool, or destroyed when it came from none.
  void Destroy();
  /// Glides to its cell. The watcher, if any, gets its mark also when the view is taken away meanwhile.
  void MoveToCenter(WatcherPtr watcher, float duration);
  /// Ends the movement before it, which would lead to another place.
  void StartMovement(Routine movement);
  std::optional<CellPosition> LastPosition() const;

  /// Set by the subclass when it initialises.
  std::shared_ptr<IDisplayAdapter> ActiveDisplayAdapter;
  /// Where the cell is that the view belongs to.
  Vec3 ParentPosition;
  std::function<void()> OnDestroyAction;
  std::vector<std::unique_ptr<CellElementViewExtension>> Extensions;
  ICellRelationships* Grid = nullptr;
  IBoardViewAccessor* ViewAccessor = nullptr;
  CellElementPtr LastElement;
  /// Null while the view belongs to none.
  ElementContainerPtr LastContainer;
  std::shared_ptr<TransformVectorAnimationQueueController> AnimationCtrl =
      std::make_shared<TransformVectorAnimationQueueController>();
  bool IsInitialized = false;

 protected:
  // Overrides call these too.
  void OnFrame() override;
  virtual Routine FixReposition(std::function<void()> onArrival, float duration);
  virtual Routine DefaultDestroyAnimation(float duration);
  virtual Routine ScaleItemOne(std::function<void()> onEnd, float duration);

 private:
  RunningRoutine _scaling;
  RunningRoutine _moving;
};
