#pragma once

/// A data module that a communicator holds: board, score, limit, stage.
class LevelModule {
 public:
  virtual ~LevelModule() = default;
};
