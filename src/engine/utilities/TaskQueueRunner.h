#pragma once

#include "engine/core/EngineService.h"
#include "framework/threading/BaseTaskQueueRunner.h"

class Engine;

/// Runs the main thread's tasks from `TaskQueue` and `ThreadUtil` once a frame. Must be the first service,
/// before any thread is started. Queued tasks are dropped when it is destroyed.
class TaskQueueRunner : public EngineService, public BaseTaskQueueRunner {
 public:
  explicit TaskQueueRunner(Engine& engine);
  ~TaskQueueRunner() override;
  void OnInput() override;

 private:
  Engine& _engine;
};
