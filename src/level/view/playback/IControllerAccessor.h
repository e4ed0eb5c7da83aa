#pragma once

#include <vector>

#include "engine/core/Component.h"

class ILevelSessionAccessor;
class ModuleView;

/// Interface of the view controller for module views and their extensions.
class IControllerAccessor {
 public:
  virtual ~IControllerAccessor() = default;
  virtual RunningRoutine RunCoroutine(Routine routine) = 0;
  virtual float ActiveSpeedMultiplier() const = 0;
  // A finished level's result isn't shown while blocks are open.
  virtual void IncrementSessionEndBlock() = 0;
  virtual void DecrementSessionEndBlock() = 0;
  /// The session, for sending messages. Null until it has started.
  virtual ILevelSessionAccessor* GetCallbacks() const = 0;
  virtual const std::vector<ModuleView*>& GetViews() const = 0;
  virtual void RemoveView(ModuleView& view) = 0;

  /// Returns the first view of this class or interface, or null.
  template <class T>
  T* GetActiveModule() const;
};
