#pragma once

#include <memory>
#include <string>

#include "level/engine/session/LevelComponentAccessor.h"

class LevelSequence;
class BaseUpdatePackage;

/// A rule, run by a sequence. `Act` returns whether it succeeded. Depending on the sequence's settings, this
/// ends the pass early or causes another one.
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
