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

/// The time of the current frame, in seconds. Scaled time is the game's; it stands still at scale 0.
struct FrameTime {
  int64_t FrameNumber = 0;
  float Scale = 1;
  double Now = 0;
  float Delta = 0;
  double UnscaledNow = 0;
  float UnscaledDelta = 0;
};

struct EngineOptions {
  /// What is shipped, and what this player's device keeps.
  std::string DataFolder = "data";
  std::string PersistentFolder = ".";
  /// What games share that are played together; empty: a folder within the persistent one.
  std::string OnlineFolder;
  /// What can be made again, such as rasterised art; empty: nothing is kept.
  std::string CacheFolder;
  /// Looked through before the data folder for texts: scenes, templates, animators, settings.
  std::vector<std::string> ExtraDataFolders;
  /// Seconds from any start. Empty: the machine's steady clock.
  std::function<double()> Clock;
  /// Above 0 every frame takes this long whatever the clock says: headless runs and tests.
  float FixedFrameTime = 0;
  Vec2 ScreenSize{540, 960};
  bool IsHeadless = false;
  /// Frames a second at most, also on faster screens.
  int TargetFrameRate = 60;
};

/// Runs the scenes frame by frame and owns everything in them. One lives at a time.
///
/// A frame: services read events, touches, services' input, routines, `OnFirstFrame` and `OnFrame`,
/// `OnAnimate`, `OnLateFrame`, destroyed objects, drawing.
class Engine {
 public:
  explicit Engine(EngineOptions options = {});
  ~Engine();
  /// The living engine; there must be one.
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
  /// By class or interface; null when there is none.
  template <class T>
  T* GetService() const {
    for (const auto& service : _services) {
      if (T* found = dynamic_cast<T*>(service.get())) return found;
    }
    return nullptr;
  }

  /// A new active object without components; at the top of the active scene without a parent.
  EngineObject& Create(std::string name, EngineObject* parent = nullptr);
  /// A copy with its children and settings, under the parent with local position 0, no rotation and unit
  /// scale. References inside the copied tree point into the copy. Null when no parent: at the top of the
  /// scene.
  EngineObject& Clone(EngineObject& original, EngineObject* parent = nullptr);

  /// The first one on an active object, in scene order.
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
  /// The topmost objects: those of the scenes, then those kept across scenes.
  std::vector<EngineObject*> Roots() const;

  /// One whole frame.
  void RunFrame();
  /// Frames until `Quit`, or that many when the number is not negative.
  void Run(int64_t frames = -1);
  void Quit() { _isQuitting = true; }
  bool IsQuitting() const { return _isQuitting; }

  Vec2 ScreenSize() const { return _screenSize; }
  void SetScreenSize(Vec2 size);
  bool IsPaused() const { return _isPaused; }
  /// The window lost or regained the player. While paused no frames run but for reading events.
  void SetPaused(bool isPaused);

  Signal<bool> PauseChanged;
  Signal<> ScreenSizeChanged;
  /// Once, before `Run` returns or the engine ends.
  Signal<> Quitting;

 private:
  friend class EngineObject;
  friend class Component;
  friend class ObjectTemplate;
  friend class Scenes;
  struct RoutineRun;

  /// In the tree, but not yet active.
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
  /// Runs what a component does and logs what it throws, so that one broken view doesn't stop the game.
  void Guard(Component& component, void (Component::*step)());

  EngineOptions _options;
  FrameTime _time;
  /// Negative: the next frame starts counting anew.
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
  /// In the order of their enabling; null where one has been disabled since the last frame.
  std::vector<Component*> _running;
  std::vector<std::shared_ptr<RoutineRun>> _routines;
  std::vector<Handle<EngineObject>> _destroyRequests;
  std::vector<EngineObject*> _destroyedObjects;
};
