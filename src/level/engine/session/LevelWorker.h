#pragma once

#include "level/engine/session/LevelComponentAccessor.h"

/// A service of a session, such as the check of swaps.
class LevelWorker : public LevelComponentAccessor {
 public:
  KIND(LevelWorker, LevelComponentAccessor)
  virtual void PrepareForStart() {}
};
