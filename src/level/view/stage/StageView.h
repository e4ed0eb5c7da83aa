#pragma once

#include "level/view/playback/ModuleView.h"

/// Base of the area above the board, with customers or a boss. Created by `StageExtender`.
class StageView : public ModuleView, public ICanvasUser {
 public:
  void ApplyCanvasExtensions(const std::vector<Handle<RectTransform>>& extensions) override {}
  /// Another view of the level, by class. Null if there is none.
  template <class T>
  T* GetActiveModule() const {
    return Accessor ? Accessor->GetActiveModule<T>() : nullptr;
  }
};
