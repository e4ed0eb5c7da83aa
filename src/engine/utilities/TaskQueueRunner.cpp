/*
 * Ties the start and end of ThreadUtil to the life of this service and runs waiting tasks during
 * the input step.
 */
#include "engine/utilities/TaskQueueRunner.h"

#include "engine/core/Engine.h"
#include "framework/threading/ThreadUtil.h"

TaskQueueRunner::TaskQueueRunner(Engine& engine) : _engine(engine) {
  ThreadUtil::Init();
}

TaskQueueRunner::~TaskQueueRunner() {
  ThreadUtil::Quit();
  TaskQueue::Clear();
}

void TaskQueueRunner::OnInput() {
  ThreadUtil::Update();
  Update(_engine.Time().Delta);
}
