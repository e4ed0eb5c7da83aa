#pragma once

#include "level/engine/session/LevelComponentAccessor.h"

/// A service of one session, such as the one that checks swaps.
class LevelWorker : public LevelComponentAccessor {
 public:
  KIND(LevelWorker, LevelComponentAccessor)
  virtual void PrepareForStart() {}
};
