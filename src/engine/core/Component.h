#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Handle.h"
#include "engine/core/Routine.h"
#include "framework/core/Fields.h"

class Component;
class Engine;
class EngineObject;
class RectTransform;
class Transform;

/// Factory for a component class. `Name` is the static member `ClassName` of the class, or empty if there is
/// none.
struct ComponentClass {
  std::string_view Name;
  std::unique_ptr<Component> (*Make)();

  template <class T>
  static const ComponentClass& Of() {
    static const ComponentClass entry{NameOf<T>(),
                                      +[]() -> std::unique_ptr<Component> { return std::make_unique<T>(); }};
    return entry;
  }

 private:
  template <class T>
  static constexpr std::string_view NameOf() {
    if constexpr (requires { T::ClassName; }) return T::ClassName;
    return "";
  }
};

/// Lets the caller stop a running coroutine. May outlive the coroutine.
class RunningRoutine {
 public:
  RunningRoutine() = default;
  explicit RunningRoutine(std::shared_ptr<bool> isRunning) : _isRunning(std::move(isRunning)) {}
  bool IsRunning() const { return _isRunning && *_isRunning; }
  void Stop() {
    if (_isRunning) *_isRunning = false;
  }

 private:
  std::shared_ptr<bool> _isRunning;
};

/// Base of all components. Owned by its object. `Describe` lists the settings for templates, which are set
/// before `OnCreate`.
class Component : public Tracked, public Describable {
 public:
  EngineObject& Object() const { return *_object; }
  Engine& GetEngine() const;
  Transform& GetTransform() const;
  /// The object's rectangle, or null if the object isn't part of a UI.
  RectTransform* GetRect() const;
  template <class T>
  T* GetComponent() const;

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled);
  /// True from `OnEnable` until just before `OnDisable`.
  bool IsRunning() const { return _isRunning; }

  /// Runs the first step immediately. Does nothing if the object is inactive.
  RunningRoutine StartRoutine(Routine routine);
  void StopRoutines();
  /// Runs the action after a number of seconds of game time, in the next frame at the earliest. Cancelled if
  /// the object is deactivated or destroyed.
  RunningRoutine Delay(std::function<void()> action, double seconds);

 protected:
  /// Called once, as soon as the component belongs to an active object. By then, all objects of its template
  /// exist and have their settings.
  virtual void OnCreate() {}
  /// Called each time the component becomes active, after `OnCreate`.
  virtual void OnEnable() {}
  /// Called before the first `OnFrame`.
  virtual void OnFirstFrame() {}
  virtual void OnFrame() {}
  /// Called after all `OnFrame` calls. For animations.
  virtual void OnAnimate() {}
  /// Called after all `OnAnimate` calls.
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  /// Only called if `OnCreate` was called.
  virtual void OnDestroy() {}

 private:
  friend class Engine;
  friend class EngineObject;
  friend class ObjectTemplate;

  void Create();
  void Enable();
  void Disable();
  void End();

  EngineObject* _object = nullptr;
  const ComponentClass* _class = nullptr;
  bool _isEnabled = true;
  bool _isCreated = false;
  bool _isRunning = false;
  bool _hadFirstFrame = false;
  bool _hasRoutines = false;
  /// Index in the engine's list of running components.
  size_t _runningIndex = 0;
};
