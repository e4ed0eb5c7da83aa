#pragma once

#include <string>

#include "engine/core/Component.h"
#include "framework/core/OrderedMap.h"

/// The component classes that templates can name. Each folder adds its own in one operation when the program
/// starts: `classes.Add<Button>();`
class ComponentClasses {
 public:
  template <class T>
  void Add() {
    _classes.Set(T::ClassName, &ComponentClass::Of<T>());
  }
  /// Null for an unknown name.
  const ComponentClass* Find(const std::string& name) const { return _classes.Get(name); }

 private:
  OrderedMap<std::string, const ComponentClass*> _classes;
};
