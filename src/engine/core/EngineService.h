#pragma once

/// A part of the engine, such as graphics, canvases or sound. Owned by the engine, which calls its services
/// in the order of their addition.
class EngineService {
 public:
  virtual ~EngineService() = default;
  /// First step of each frame, also while the engine is paused. For example, reads input and quit requests.
  virtual void ReadEvents() {}
  /// Called after the frame's touches are updated and before components run.
  virtual void OnInput() {}
  /// Called after all steps of components and after the destruction of objects.
  virtual void OnDraw() {}
  virtual void OnPause(bool isPaused) {}
};
