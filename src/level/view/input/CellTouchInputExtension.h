#pragma once

#include "level/view/input/InputManager.h"

class CellPositionInputEvent;
class LevelViewController;

/// Tells the session which cell the player's finger is on, and where in it: once for every change.
class CellTouchInputExtension : public InputExtension {
 public:
  void Update() override;

  /// The collision layers of the cells.
  uint32_t LayerMask = 0;

 protected:
  void Send(std::shared_ptr<CellPositionInputEvent> event);
  bool IsTouching() const;

 private:
  std::shared_ptr<CellPositionInputEvent> GenerateEvent() const;
  std::shared_ptr<CellPositionInputEvent> _lastEvent;
};

/// The game's: quiet while the board is still showing something or a popup is open.
class KQCellTouchInputExtension : public CellTouchInputExtension {
 public:
  explicit KQCellTouchInputExtension(LevelViewController* controller);
  void Update() override;

  Handle<LevelViewController> Ctrl;

 private:
  bool IsBlocked() const;
  /// The finger was lifted while touches didn't count: the session must still hear of it, once.
  bool _owesEnd = false;
};
