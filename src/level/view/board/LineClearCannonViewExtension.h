#pragma once

#include "engine/core/Handle.h"
#include "level/view/board/CellElementViewExtension.h"

class EngineObject;
class KQCellElementView;
class LineClearCannonDisplayUpdate;

/// Turns a cannon in its firing direction and shows how many pieces it still needs.
class LineClearCannonViewExtension : public CellElementViewExtension {
 public:
  std::unique_ptr<CellElementViewExtension> Make() const override {
    return std::make_unique<LineClearCannonViewExtension>();
  }
  bool Supports(const CellElement& element) const override;
  bool ApplyAttributes(const CellElementPtr&, bool) override { return false; }
  bool HandleDestroyAnimation(const CellElementPtr&) override { return false; }
  void Cleanup() override;
  void UpdateDisplay(const LineClearCannonDisplayUpdate& update);

 private:
  void SetupSpineDisplay(const LineClearCannonDisplayUpdate& update, KQCellElementView& view, int direction);
  void MakeCounter(const LineClearCannonDisplayUpdate& update, KQCellElementView& view);

  /// Shows the kind of piece that the cannon collects, and how many are missing.
  Handle<EngineObject> _counter;
  int _lastAmount = 0;
  bool _didSetup = false;
};
