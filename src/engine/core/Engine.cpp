/*
 * Drives the game frame by frame: RunFrame reads events, advances the clock, loads what was
 * requested, steps routines and components, destroys objects and then lets the services draw.
 * Components and routines may start, stop or destroy each other meanwhile, so lists are walked by
 * index, stopped entries are only marked, and memory is freed late in the frame. Standard
 * exceptions from component functions and routines are logged, so that one failure doesn't end the
 * loop.
 */
#include "engine/core/Engine.h"

#include <thread>

#include <malloc.h>

#include "engine/animation/Animator.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Scenes.h"
#include "engine/platform/BoxCollider.h"
#include "engine/platform/DeviceInformation.h"
#include "engine/platform/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/resources/ObjectTemplate.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("Engine");
Engine* current = nullptr;

// Maximum duration of a frame in seconds, for example after standby or a breakpoint.
constexpr double MaxFrameTime = 1.0 / 3;

double SteadySeconds() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
}  // namespace

/// A coroutine with all coroutines that it is waiting for.
struct Engine::RoutineRun {
  Component* Owner = nullptr;
  Routine Top;
  Routine::Wait Wait;
  std::shared_ptr<bool> IsRunning = std::make_shared<bool>(true);
  int64_t SteppedInFrame = 0;
  double ResumeAt = 0;
};

Engine::Engine(EngineOptions options) : _options(std::move(options)), _screenSize(_options.ScreenSize) {
  // Thrown before `current` changes, so the first engine stays the current one.
  if (current) throw std::logic_error("a second engine was made while the first one lives");
  current = this;
  // Allocates large blocks separately, so that pictures and documents are returned to the system when they
  // are freed.
  mallopt(M_MMAP_THRESHOLD, 256 << 10);
  if (!_options.Clock) _options.Clock = SteadySeconds;
  if (_options.OnlineFolder.empty()) _options.OnlineFolder = _options.PersistentFolder + "/online";
  _resources = std::make_unique<Resources>(*this);
  _classes = std::make_unique<ComponentClasses>();
  _input = std::make_unique<Input>(*this);
  _scenes = std::make_unique<Scenes>(*this);
  _preferences = std::make_unique<Preferences>(_options.PersistentFolder + "/preferences.json");
  _device = std::make_unique<DeviceInformation>(*this);

  _classes->Add<Animator>();
  _classes->Add<BoxCollider>();
  _resources->AddKind<ObjectTemplate>(
      "template", [this](const std::string& name) -> std::shared_ptr<Resource> {
        const auto text = _resources->LoadText("templates/" + name);
        return text ? ObjectTemplate::Parse(*this, "templates/" + name, *text) : nullptr;
      });
  _resources->AddKind<AnimatorData>("animator", [this](const std::string& name) -> std::shared_ptr<Resource> {
    const auto text = _resources->LoadText("animators/" + name);
    return text ? AnimatorData::Parse("animators/" + name, *text) : nullptr;
  });
}

Engine::~Engine() {
  AnnounceQuit();
  // Destroys the scenes' objects first, then the persistent ones from the newest to the oldest, since newer
  // ones may depend on older ones.
  std::ranges::reverse(_keptRoots);
  // Roots returns a copy, so the lists may change while objects are destroyed.
  for (EngineObject* root : Roots()) root->DestroyNow();
  FreeDestroyed();
  _scenes.reset();
  _resources.reset();
  while (!_services.empty()) _services.pop_back();
  // Cleared last, so that the destructors above can still call Engine::Current.
  current = nullptr;
}

Engine& Engine::Current() {
  if (!current) throw std::logic_error("no engine lives");
  return *current;
}

bool Engine::Exists() {
  return current != nullptr;
}

EngineObject& Engine::MakeObject(std::string name, EngineObject* parent) {
  auto* made = new EngineObject(*this);
  made->Name = std::move(name);
  made->_parent = parent;
  made->_scene = parent ? parent->_scene : &_scenes->Active();
  made->Siblings().push_back(made);
  return *made;
}

EngineObject& Engine::Create(std::string name, EngineObject* parent) {
  EngineObject& made = MakeObject(std::move(name), parent);
  made.RefreshActivity();
  return made;
}

EngineObject& Engine::Clone(EngineObject& original, EngineObject* parent) {
  return ObjectTemplate::Capture(original)->Instantiate(parent);
}

std::vector<EngineObject*> Engine::Roots() const {
  std::vector<EngineObject*> roots;
  for (const auto& scene : _scenes->All()) {
    roots.insert(roots.end(), scene->Roots().begin(), scene->Roots().end());
  }
  roots.insert(roots.end(), _keptRoots.begin(), _keptRoots.end());
  return roots;
}

// Catches only std::exception. Unlike after a failed Create, the component stays enabled, so a
// failing OnFrame is logged again in each frame.
void Engine::Guard(Component& component, void (Component::*step)()) {
  try {
    (component.*step)();
  } catch (const std::exception& error) {
    logger.Error("{} ({}): {}", component.Object().Path(), component._class->Name, error.what());
  }
}

void Engine::AdvanceTime() {
  double passed = _options.FixedFrameTime;
  if (passed <= 0) {
    const double now = _options.Clock();
    // A negative `_lastClock` means that there is no earlier frame to measure from, so no time
    // passes. A standstill of 2 seconds counts as 1/3 second; at a Scale of 0.5, `Now` then
    // advances by 1/6 and `UnscaledNow` by 1/3.
    passed = _lastClock < 0 ? 0 : std::clamp(now - _lastClock, 0.0, MaxFrameTime);
    _lastClock = now;
  }
  ++_time.FrameNumber;
  _time.UnscaledDelta = static_cast<float>(passed);
  _time.UnscaledNow += passed;
  _time.Delta = static_cast<float>(passed * _time.Scale);
  _time.Now += passed * _time.Scale;
}

void Engine::RunFrame() {
  for (const auto& service : _services) service->ReadEvents();
  // Events are read even during a pause, but everything after this, including the clock, stands
  // still.
  if (_isPaused) return;
  AdvanceTime();
  _input->NextFrame();
  for (const auto& service : _services) service->OnInput();
  _resources->LoadRequested();
  _scenes->LoadRequested();
  StepRoutines();
  StepFirstFrames();
  StepComponents(&Component::OnAnimate);
  StepComponents(&Component::OnLateFrame);
  // Comes after all component steps, so that an object whose destruction was requested during the
  // frame stays usable until here.
  DestroyRequested();
  FreeDestroyed();
  for (const auto& service : _services) service->OnDraw();
}

void Engine::Run(int64_t frames) {
  for (int64_t i = 0; !_isQuitting && (frames < 0 || i < frames); ++i) {
    RunFrame();
    if (_isPaused) std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  AnnounceQuit();
}

void Engine::AnnounceQuit() {
  if (_hasAnnouncedQuit) return;
  _hasAnnouncedQuit = true;
  Quitting();
}

void Engine::SetScreenSize(Vec2 size) {
  if (size == _screenSize) return;
  _screenSize = size;
  ScreenSizeChanged();
}

void Engine::SetPaused(bool isPaused) {
  if (isPaused == _isPaused) return;
  _isPaused = isPaused;
  // Makes AdvanceTime measure afresh, so that the pause doesn't count as game time.
  _lastClock = -1;
  // Ends all touches, because a finger that is lifted while the game is in the background isn't noticed.
  if (isPaused) _input->ReleaseAll();
  for (const auto& service : _services) service->OnPause(isPaused);
  PauseChanged(isPaused);
}

// Components that are enabled during this step get `OnFrame` only from the next frame on. Otherwise
// components that create each other in `OnFrame` would keep the loop running forever.
void Engine::StepFirstFrames() {
  const auto first = [this](Component& component) {
    if (component._hadFirstFrame) return;
    component._hadFirstFrame = true;
    Guard(component, &Component::OnFirstFrame);
  };
  const size_t count = _running.size();
  for (size_t i = 0; i < count; ++i) {
    if (_running[i]) first(*_running[i]);
    // Tested again, since OnFirstFrame may have disabled the component, which empties its slot.
    if (_running[i]) Guard(*_running[i], &Component::OnFrame);
  }
  // With 3 running components, a new one that is enabled in OnFrame lands at index 3. It gets
  // OnFirstFrame here, so that OnAnimate and OnLateFrame already include it in this frame.
  for (size_t i = count; i < _running.size(); ++i) {
    if (_running[i]) first(*_running[i]);
  }
}

void Engine::StepComponents(void (Component::*step)()) {
  const size_t count = _running.size();
  for (size_t i = 0; i < count; ++i) {
    // A new component that is enabled during OnAnimate is within the count of the OnLateFrame
    // pass, but it has had no first frame yet and is skipped until the next frame.
    if (_running[i] && _running[i]->_hadFirstFrame) Guard(*_running[i], step);
  }
}

RunningRoutine Engine::Start(Component& owner, Routine routine) {
  if (!routine.Get() || owner.IsDestroyed() || !owner.Object().IsActive()) return {};
  auto run = std::make_shared<RoutineRun>();
  run->Owner = &owner;
  run->Top = std::move(routine);
  // The coroutine reports through this pointer what it waits for. The run is on the heap, so the
  // address stays valid when `_routines` grows.
  run->Top.Get().promise().Waiting = &run->Wait;
  run->Wait.Resume = run->Top.Get();
  owner._hasRoutines = true;
  _routines.push_back(run);
  Step(*run);
  return RunningRoutine(run->IsRunning);
}

void Engine::Step(RoutineRun& run) {
  const auto resume = std::exchange(run.Wait.Resume, nullptr);
  // Keeps StepRoutines from stepping a routine again in the frame in which it was started, for
  // example by OnInput.
  run.SteppedInFrame = _time.FrameNumber;
  resume.resume();
  if (run.Top.Get().done()) {
    *run.IsRunning = false;
    try {
      run.Top.await_resume();
    } catch (const std::exception& error) {
      logger.Error("a routine of {} ({}): {}", run.Owner->Object().Path(), run.Owner->_class->Name,
                   error.what());
    }
    return;
  }
  // Counts in scaled game time: a wait of 2 seconds that begins when `Now` is 10 ends at 12.
  run.ResumeAt = _time.Now + run.Wait.Seconds;
}

void Engine::StepRoutines() {
  // Tolerance for rounding errors: the sum of many frame times can be slightly smaller than the exact
  // duration.
  constexpr double Rounding = 1e-6;
  const size_t count = _routines.size();
  for (size_t i = 0; i < count; ++i) {
    // A copy of the pointer, since Step may start routines and so move the vector's elements.
    const auto run = _routines[i];
    if (*run->IsRunning && run->SteppedInFrame < _time.FrameNumber && _time.Now + Rounding >= run->ResumeAt &&
        (!run->Wait.Until || *run->Wait.Until))
      Step(*run);
  }
}

void Engine::StopRoutines(Component& owner) {
  if (!owner._hasRoutines) return;
  owner._hasRoutines = false;
  for (const auto& run : _routines) {
    // Only marks the run: its coroutine may be the caller, and it can't be destroyed while it
    // executes.
    if (run->Owner == &owner) *run->IsRunning = false;
  }
}

void Engine::DestroyRequested() {
  while (!_destroyRequests.empty()) {
    // Takes the whole list, since OnDestroy may request more, which the outer loop then handles.
    // Handles whose object is already gone are skipped, for example after a second request for the
    // same object.
    for (const Handle<EngineObject>& object : std::exchange(_destroyRequests, {})) {
      if (object) object->DestroyNow();
    }
  }
}

void Engine::FreeEndedRoutines() {
  const auto isRunning = [](const auto& run) { return *run->IsRunning; };
  if (std::ranges::all_of(_routines, isRunning)) return;
  // The ended coroutines are destroyed after `_routines` was updated, because their destructors may start
  // other coroutines.
  const auto runs = std::exchange(_routines, {});
  std::ranges::copy_if(runs, std::back_inserter(_routines), isRunning);
}

// Must not be called by component functions, since they may still use the destroyed objects.
void Engine::FreeDestroyed() {
  // Routines go first, while the objects that their local variables may refer to still exist.
  FreeEndedRoutines();
  size_t kept = 0;
  for (Component* component : _running) {
    if (!component) continue;
    // Closes the gaps that Disable left: [A, null, B] becomes [A, B], and B's index changes from 2
    // to 1, so that Disable still finds its slot.
    component->_runningIndex = kept;
    _running[kept++] = component;
  }
  _running.resize(kept);
  for (EngineObject* object : std::exchange(_destroyedObjects, {})) delete object;
  // Scenes go last, since objects hold plain pointers to them.
  _scenes->_ended.clear();
}
