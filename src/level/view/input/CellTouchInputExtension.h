#pragma once

#include "level/view/input/InputManager.h"

class CellPositionInputEvent;
class LevelViewController;

/// Tells the session which cell the player's finger is on, and where in it: once for every change, and for
/// every cell on its way.
class CellTouchInputExtension : public InputExtension {
 public:
  void Update() override;

  /// The collision layers of the cells.
  uint32_t LayerMask = 0;

 protected:
  bool IsTouching() const;
  void EndTouch();

 private:
  void Follow(Vec2 place);
  void SendWhenNew(std::shared_ptr<CellPositionInputEvent> event);
  std::shared_ptr<CellPositionInputEvent> MakeEvent(Vec2 place, TouchState state) const;
  std::shared_ptr<CellPositionInputEvent> _lastEvent;
  /// In the world.
  Vec2 _lastPlace;
};

/// The game's: a touch counts when nothing was being shown as it began. A popup ends it.
class KQCellTouchInputExtension : public CellTouchInputExtension {
 public:
  explicit KQCellTouchInputExtension(LevelViewController* controller);
  void Update() override;

  Handle<LevelViewController> Ctrl;
};
