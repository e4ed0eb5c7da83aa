#pragma once

#include <memory>
#include <string>

#include "level/engine/session/LevelComponentAccessor.h"

class LevelSequence;
class BaseUpdatePackage;

/// A rule, run by a sequence. The sequence's iteration mode and loops depend on the result of `Act`: true
/// counts as success.
class LevelMechanic : public LevelComponentAccessor {
 public:
  KIND(LevelMechanic, LevelComponentAccessor)
  virtual bool Act() = 0;
  virtual void Clean() {}
  virtual void PrepareForStart() {}

  void AddToSequence(LevelSequence& sequence) { AssociatedSequence = &sequence; }
  /// Returns the id under which further packages can be grouped, or an empty string if the package was sent
  /// immediately.
  std::string SendPackage(std::shared_ptr<BaseUpdatePackage> package, const std::string& referenceId = "");

  LevelSequence* AssociatedSequence = nullptr;
};
