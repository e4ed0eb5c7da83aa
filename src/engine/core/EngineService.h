#pragma once

/// A part that the engine carries for its components, such as the window, drawing, the canvases or sound.
/// Owned by the engine and told of each step of a frame, in the order in which services were added.
class EngineService {
 public:
  virtual ~EngineService() = default;
  /// First in a frame: hand touches, keys, size, focus and the wish to quit to the engine.
  virtual void ReadEvents() {}
  /// The touches of this frame are known and no component has seen them. Canvases take theirs here.
  virtual void OnInput() {}
  /// After all component steps and after destroyed objects are gone.
  virtual void OnDraw() {}
  virtual void OnPause(bool isPaused) {}
};
