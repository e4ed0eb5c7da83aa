#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/core/EngineService.h"
#include "framework/core/Signal.h"

class ComponentClasses;
class DeviceInformation;
class Input;
class ObjectTemplate;
class Preferences;
class Resources;
class Scenes;

/// Time of the current frame in seconds. `Now` and `Delta` are game time, which runs at `Scale` and stops at
/// scale 0.
struct FrameTime {
  int64_t FrameNumber = 0;
  float Scale = 1;
  double Now = 0;
  float Delta = 0;
  double UnscaledNow = 0;
  float UnscaledDelta = 0;
};

struct EngineOptions {
  /// Folders of shipped data and of the player's data.
  std::string DataFolder = "data";
  std::string PersistentFolder = ".";
  /// Data of the online service that runs in the game's own process. Empty: "online" in the persistent
  /// folder.
  std::string OnlineFolder;
  /// Address of a server that is used instead, such as "https://games.example.org".
  std::string OnlineService;
  /// For data that can be recreated, such as rasterised art. Empty: no cache.
  std::string CacheFolder;
  /// Searched before the data folder for .json, .txt and .csv files.
  std::vector<std::string> ExtraDataFolders;
  /// Returns seconds since any fixed time. Empty: the system's monotonic clock.
  std::function<double()> Clock;
  /// If positive, every frame has this duration. For headless runs and tests.
  float FixedFrameTime = 0;
  Vec2 ScreenSize{540, 960};
  bool IsHeadless = false;
  /// Approximate maximum number of frames per second, also on faster screens.
  int TargetFrameRate = 60;
};

/// Runs the scenes and owns all of their objects. Only one engine exists at a time.
/// Order of a frame: `EngineService::ReadEvents`, touches, `EngineService::OnInput`, requested resources and
/// scenes, coroutines, `OnFirstFrame` and `OnFrame`, `OnAnimate`, `OnLateFrame`, destruction of objects,
/// `EngineService::OnDraw`.
class Engine {
 public:
  explicit Engine(EngineOptions options = {});
  ~Engine();
  /// Returns the existing engine. Throws if there is none.
  static Engine& Current();
  static bool Exists();

  const EngineOptions& Options() const { return _options; }
  const FrameTime& Time() const { return _time; }
  void SetTimeScale(float scale) { _time.Scale = scale; }

  Resources& GetResources() { return *_resources; }
  ComponentClasses& GetClasses() { return *_classes; }
  Input& GetInput() { return *_input; }
  Scenes& GetScenes() { return *_scenes; }
  Preferences& GetPreferences() { return *_preferences; }
  DeviceInformation& GetDevice() { return *_device; }

  template <class T, class... Args>
  T& AddService(Args&&... args) {
    auto service = std::make_unique<T>(std::forward<Args>(args)...);
    T& added = *service;
    _services.push_back(std::move(service));
    return added;
  }
  /// Finds a service by class or interface. Returns null if there is none.
  template <class T>
  T* GetService() const {
    for (const auto& service : _services) {
      if (T* found = dynamic_cast<T*>(service.get())) return found;
    }
    return nullptr;
  }

  /// Creates an active object without components. Without a parent it becomes a top-level object of the
  /// active scene.
  EngineObject& Create(std::string name, EngineObject* parent = nullptr);
  /// Copies the object with its children and settings. The copy has local position 0, no rotation and unit
  /// scale. References within the copied tree refer to the new objects. Without a parent the copy becomes a
  /// top-level object of the active scene.
  EngineObject& Clone(EngineObject& original, EngineObject* parent = nullptr);

  /// Returns the first component of this class, or null. Skips inactive objects by default.
  template <class T>
  T* FindComponent(bool withInactive = false) const {
    for (EngineObject* root : Roots()) {
      if (T* found = root->GetComponentInChildren<T>(withInactive)) return found;
    }
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindComponents(bool withInactive = false) const {
    std::vector<T*> all;
    for (EngineObject* root : Roots()) {
      for (T* found : root->GetComponentsInChildren<T>(withInactive)) all.push_back(found);
    }
    return all;
  }
  /// Top-level objects of the scenes, followed by the persistent ones.
  std::vector<EngineObject*> Roots() const;

  /// Runs one frame. While paused, only calls `ReadEvents` of the services.
  void RunFrame();
  /// Runs until `Quit` is called, but at most the given number of frames. Negative: no limit.
  void Run(int64_t frames = -1);
  void Quit() { _isQuitting = true; }
  bool IsQuitting() const { return _isQuitting; }

  Vec2 ScreenSize() const { return _screenSize; }
  void SetScreenSize(Vec2 size);
  bool IsPaused() const { return _isPaused; }
  /// Called by the window, for example when it loses or regains the focus. Components aren't updated while
  /// paused.
  void SetPaused(bool isPaused);

  Signal<bool> PauseChanged;
  Signal<> ScreenSizeChanged;
  /// Sent once, before `Run` returns or the engine is destroyed.
  Signal<> Quitting;

 private:
  friend class EngineObject;
  friend class Component;
  friend class ObjectTemplate;
  friend class Scenes;
  struct RoutineRun;

  /// Creates an object that is part of the tree but not active yet.
  EngineObject& MakeObject(std::string name, EngineObject* parent);
  RunningRoutine Start(Component& owner, Routine routine);
  void Step(RoutineRun& run);
  void StopRoutines(Component& owner);
  void StepRoutines();
  void StepFirstFrames();
  void StepComponents(void (Component::*step)());
  void AdvanceTime();
  void DestroyRequested();
  void FreeDestroyed();
  void FreeEndedRoutines();
  void AnnounceQuit();
  /// Calls the function and logs exceptions, so that a faulty component doesn't end the game.
  void Guard(Component& component, void (Component::*step)());

  EngineOptions _options;
  FrameTime _time;
  /// Clock value of the last frame. Negative: the next frame has duration 0.
  double _lastClock = -1;
  Vec2 _screenSize;
  bool _isPaused = false;
  bool _isQuitting = false;
  bool _hasAnnouncedQuit = false;
  std::unique_ptr<Resources> _resources;
  std::unique_ptr<ComponentClasses> _classes;
  std::unique_ptr<Input> _input;
  std::unique_ptr<Scenes> _scenes;
  std::unique_ptr<Preferences> _preferences;
  std::unique_ptr<DeviceInformation> _device;
  std::vector<std::unique_ptr<EngineService>> _services;
  std::vector<EngineObject*> _keptRoots;
  /// In the order of their activation. Deactivated components are replaced by null until the end of the
  /// frame.
  std::vector<Component*> _running;
  std::vector<std::shared_ptr<RoutineRun>> _routines;
  std::vector<Handle<EngineObject>> _destroyRequests;
  std::vector<EngineObject*> _destroyedObjects;
};
