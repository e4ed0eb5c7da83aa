#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "framework/tasks/EngineSafeAsyncManager.h"

/// Runs the continuations of completed tasks once a frame. Does nothing without a manager.
class EngineSafeAsyncPump : public Component {
 public:
  static constexpr const char* ClassName = "EngineSafeAsyncPump";
  std::shared_ptr<EngineSafeAsyncManager> Manager;

 protected:
  void OnFrame() override {
    if (Manager) Manager->CheckForandExecuteTheCompletionInstructionsOfCompletedTasks();
  }
};
