#pragma once

#include <vector>

#include "engine/core/Component.h"

class ILevelSessionAccessor;
class ModuleView;

/// What a module view and its extensions see of the view controller.
class IControllerAccessor {
 public:
  virtual ~IControllerAccessor() = default;
  virtual RunningRoutine RunCoroutine(Routine routine) = 0;
  virtual float ActiveSpeedMultiplier() const = 0;
  // While blocks are open, the result of a finished level is held back.
  virtual void IncrementSessionEndBlock() = 0;
  virtual void DecrementSessionEndBlock() = 0;
  /// The session, to send it messages; null until it is started.
  virtual ILevelSessionAccessor* GetCallbacks() const = 0;
  virtual const std::vector<ModuleView*>& GetViews() const = 0;
  virtual void RemoveView(ModuleView& view) = 0;

  /// The first view of that class or interface, or null.
  template <class T>
  T* GetActiveModule() const;
};
