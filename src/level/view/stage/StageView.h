#pragma once

#include "level/view/playback/ModuleView.h"

/// Base of what stands above the board: customers or a boss. Built for a level by the `StageExtender`.
class StageView : public ModuleView, public ICanvasUser {
 public:
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override {}
  /// Another view of the level by its class; null when there is none.
  template <class T>
  T* GetActiveModule() const {
    return Accessor ? Accessor->GetActiveModule<T>() : nullptr;
  }
};
