/*
 * Takes a component through its life: Create, Enable, Disable and End each test the current state
 * before they call the matching virtual function, so a repeated call does nothing. Enable and
 * Disable also keep the engine's list of running components up to date. Routines are handed to the
 * engine with the component as their owner.
 */
#include "engine/core/Component.h"

#include <stdexcept>

#include "engine/core/Engine.h"
#include "framework/core/Log.h"

namespace {
const Logger logger("Engine");
}

void ThrowEmptyHandle() {
  throw std::logic_error(
      "something is used that isn't there: a reference that its template lacks, or a "
      "destroyed object");
}

Engine& Component::GetEngine() const {
  return _object->GetEngine();
}
Transform& Component::GetTransform() const {
  return _object->GetTransform();
}
RectTransform* Component::GetRect() const {
  return _object->GetRect();
}

void Component::SetEnabled(bool isEnabled) {
  if (_isEnabled == isEnabled || IsDestroyed()) return;
  _isEnabled = isEnabled;
  if (isEnabled) {
    Enable();
  } else {
    Disable();
  }
}

RunningRoutine Component::StartRoutine(Routine routine) {
  return GetEngine().Start(*this, std::move(routine));
}

// A free function with parameters by value, since the action must live in the coroutine until it
// resumes.
Routine RunAfter(double seconds, std::function<void()> action) {
  co_await Seconds(seconds);
  if (action) action();
}

RunningRoutine Component::Delay(std::function<void()> action, double seconds) {
  return StartRoutine(RunAfter(seconds, std::move(action)));
}

void Component::StopRoutines() {
  GetEngine().StopRoutines(*this);
}

void Component::Create() {
  if (_isCreated || IsDestroyed() || !_object->IsActive()) return;
  // Set before OnCreate, so that a nested call doesn't run it twice.
  _isCreated = true;
  try {
    OnCreate();
  } catch (const std::exception& error) {
    logger.Error("{} ({}): {}", Object().Path(), _class->Name, error.what());
    // Disables the component, since its other functions can't work without the initialisation.
    _isEnabled = false;
  }
}

void Component::Enable() {
  if (!_isCreated || !_isEnabled || _isRunning || IsDestroyed() || !_object->IsActive()) return;
  _isRunning = true;
  auto& running = GetEngine()._running;
  // Registered before OnEnable, which may already disable the component again.
  _runningIndex = running.size();
  running.push_back(this);
  GetEngine().Guard(*this, &Component::OnEnable);
}

void Component::Disable() {
  if (!_isRunning) return;
  _isRunning = false;
  // Erasing the entry would shift others while the engine loops over the list by index.
  // FreeDestroyed closes the gap.
  GetEngine()._running[_runningIndex] = nullptr;
  GetEngine().Guard(*this, &Component::OnDisable);
}

void Component::End() {
  if (IsDestroyed()) return;
  if (_isCreated) {
    _isCreated = false;
    GetEngine().Guard(*this, &Component::OnDestroy);
  }
}
