#pragma once

/// A part of the engine, such as the window, graphics, canvases or sound. Owned by the engine and called in
/// each step of a frame, in the order of addition.
class EngineService {
 public:
  virtual ~EngineService() = default;
  /// First step of a frame: passes touches, keys, size, focus and quit requests to the engine.
  virtual void ReadEvents() {}
  /// Called when the touches of the frame are known, before components see them. Canvases handle theirs here.
  virtual void OnInput() {}
  /// Called after all steps of components and after the destruction of objects.
  virtual void OnDraw() {}
  virtual void OnPause(bool isPaused) {}
};
