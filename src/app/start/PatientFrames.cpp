/*
 * Lets game time run with the engine's frames instead of the real clock, and holds each ReadEvents
 * call until the display routine, the background thread and the online store have finished their
 * work. The functions installed by the constructor are undone by the destructor.
 */
#include "app/start/PatientFrames.h"

#include "app/level/LevelSessionBuilder.h"
#include "context/ApplicationContext.h"
#include "engine/core/Engine.h"
#include "framework/core/Services.h"
#include "framework/threading/ApplicationLifecycle.h"
#include "framework/threading/BackgroundThreadRunner.h"
#include "framework/values/TimeUtils.h"
#include "sdk/online/OnlineStore.h"

namespace {
/// Only reached in case of a fault.
constexpr std::chrono::seconds LongestWait{30};
}  // namespace

PatientFrames::PatientFrames(const Engine& engine) : _engine(engine), _clock(TimeUtils::Source) {
  // Starts from the time that the old source gives, so stored times stay comparable. The static
  // members are shared, so two objects alive at once would overwrite each other's time.
  _start = _now = _clock();
  TimeUtils::Source = +[] { return _now.load(); };
  ApplicationLifecycle::Elapsed = +[] { return _now - _start; };
}

PatientFrames::~PatientFrames() {
  TimeUtils::Source = _clock;
  ApplicationLifecycle::Elapsed = ApplicationLifecycle::ReallyElapsed;
}

void PatientFrames::ReadEvents() {
  // Seconds become whole milliseconds: 0.25 adds 250 to _start.
  _now = _start + static_cast<int64_t>(_engine.Time().UnscaledNow * 1000);
  LevelSessionRoutine::WaitUntilIdle(LevelSessionBuilder::DisplayRoutineTag, LongestWait);
  const auto* context = ApplicationContext::Instance();
  if (context && context->AsyncThread) context->AsyncThread->WaitUntilIdle(LongestWait);
  if (const auto* online = Services::Get<OnlineStore>()) online->WaitUntilIdle(LongestWait);
}
