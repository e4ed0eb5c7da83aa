#pragma once

#include <memory>
#include <string>

#include "level/engine/session/LevelComponentAccessor.h"

class LevelSequence;
class BaseUpdatePackage;

/// One rule step. A sequence runs its mechanics again and again; `Act` says whether it did something.
class LevelMechanic : public LevelComponentAccessor {
 public:
  KIND(LevelMechanic, LevelComponentAccessor)
  virtual bool Act() = 0;
  virtual void Clean() {}
  virtual void PrepareForStart() {}

  void AddToSequence(LevelSequence& sequence) { AssociatedSequence = &sequence; }
  /// Answers the id under which further packages can be grouped; empty when the package left at once.
  std::string SendPackage(std::shared_ptr<BaseUpdatePackage> package, const std::string& referenceId = "");

  LevelSequence* AssociatedSequence = nullptr;
};
