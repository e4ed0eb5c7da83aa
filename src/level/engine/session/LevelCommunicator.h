#pragma once

#include <memory>
#include <string>

#include "framework/core/Kind.h"

/// State shared by the components of a session. Each communicator may define a goal and a limit.
class LevelCommunicator {
 public:
  KIND_ROOT(LevelCommunicator)
  virtual ~LevelCommunicator() = default;

  /// Returns a new instance of this class, or null if the class doesn't support copies.
  virtual std::shared_ptr<LevelCommunicator> Make() const { return nullptr; }
  virtual std::shared_ptr<LevelCommunicator> Copy() const {
    std::shared_ptr<LevelCommunicator> copy = Make();
    if (copy) copy->ClassId = ClassId;
    return copy;
  }
  /// Discards temporary state, such as queued events.
  virtual void Clean() {}
  virtual void PrepareForStart() {}
  virtual bool HasGoal() const { return false; }
  virtual bool IsGoalComplete() const { return true; }
  virtual float GetGoalProgress() const { return 1.0f; }
  virtual bool HasLimit() const { return false; }
  virtual bool IsLimitMet() const { return true; }

  std::string ClassId;
};
