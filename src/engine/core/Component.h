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

/// One class of components, with the name that templates give it: `static constexpr const char* ClassName`.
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

/// A started routine, for stopping it early. May outlive it.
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

/// What gives an object its behaviour; owned by its object. Override what you need. `Describe` names the
/// settings that a template can give; they are set before `OnCreate`.
class Component : public Tracked, public Describable {
 public:
  EngineObject& Object() const { return *_object; }
  Engine& GetEngine() const;
  Transform& GetTransform() const;
  /// The object's rectangle; null when it stands in the world.
  RectTransform* GetRect() const;
  template <class T>
  T* GetComponent() const;

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool isEnabled);
  /// Enabled, on an object that is active in the scene.
  bool IsRunning() const { return _isRunning; }

  /// Runs the first step before it returns. On an inactive object nothing starts.
  RunningRoutine StartRoutine(Routine routine);
  void StopRoutines();
  /// Runs the action after some seconds of game time, at the earliest in the next frame (also for 0). It is
  /// dropped when the component is destroyed or its object hidden before.
  RunningRoutine Delay(std::function<void()> action, double seconds);

 protected:
  /// When the object is first active, at the end of its making; after the settings and after all objects of
  /// its template exist.
  virtual void OnCreate() {}
  /// On every showing, after `OnCreate`.
  virtual void OnEnable() {}
  /// Before the first `OnFrame`.
  virtual void OnFirstFrame() {}
  virtual void OnFrame() {}
  /// Animators and skeletons move here, after all `OnFrame`.
  virtual void OnAnimate() {}
  /// After everything has moved.
  virtual void OnLateFrame() {}
  virtual void OnDisable() {}
  /// Only after `OnCreate` has run.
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
  /// Where the engine's list of running components has it.
  size_t _runningIndex = 0;
};
