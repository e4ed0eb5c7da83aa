/*
 * Fits canvases to the camera's area, draws their elements, and passes touches, wheel turns and
 * typed text to them. Drawing and hit testing use the same Walk over the tree, starting at the top
 * canvases, so both see the same layers, groups and scroll views. A touch that hits an element
 * becomes a Press, which is found again by its id and goes through Begin, Move and End. Typed text
 * goes to the focused field, or else a line break submits the last touched Pressable.
 */
#include "engine/widgets/Canvas.h"

#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Graphics.h"
#include "engine/graphics/Sprite.h"
#include "engine/platform/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/TextField.h"
#include "framework/core/Log.h"

namespace {

const Logger logger("Canvas");
/// Maximum movement of the finger during a tap, in canvas units.
constexpr float TapSlip = 12;

/// Without a camera, canvases are centred at the world's origin with the design's scale.
Affine WorldToScreen(const Engine& engine) {
  if (const Camera* camera = Camera::Main()) return camera->WorldToScreen();
  const Vec2 screen = engine.ScreenSize();
  // A screen height shows DesignSize.Y sprite pixels, and PixelsPerUnit of them make one world
  // unit.
  const float scale = screen.Y / Canvas::DesignSize.Y * Sprite::PixelsPerUnit;
  return {scale, 0, 0, scale, screen.X / 2, screen.Y / 2};
}

/// State that UI elements inherit from the objects above them.
struct Surroundings {
  DrawPlace Place;
  float Alpha = 1;
  bool TakesTouches = true;
};

/// Visits the active elements of a canvas in tree order. `visit(element, surroundings)` is called for each of
/// them, `clip(scrollView, isBegin)` before and after the contents of a scroll view. If `clip` returns false
/// at the beginning, the contents are skipped.
template <class Visit, class Clip>
void Walk(EngineObject& object, Surroundings around, const Visit& visit, const Clip& clip) {
  // An object without a rectangle hides its whole subtree from the walk, even if objects further
  // down have one.
  if (!object.IsActive() || !object.GetRect()) return;
  const ScrollView* view = nullptr;
  // The order of components matters: a canvas or group affects the elements after it on the same
  // object, and all children. Siblings stay unaffected, because `around` is passed by value.
  for (const auto& component : object.Components()) {
    if (!component->IsRunning()) continue;
    if (auto* canvas = dynamic_cast<Canvas*>(component.get())) {
      around.Place = canvas->Place();
    } else if (auto* group = dynamic_cast<UiGroup*>(component.get())) {
      // Nested groups multiply: 0.5 inside 0.5 gives 0.25.
      around.Alpha *= group->Alpha;
      around.TakesTouches = around.TakesTouches && group->TakesTouches;
    } else if (auto* element = dynamic_cast<UiElement*>(component.get())) {
      visit(*element, around);
      if (auto* scrollView = dynamic_cast<ScrollView*>(element)) view = scrollView;
    }
  }
  // If the contents are skipped, the closing call is skipped too, so a callback that opens a clip
  // must return true.
  if (view && !clip(*view, true)) return;
  for (EngineObject* child : object.Children()) Walk(*child, around, visit, clip);
  if (view) clip(*view, false);
}

template <class T>
Handle<T> ReceiverAt(EngineObject* object) {
  return object ? object->GetComponentInParent<T>() : nullptr;
}

}  // namespace

DrawPlace Canvas::Place() const {
  return {DrawList::LayerByName(LayerName), SortOrder};
}

// A canvas below an object with a rectangle is nested. It is reached through its parent's walk, so
// starting there as well would visit its elements twice.
bool Canvas::IsTop() const {
  const EngineObject* parent = Object().Parent();
  return !parent || !parent->GetRect();
}

void Canvas::Fit() {
  RectTransform& rect = Object().MakeRect();
  if (!IsTop()) return;
  const Vec2 screen = GetEngine().ScreenSize();
  const Affine toWorld = WorldToScreen(GetEngine()).Inverse();
  // The smaller ratio makes the whole design fit, and the other direction gets extra space. A
  // screen of 1080 x 2400 gives min(2, 2.5) = 2, so the canvas is 540 x 1200 units.
  const float pointsPerUnit = std::min(screen.X / DesignSize.X, screen.Y / DesignSize.Y);
  // A screen without area would lead to a division by zero below.
  if (pointsPerUnit <= 0) return;
  const Vec2 size = screen / pointsPerUnit;
  // This runs in every late frame, so the setters are only called when a value differs.
  if (rect.Size() != size) rect.SetSize(size);
  Transform& transform = GetTransform();
  const Vec2 middle = toWorld.Apply(screen / 2);
  // Length of one canvas unit in the world, measured through the inverse camera transform.
  const float scale = toWorld.ApplyDirection({0, pointsPerUnit}).Length();
  if (transform.Position().XY() != middle) transform.SetPosition({middle, transform.Position().Z});
  if (transform.LocalScale().X != scale) transform.SetLocalScale(scale);
}

void Canvas::Describe(Fields& fields) {
  fields("SortOrder", SortOrder);
  fields("Layer", LayerName);
}

void Canvas::OnEnable() {
  // Canvases are listed in the order in which they were enabled. This decides which one gets a
  // touch if layer and sort order are equal.
  if (auto* ui = GetEngine().GetService<UserInterface>()) ui->_canvases.push_back(this);
}

void Canvas::OnDisable() {
  if (auto* ui = GetEngine().GetService<UserInterface>()) std::erase(ui->_canvases, this);
}

UserInterface::UserInterface(Engine& engine) : _engine(engine) {
  if (auto* graphics = engine.GetService<Graphics>()) {
    _drawing = graphics->Drawing.Listen([this](DrawList& list) { Draw(list); });
  }
}

void UserInterface::Draw(DrawList& list) {
  // The list's current space converts screen coordinates to pixels.
  const Affine toPixels = list.Space();
  const Affine worldToPixels = toPixels * WorldToScreen(_engine);
  for (Canvas* canvas : _canvases) {
    if (!canvas->IsTop()) continue;
    const auto draw = [&](UiElement& element, const Surroundings& around) {
      // Only drawing is skipped here. ElementAt doesn't look at the alpha, so a faded group needs
      // TakesTouches = false to let touches through.
      if (around.Alpha <= 0) return;
      const Affine space = worldToPixels * element.GetTransform().ToWorld();
      list.SetSpace(space);
      // The last value is the length of one vertical local unit in pixels.
      element.Draw({list, around.Place, around.Alpha, space.ApplyDirection({0, 1}).Length()});
    };
    const auto clip = [&](const ScrollView& view, bool isBegin) {
      if (isBegin) {
        list.SetSpace(worldToPixels * view.GetTransform().ToWorld());
        list.PushClip(view.GetRect()->LocalRect());
      } else {
        list.PopClip();
      }
      return true;
    };
    Walk(canvas->Object(), {}, draw, clip);
  }
  // Restores the space found at the start, since the loop left that of the last element in the
  // list.
  list.SetSpace(toPixels);
}

EngineObject* UserInterface::ElementAt(Vec2 world) const {
  EngineObject* found = nullptr;
  DrawPlace foundPlace;
  const auto isBelow = [&](const DrawPlace& place) {
    return std::pair(place.Layer, place.Order) < std::pair(foundPlace.Layer, foundPlace.Order);
  };
  for (Canvas* canvas : _canvases) {
    if (!canvas->IsTop()) continue;
    const auto visit = [&](UiElement& element, const Surroundings& around) {
      // Elements with an equal place are not below, so the one visited later wins. Children
      // therefore win over their parents, and later siblings over earlier ones.
      if (!element.TakesTouches || !around.TakesTouches || (found && isBelow(around.Place))) return;
      const Affine& toWorld = element.GetTransform().ToWorld();
      // An element scaled to zero has no inverse, and can't be hit.
      if (!toWorld.IsInvertible() || !element.IsHit(toWorld.Inverse().Apply(world))) return;
      found = &element.Object();
      foundPlace = around.Place;
    };
    const auto clip = [&](const ScrollView& view, bool isBegin) {
      // Contents that are scrolled out of the view's rectangle can't be hit, just as they are not
      // drawn.
      return !isBegin || view.GetRect()->ContainsWorldPoint(world);
    };
    Walk(canvas->Object(), {}, visit, clip);
  }
  return found;
}

void UserInterface::OnInput() {
  const Affine toWorld = WorldToScreen(_engine).Inverse();
  std::vector<Touch>& touches = _engine.GetInput().Touches();
  for (size_t i = 0; i < touches.size(); ++i) {
    Touch& touch = touches[i];
    const Vec2 world = toWorld.Apply(touch.Position);
    if (touch.Phase == TouchPhase::Began) {
      // A press that is still listed under a reused id is dropped, so that an id belongs to one
      // press at most.
      std::erase_if(_presses, [&](const Press& press) { return press.Id == touch.Id; });
      EngineObject* hit = ElementAt(world);
      if (!hit) {
        // A touch beside all elements isn't stored or marked as taken, but it still ends text
        // input. The temporary press only serves as the argument for Guard.
        Press beside{touch.Id, nullptr, nullptr, {world, world, {}}, {}, false};
        Guard(beside, &UserInterface::EndTextInput);
        continue;
      }
      touch.IsTaken = true;
      const Vec3 hitAt = hit->GetTransform().InverseTransformPoint(world);
      // Handlers work on this copy, because they may change `_presses` and so invalidate
      // references into it. Afterwards the copy is written back by id, if the press is still
      // listed.
      Press press{touch.Id, hit, nullptr, {world, world, {}}, hitAt, false};
      _presses.push_back(press);
      Guard(press, &UserInterface::Begin);
      // Handlers may have changed the list.
      for (Press& kept : _presses) {
        if (kept.Id == touch.Id) kept = press;
      }
      continue;
    }
    const auto found = std::find_if(_presses.begin(), _presses.end(),
                                    [&](const Press& press) { return press.Id == touch.Id; });
    if (found == _presses.end()) continue;
    touch.IsTaken = true;
    Press press = *found;
    // The step since the last event, so it must be computed before the position is overwritten.
    press.Touch.Delta = world - press.Touch.Position;
    press.Touch.Position = world;
    if (touch.Phase == TouchPhase::Moved) {
      Guard(press, &UserInterface::Move);
      for (Press& kept : _presses) {
        if (kept.Id == touch.Id) kept = press;
      }
    } else {
      // The press is removed before its handlers run, as `found` may be invalid afterwards. The
      // last movement is reported before the release, so a drag ends at the final position.
      _presses.erase(found);
      Guard(press, &UserInterface::Move);
      Guard(press, &UserInterface::End);
    }
  }
  TurnWheel(_engine.GetInput().Wheel(), toWorld);
  const std::string& typed = _engine.GetInput().TypedText();
  if (typed.empty()) return;
  if (_focus) {
    // While a field has the focus, line breaks go to it too. Otherwise one submits the selected
    // element, provided that a touch at the remembered point would still reach it, so nothing
    // covered by a dialog is triggered.
    TypeInFields(typed);
  } else if (typed.find('\n') != std::string::npos && _selected && _selected->IsRunning() &&
             IsInReach(*_selected, _selected->GetTransform().TransformPoint(_selectedAt))) {
    _selected->HandleSubmit();
  }
}

void UserInterface::TypeInFields(std::string_view typed) {
  // "ab\tcd" types "ab" into the focused field and "cd" into the next one. The focus is checked
  // again in each round, because typing may end it.
  while (_focus) {
    const size_t tab = std::min(typed.find('\t'), typed.size());
    _focus->Type(typed.substr(0, tab));
    if (tab == typed.size()) return;
    typed.remove_prefix(tab + 1);
    FocusNextField();
  }
}

void UserInterface::FocusNextField() {
  std::vector<TextField*> fields;
  const auto visit = [&](UiElement& element, const Surroundings&) {
    auto* field = element.Object().GetComponent<TextField>();
    // The walk calls this for each UI element of an object, so a field can turn up several times
    // in a row.
    if (!field || !field->IsInteractable || (!fields.empty() && fields.back() == field)) return;
    const Vec2 middle = element.Object().GetRect()->LocalRect().Center();
    // Fields whose middle is covered or scrolled away are left out, so the tab key doesn't lead to
    // them.
    if (IsInReach(*field, field->GetTransform().TransformPoint(middle))) fields.push_back(field);
  };
  for (Canvas* canvas : _canvases) {
    if (canvas->IsTop()) Walk(canvas->Object(), {}, visit, [](const ScrollView&, bool) { return true; });
  }
  const auto current = std::ranges::find(fields, _focus.Get());
  if (current == fields.end() || fields.size() == 1) return;
  // After the last field comes the first. The handle is needed because handlers of EndEdit may
  // destroy the next field.
  const Handle<TextField> next = current + 1 == fields.end() ? fields.front() : current[1];
  _focus->EndEdit();
  if (next) next->BeginEdit();
}

bool UserInterface::IsInReach(const TouchReceiver& receiver, Vec3 world) const {
  const EngineObject* top = ElementAt(world.XY());
  return top && top->GetComponentInParent<TouchReceiver>() == &receiver;
}

void UserInterface::TurnWheel(const WheelTurn& wheel, const Affine& toWorld) {
  if (wheel.Notches == Vec2{}) return;
  // Starts at the element under the pointer and goes up until a view accepts the turn. An inner
  // view that returns false leaves it to the outer one.
  for (EngineObject* object = ElementAt(toWorld.Apply(wheel.Position)); object; object = object->Parent()) {
    auto* view = object->GetComponent<ScrollView>();
    if (view && view->IsRunning() && view->Turn(wheel.Notches)) return;
  }
}

// An exception ends only this step, so the remaining touches are still processed. `Hit` is tested
// because the handler may have destroyed the object before throwing.
void UserInterface::Guard(Press& press, void (UserInterface::*tell)(Press&)) {
  try {
    (this->*tell)(press);
  } catch (const std::exception& error) {
    logger.Error("a touch of {}: {}", press.Hit ? press.Hit->Path() : "no element", error.what());
  }
}

void UserInterface::EndTextInput(Press& press) {
  if (_focus && press.Hit.Get() != &_focus->Object()) _focus->EndEdit();
}

void UserInterface::Begin(Press& press) {
  // Comes before the search for the receiver, because ending the input can run handlers that
  // change the tree.
  EndTextInput(press);
  press.Receiver = ReceiverAt<TouchReceiver>(press.Hit.Get());
  // Becomes null if something other than a Pressable was touched, so the return key then has no
  // target.
  _selected = dynamic_cast<Pressable*>(press.Receiver.Get());
  if (_selected) _selectedAt = _selected->GetTransform().InverseTransformPoint(press.Touch.Start);
  if (press.Receiver) press.Receiver->OnPress(press.Touch);
}

void UserInterface::Move(Press& press) {
  if (press.Touch.Delta == Vec2{}) return;
  if (!press.IsDrag && press.Hit) {
    const Vec2 way = press.Touch.Position - press.Touch.Start;
    // Converts the slip to world units: at a world scale of 0.01, 12 canvas units are 0.12.
    const float slip = TapSlip * std::abs(press.Hit->GetTransform().WorldScale().X);
    if (way.Length() <= slip) return;
    // Set once per press, so the search for a drag receiver below runs only once.
    press.IsDrag = true;
    // The nearest receiver that wants this direction takes over the press, for example a scroll
    // view around a button. The previous one is released without a click. If none wants it, the
    // first receiver keeps getting the drag.
    for (EngineObject* object = press.Hit.Get(); object; object = object->Parent()) {
      auto* receiver = object->GetComponent<TouchReceiver>();
      if (!receiver || !receiver->WantsDrag(way)) continue;
      if (press.Receiver.Get() != receiver) {
        if (press.Receiver) press.Receiver->OnRelease(press.Touch, false);
        press.Receiver = receiver;
        if (press.Receiver) press.Receiver->OnPress(press.Touch);
      }
      break;
    }
  }
  if (press.Receiver) press.Receiver->OnDrag(press.Touch);
}

void UserInterface::End(Press& press) {
  if (!press.Receiver) return;
  Vec2 at = press.Touch.Position;
  // The tap follows the element that it hit, which may still be moving.
  if (!press.IsDrag && press.Hit)
    at += press.Hit->GetTransform().TransformPoint(press.HitAt).XY() - press.Touch.Start;
  const Handle<TouchReceiver> over = ReceiverAt<TouchReceiver>(ElementAt(at));
  press.Receiver->OnRelease(press.Touch, over == press.Receiver);
}

void UserInterface::SetFocus(TextField* field) {
  _focus = field;
}
TextField* UserInterface::Focus() const {
  return _focus.Get();
}
