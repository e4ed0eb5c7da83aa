/*
 * Turns the current touch into a stream of events for the session: one when it begins, more as it
 * crosses cells or moves within one, and one when it ends. The last event sent decides whether a
 * touch is running and whether a new event differs from it. While the level is blocked or it isn't
 * the player's turn, the derived class keeps a touch as one or two pieces instead. Once touches
 * are accepted, it replays them through the same begin, follow and end steps, then lets the base
 * class handle the live touch.
 */
#include "level/view/input/CellTouchInputExtension.h"

#include "engine/core/Engine.h"
#include "engine/core/Layers.h"
#include "engine/platform/BoxCollider.h"
#include "engine/platform/Input.h"
#include "guidance/tutorials/TutorialViewManager.h"
#include "level/engine/board/BoardLayer.h"
#include "level/engine/session/CellPositionInputEvent.h"
#include "level/engine/session/ILevelSessionAccessor.h"
#include "level/engine/session/LevelViewUpdateResponder.h"
#include "level/rules/session/KQLevelSession.h"
#include "level/view/board/BoardView.h"
#include "level/view/board/KQCellElementView.h"
#include "level/view/playback/LevelViewController.h"
#include "presentation/popups/KQPopupAccessor.h"

namespace {

/// Shorter drags are taps. In cells; the same as `ClosestCellConfiguration::DistanceThreshold`.
constexpr float ShortestSwipe = 0.2f;

/// Like a selected piece.
constexpr float HighlightScale = 1.12f;

double Round(float value) {
  // Adding zero turns -0 into 0.
  return std::round(static_cast<double>(value) * 1000) / 1000 + 0.0;
}

}  // namespace

void CellTouchInputExtension::Update() {
  if (!Callback || !SceneCamera) return;
  const TouchState state = Platform->GetTouchState();
  if (state == TouchState::None) {
    _lastEvent = nullptr;
    return;
  }
  const Vec2 place = SceneCamera->ScreenToWorld(Platform->GetTouchPosition()).XY();
  if (state == TouchState::Began) {
    BeginTouch(place);
  } else if (IsTouching()) {
    Follow(place);
    if (state == TouchState::End) EndTouch();
  }
  _lastPlace = place;
}

void CellTouchInputExtension::Follow(Vec2 place) {
  // Fast movements skip cells between two frames, so the path is sampled.
  constexpr float shorterThanHalfACell = 0.2f;
  // A movement of 0.5 gives ceil(0.5 / 0.2) = 3 samples, at 1/3, 2/3 and the full way, so the last
  // one is at the new position. A resting finger gives 0, raised to 1.
  const int steps =
      std::max(1, static_cast<int>(std::ceil((place - _lastPlace).Length() / shorterThanHalfACell)));
  for (int i = 1; i <= steps; ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(steps);
    SendWhenNew(MakeEvent(Lerp(_lastPlace, place, share), TouchState::Mid));
  }
}

void CellTouchInputExtension::SendWhenNew(std::shared_ptr<CellPositionInputEvent> event) {
  if (_lastEvent && _lastEvent->CompareEquals(*event)) return;
  _lastEvent = event;
  Ping(std::move(event));
}

bool CellTouchInputExtension::IsTouching() const {
  return _lastEvent && _lastEvent->TouchState != TouchState::End;
}

void CellTouchInputExtension::BeginTouch(Vec2 place) {
  SendWhenNew(MakeEvent(place, TouchState::Began));
  _lastPlace = place;
}

void CellTouchInputExtension::EndTouch() {
  // After the first call the last event is an End, so repeated calls, such as those made each
  // frame behind a popup, send nothing.
  if (IsTouching()) SendWhenNew(CellPositionInputEvent::Make({}, TouchState::End, {}));
}

std::shared_ptr<CellPositionInputEvent> CellTouchInputExtension::MakeEvent(Vec2 place,
                                                                           TouchState state) const {
  BoxCollider* collider = Engine::Current().GetInput().ColliderAt(place, LayerMask);
  const auto* cell = collider ? collider->GetComponent<ICellHolder>() : nullptr;
  // Off the cells, the event has no cell position but still counts as part of the touch, so a
  // finger can leave the board and come back.
  if (!cell) return CellPositionInputEvent::Make({}, state, {});
  const Vec3 scale = collider->GetTransform().WorldScale();
  // Half the collider's world size, so that the offset runs from -1 to 1 across the cell. With a
  // size of 1, a touch 0.25 to the right of the middle gives 0.25 / 0.5 = 0.5.
  const Vec2 half = collider->Size * Vec2{scale.X, scale.Y} / 2;
  const Vec2 offset = place - collider->GetTransform().Position().XY();
  return CellPositionInputEvent::Make(cell->GetBoardPosition(), state,
                                      {Round(offset.X / half.X), Round(offset.Y / half.Y)});
}

KQCellTouchInputExtension::KQCellTouchInputExtension(LevelViewController* controller) : Ctrl(controller) {
  LayerMask = Layers::Mask({"Level_Cells"});
}

void KQCellTouchInputExtension::Update() {
  const KQPopupAccessor* popups = KQPopupAccessor::Instance();
  if (!Ctrl || (popups && popups->IsActive())) {
    _early.reset();
    return EndTouch();
  }
  // Any new touch replaces an early one, also the touch of a button.
  const auto isNew = [](const Touch& touch) { return touch.Phase == TouchPhase::Began; };
  if (std::ranges::any_of(Engine::Current().GetInput().Touches(), isNew)) _early.reset();
  if (_early && !(IsStillThere(_early->Touched) && (!_early->Neighbor || IsStillThere(*_early->Neighbor))))
    _early.reset();
  // Only new touches are blocked. A running touch continues while the level animates the result of its first
  // event. Outside of the player's turn, the session would reject the first event and then ignore the rest.
  if (!IsTouching() && (Ctrl->IsBlocked() || !IsPlayersTurn())) return RecordEarlyTouch();
  // Must come before the base update: BeginTouch sets the last position to where the early touch
  // began, so the base update then samples the path from there to the finger.
  ReplayEarlyTouch();
  CellTouchInputExtension::Update();
}

bool KQCellTouchInputExtension::IsPlayersTurn() const {
  const auto active = Callback ? Callback->GetAllActiveSequenceIDs() : std::vector<std::string>();
  // A turn's first updates can start a tutorial.
  return std::ranges::find(active, KQLevelSession::SequencePlayerInput) != active.end() &&
         !Ctrl->GetUpdater()->HasPackagesForPickup();
}

void KQCellTouchInputExtension::RecordEarlyTouch() {
  const TouchState state = Platform->GetTouchState();
  if (!SceneCamera || (state != TouchState::Began && state != TouchState::End)) return;
  const Vec2 place = SceneCamera->ScreenToWorld(Platform->GetTouchPosition()).XY();
  if (state == TouchState::Began) {
    // Update has already dropped the previous touch. If it were dropped here, after MakePart,
    // ending its highlight would shrink a piece that both touches share.
    if (auto touched = MakePart(place)) _early = {std::move(*touched), std::nullopt};
  } else if (_early && !_early->Neighbor) {
    _early->Neighbor = FindNeighbor(_early->Touched.Place, place);
    // A swipe that is too short or leads to a place without a piece discards the early touch, so a
    // tap that ends early is not replayed.
    if (!_early->Neighbor) _early.reset();
  }
}

std::optional<KQCellTouchInputExtension::Part> KQCellTouchInputExtension::FindNeighbor(Vec2 from,
                                                                                       Vec2 to) const {
  const auto* board = Ctrl->GetActiveModule<BoardView>();
  const float cell = board ? board->GetLengthOfCell() : 0;
  const Vec2 way = to - from;
  // Only the longer axis counts, and a long swipe still reaches just the next cell. With cells of
  // length 1, a way of (0.5, -0.1) leads to the place 1 to the right. Without a board the length
  // is 0, and MakePart then finds no piece.
  const bool isHorizontal = std::abs(way.X) > std::abs(way.Y);
  const float length = isHorizontal ? way.X : way.Y;
  if (std::abs(length) < ShortestSwipe * cell) return std::nullopt;
  const float step = std::copysign(cell, length);
  return MakePart(from + (isHorizontal ? Vec2{step, 0} : Vec2{0, step}));
}

void KQCellTouchInputExtension::ReplayEarlyTouch() {
  // The local copy holds the highlights, so the pieces return to normal size when this method
  // ends.
  const auto early = std::exchange(_early, std::nullopt);
  if (!early) return;
  if (!early->Neighbor) {
    // The finger is still down.
    if (Platform->GetTouchState() != TouchState::None) BeginTouch(early->Touched.Place);
    return;
  }
  if (TutorialViewManager::IsActive()) return;
  BeginTouch(early->Touched.Place);
  Follow(early->Neighbor->Place);
  EndTouch();
}

ElementContainerPtr KQCellTouchInputExtension::PieceAt(Vec2 place) const {
  const auto* board = Ctrl->GetActiveModule<BoardView>();
  const auto cell = MakeEvent(place, TouchState::Began)->CellPosition;
  if (!board || !cell) return nullptr;
  return board->GetElementOnCellOnLayer<MainLayer>(board->GetCellView(board->ProfileToCellPosition(*cell)));
}

std::optional<KQCellTouchInputExtension::Part> KQCellTouchInputExtension::MakePart(Vec2 place) const {
  const ElementContainerPtr piece = PieceAt(place);
  if (!piece) return std::nullopt;
  const auto scale = [view = Handle(KQCellElementView::Of(piece))](float factor) {
    if (view) view->GetTransform().SetLocalScale({factor, factor, 1});
  };
  scale(HighlightScale);
  // A shared pointer runs its deleter even for a null pointer, once the last copy is gone. So the
  // piece shrinks back whichever way the early touch is dropped, without a call for each case.
  return Part{place, piece->LastElement, std::shared_ptr<void>(nullptr, [scale](void*) { scale(1); })};
}

bool KQCellTouchInputExtension::IsStillThere(const Part& part) const {
  // A piece that changes gets another element.
  const ElementContainerPtr piece = PieceAt(part.Place);
  return piece && piece->LastElement == part.Piece;
}
