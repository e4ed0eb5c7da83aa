#pragma once

/// Data held by a communicator: board, score, limit, stage.
class LevelModule {
 public:
  virtual ~LevelModule() = default;
};
