#include "level/view/input/CellTouchInputExtension.h"

#include "engine/core/Engine.h"
#include "engine/core/Layers.h"
#include "engine/platform/BoxCollider.h"
#include "engine/platform/Input.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/view/board/CellContainer.h"
#include "level/view/playback/LevelViewController.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {

double Round(float value) {
  // Without a negative zero, which would read as a change.
  return std::round(static_cast<double>(value) * 1000) / 1000 + 0.0;
}

}  // namespace

void CellTouchInputExtension::Update() {
  if (!Callback) return;
  auto event = GenerateEvent();
  if (event && _lastEvent && _lastEvent->CompareEquals(*event)) return;
  _lastEvent = event;
  if (event) Ping(std::move(event));
}

void CellTouchInputExtension::Send(std::shared_ptr<CellPositionInputEvent> event) {
  _lastEvent = event;
  Ping(std::move(event));
}

bool CellTouchInputExtension::IsTouching() const {
  return _lastEvent && _lastEvent->TouchState != TouchState::End;
}

std::shared_ptr<CellPositionInputEvent> CellTouchInputExtension::GenerateEvent() const {
  const TouchState state = Platform->GetTouchState();
  if (state == TouchState::None) return nullptr;
  if (!Platform->HasTouchPosition() || !SceneCamera) return CellPositionInputEvent::Make({}, state, {});
  const Vec2 world = SceneCamera->ScreenToWorld(Platform->GetTouchPosition()).XY();
  BoxCollider* collider = Engine::Current().GetInput().ColliderAt(world, LayerMask);
  const auto* cell = collider ? collider->GetComponent<ICellHolder>() : nullptr;
  if (!cell) return CellPositionInputEvent::Make({}, state, {});
  const Vec3 scale = collider->GetTransform().WorldScale();
  const Vec2 half = collider->Size * Vec2{scale.X, scale.Y} / 2;
  const Vec2 offset = world - collider->GetTransform().Position().XY();
  return CellPositionInputEvent::Make(cell->GetBoardPosition(), state,
                                      {Round(offset.X / half.X), Round(offset.Y / half.Y)});
}

KQCellTouchInputExtension::KQCellTouchInputExtension(LevelViewController* controller) : Ctrl(controller) {
  LayerMask = Layers::Mask({"Level_Cells"});
}

bool KQCellTouchInputExtension::IsBlocked() const {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  return !Ctrl || Ctrl->IsBlocked() || (popups && popups->IsActive());
}

void KQCellTouchInputExtension::Update() {
  if (IsBlocked()) {
    if (Platform->GetTouchState() == TouchState::End && IsTouching()) _owesEnd = true;
    return;
  }
  if (std::exchange(_owesEnd, false)) Send(CellPositionInputEvent::Make({}, TouchState::End, {}));
  CellTouchInputExtension::Update();
}
