#pragma once

#include <vector>

#include "engine/core/EngineService.h"
#include "engine/widgets/TouchReceiver.h"
#include "engine/widgets/UiElement.h"
#include "framework/core/Signal.h"

class Graphics;
class Pressable;
class TextField;
struct WheelTurn;

/// Root of a tree of UI elements. Covers the area of the main camera, so UI and board share world
/// coordinates. It is at least `DesignSize` units large for any aspect ratio. A nested canvas only gives its
/// elements a separate layer and sort order.
class Canvas : public Component {
 public:
  static constexpr const char* ClassName = "Canvas";
  static constexpr Vec2 DesignSize{540, 960};

  /// Within a layer, canvases with a higher order are drawn on top and receive touches first.
  int SortOrder = 0;
  std::string LayerName = "UI";

  DrawPlace Place() const;
  bool IsTop() const;
  /// Adjusts the canvas to the camera and the screen's size.
  void Fit();

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { Fit(); }
  void OnEnable() override;
  void OnLateFrame() override { Fit(); }
  void OnDisable() override;
};

/// Draws all canvases and handles their touches before components see them. A service of the engine.
class UserInterface : public EngineService {
 public:
  /// Adds this service and the UI components to the engine. Add `Graphics` first; without it, canvases work
  /// but are invisible.
  static UserInterface& Install(Engine& engine);

  explicit UserInterface(Engine& engine);
  void OnInput() override;

  /// Returns the object of the topmost element at this world position that takes touches, or null.
  EngineObject* ElementAt(Vec2 world) const;
  /// Sets the field that receives typed text.
  void SetFocus(TextField* field);
  TextField* Focus() const;

 private:
  friend class Canvas;
  struct Press {
    int Id;
    Handle<EngineObject> Hit;
    Handle<TouchReceiver> Receiver;
    UiTouch Touch;
    /// Start position of the touch, in the local coordinates of `Hit`.
    Vec3 HitAt;
    bool IsDrag = false;
  };
  void Draw(DrawList& list);
  /// Returns whether a touch at this position would reach the element.
  bool IsInReach(const TouchReceiver& receiver, Vec3 world) const;
  /// "\t" stands for the tab key.
  void TypeInFields(std::string_view typed);
  void FocusNextField();
  void TurnWheel(const WheelTurn& wheel, const Affine& toWorld);
  /// Logs exceptions of handlers, and continues with the touch.
  void Guard(Press& press, void (UserInterface::*tell)(Press&));
  /// Ends the text input, unless its field was hit.
  void EndTextInput(Press& press);
  void Begin(Press& press);
  void Move(Press& press);
  void End(Press& press);

  Engine& _engine;
  std::vector<Canvas*> _canvases;
  std::vector<Press> _presses;
  Handle<TextField> _focus;
  Handle<Pressable> _selected;
  /// Touched position, in the local coordinates of `_selected`.
  Vec3 _selectedAt;
  Subscription _drawing;
};
