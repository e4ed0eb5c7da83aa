#pragma once

#include <memory>
#include <string>

#include "framework/core/Kind.h"

/// State that the components of one session share. Every communicator may have a goal of the level and a
/// limit.
class LevelCommunicator {
 public:
  KIND_ROOT(LevelCommunicator)
  virtual ~LevelCommunicator() = default;

  /// A fresh one of the same class, where copies are needed.
  virtual std::shared_ptr<LevelCommunicator> Make() const { return nullptr; }
  virtual std::shared_ptr<LevelCommunicator> Copy() const {
    std::shared_ptr<LevelCommunicator> copy = Make();
    if (copy) copy->ClassId = ClassId;
    return copy;
  }
  /// Forgets what belongs to one turn.
  virtual void Clean() {}
  virtual void PrepareForStart() {}
  virtual bool HasGoal() const { return false; }
  virtual bool IsGoalComplete() const { return true; }
  virtual float GetGoalProgress() const { return 1.0f; }
  virtual bool HasLimit() const { return false; }
  virtual bool IsLimitMet() const { return true; }

  std::string ClassId;
};
