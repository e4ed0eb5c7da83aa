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

/// The top of a tree of UI elements. It covers what the main camera sees, so that its elements and the board
/// share the world's coordinates, and is at least `DesignSize` units large, whatever the shape of the screen.
/// A canvas below another one only gives its tree a place of its own in the stack.
class Canvas : public Component {
 public:
  static constexpr const char* ClassName = "Canvas";
  static constexpr Vec2 DesignSize{540, 960};

  /// Higher ones cover lower ones and get the touches first.
  int SortOrder = 0;
  std::string LayerName = "UI";

  DrawPlace Place() const;
  bool IsTop() const;
  /// Follows the camera and the size of the screen.
  void Fit();

  void Describe(Fields& fields) override;

 protected:
  void OnCreate() override { Fit(); }
  void OnEnable() override;
  void OnLateFrame() override { Fit(); }
  void OnDisable() override;
};

/// Draws all canvases and hands them the touches, before any component sees them. A service of the engine.
class UserInterface : public EngineService {
 public:
  /// Gives the engine its canvases: this service and all UI components. The graphics must be there already;
  /// when they are not, the canvases work unseen.
  static UserInterface& Install(Engine& engine);

  explicit UserInterface(Engine& engine);
  void OnInput() override;

  /// The object of the topmost element at this point of the world that takes touches; null when there is
  /// none.
  EngineObject* ElementAt(Vec2 world) const;
  /// The field that typed text goes to.
  void SetFocus(TextField* field);
  TextField* Focus() const;

 private:
  friend class Canvas;
  struct Press {
    int Id;
    Handle<EngineObject> Hit;
    Handle<TouchReceiver> Receiver;
    UiTouch Touch;
    /// Where the finger came down, in the space of what it hit.
    Vec3 HitAt;
    bool IsDrag = false;
  };
  void Draw(DrawList& list);
  /// A finger could press it now, too: nothing has come over it since.
  bool IsSelectedInReach() const;
  void TurnWheel(const WheelTurn& wheel, const Affine& toWorld);
  /// What a touch sets off may fail; the game goes on, and so does the touch.
  void Guard(Press& press, void (UserInterface::*tell)(Press&));
  void Begin(Press& press);
  void Move(Press& press);
  void End(Press& press);

  Engine& _engine;
  std::vector<Canvas*> _canvases;
  std::vector<Press> _presses;
  Handle<TextField> _focus;
  Handle<Pressable> _selected;
  /// Where it was touched, in its own space.
  Vec3 _selectedAt;
  Subscription _drawing;
};
