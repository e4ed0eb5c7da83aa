#pragma once

#include "level/engine/session/LevelComponentDistributor.h"
#include "level/engine/session/LevelWorker.h"

/// The workers of a session. Adding a worker attaches it to the session.
class LevelWorkerAccessor : public LevelComponentDistributor<LevelWorker> {
 public:
  explicit LevelWorkerAccessor(ILevelSessionAccessor& session) : _session(session) {}

 protected:
  void OnAdded(LevelWorker& worker) override { worker.AddToSession(_session); }

 private:
  ILevelSessionAccessor& _session;
};
