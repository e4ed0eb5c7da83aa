#pragma once

#include <memory>
#include <vector>

#include "level/view/board/CellContainer.h"
#include "level/view/board/TransformVectorAnimationGroup.h"
#include "level/view/playback/ModuleView.h"

/// Animates the transforms of element views. Each animated view has a queue of animation groups that advances
/// once a frame. Accepts no packages. Owned by the board view.
class ElementAnimatorViewExtension : public ModuleViewExtension {
 public:
  /// Keys by which animations select a transform: the view's own one, or its renderer's.
  static constexpr const char* ElementContainerTransform = "Transform_Container";
  static constexpr const char* ElementRendererTransform = "Transform_Renderer";

  void AddAnimations(const AnimationGroups& groups, const ElementContainerPtr& container);
  void OnUpdate() override;
  /// Call it before the view is reused for another element. Running animations then stop moving the view, but
  /// their completions still run on schedule.
  void Detach(CellElementView& view);

 private:
  struct Entry {
    /// Null after `Detach`.
    Handle<CellElementView> View;
    std::shared_ptr<TransformVectorAnimationQueueController> Queue;
  };
  std::vector<Entry> _playing;
};
