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
  // The level's result isn't shown until each increment has been matched by a decrement.
  virtual void IncrementSessionEndBlock() = 0;
  virtual void DecrementSessionEndBlock() = 0;
  /// Returns the level's session, or null if it hasn't been created yet.
  virtual ILevelSessionAccessor* GetCallbacks() const = 0;
  virtual const std::vector<ModuleView*>& GetViews() const = 0;
  virtual void RemoveView(ModuleView& view) = 0;

  /// Returns the first view of this class or interface, or null.
  template <class T>
  T* GetActiveModule() const;
};
