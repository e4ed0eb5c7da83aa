#pragma once

#include "engine/core/EngineService.h"
#include "framework/threading/BaseTaskQueueRunner.h"

class Engine;

/// Runs the main thread's tasks from `TaskQueue` and `ThreadUtil` once a frame. Must be added as the first
/// service, before other threads start. The destructor drops queued tasks.
class TaskQueueRunner : public EngineService, public BaseTaskQueueRunner {
 public:
  explicit TaskQueueRunner(Engine& engine);
  ~TaskQueueRunner() override;
  void OnInput() override;

 private:
  Engine& _engine;
};
