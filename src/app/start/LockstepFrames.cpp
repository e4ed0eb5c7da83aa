/*
 * Replaces the game's clock with one that follows the engine's frames and, on each ReadEvents
 * call, waits until the display routine, the background thread and the online store are idle. The
 * destructor puts back the saved time source and the steady elapsed time.
 */
#include "app/start/LockstepFrames.h"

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
constexpr std::chrono::seconds Timeout{30};
}  // namespace

LockstepFrames::LockstepFrames(const Engine& engine) : _engine(engine), _clock(TimeUtils::Source) {
  // Both times begin at the old clock's value, so time does not jump. They are static because the
  // lambdas below capture nothing, as plain function pointers require.
  _start = _now = _clock();
  TimeUtils::Source = +[] { return _now.load(); };
  ApplicationLifecycle::Elapsed = +[] { return _now - _start; };
}

LockstepFrames::~LockstepFrames() {
  TimeUtils::Source = _clock;
  ApplicationLifecycle::Elapsed = ApplicationLifecycle::SteadyElapsed;
}

void LockstepFrames::ReadEvents() {
  // At 2.5 seconds of frame time, _now is _start + 2500.
  _now = _start + static_cast<int64_t>(_engine.Time().UnscaledNow * 1000);
  LevelSessionRoutine::WaitUntilIdle(LevelSessionBuilder::DisplayRoutineTag, Timeout);
  const auto* context = ApplicationContext::Instance();
  if (context && context->AsyncThread) context->AsyncThread->WaitUntilIdle(Timeout);
  if (const auto* online = Services::Get<OnlineStore>()) online->WaitUntilIdle(Timeout);
}
