#pragma once

#include <memory>
#include <vector>

#include "level/view/board/CellContainer.h"
#include "level/view/board/TransformVectorAnimationGroup.h"
#include "level/view/playback/ModuleView.h"

/// Moves and scales element views over time: each view has a queue of animation groups, stepped once a frame.
/// It takes no packages. Owned by the board view.
class ElementAnimatorViewExtension : public ModuleViewExtension {
 public:
  /// The keys that animations name: the view's own transform, and that of what draws it.
  static constexpr const char* ElementContainerTransform = "Transform_Container";
  static constexpr const char* ElementRendererTransform = "Transform_Renderer";

  void AddAnimations(const AnimationGroups& groups, const ElementContainerPtr& container);
  void OnUpdate() override;
  /// The view goes to another element: what it still plays moves nothing any more, but ends in its time.
  void Detach(CellElementView& view);

 private:
  struct Entry {
    /// Empty once the view shows something else.
    Handle<CellElementView> View;
    std::shared_ptr<TransformVectorAnimationQueueController> Queue;
  };
  std::vector<Entry> _playing;
};
