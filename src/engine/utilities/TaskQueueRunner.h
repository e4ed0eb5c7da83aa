#pragma once

#include "engine/core/EngineService.h"
#include "framework/threading/BaseTaskQueueRunner.h"

class Engine;

/// Runs once a frame what other threads hand to the main thread through `TaskQueue` and `ThreadUtil`. The
/// first service that start-up adds, before any thread is started; what is still queued ends with it.
class TaskQueueRunner : public EngineService, public BaseTaskQueueRunner {
 public:
  explicit TaskQueueRunner(Engine& engine);
  ~TaskQueueRunner() override;
  void OnInput() override;

 private:
  Engine& _engine;
};
