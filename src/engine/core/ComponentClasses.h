#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/Component.h"
#include "framework/core/OrderedMap.h"

/// The component classes that templates can name. Each folder adds its own in one operation when the program
/// starts: `classes.Add<Button>();`
class ComponentClasses {
 public:
  template <class T>
  void Add() {
    Add(T::ClassName, ComponentClass::Of<T>());
  }
  /// Null for an unknown name.
  const ComponentClass* Find(const std::string& name) const { return _classes.Get(name); }

 private:
  void Add(const std::string& name, const ComponentClass& made) {
    if (_classes.Add(name, &made) || _classes.Get(name) == &made) return;
    // The newer one took it over from its base.
    throw std::logic_error("two component classes have the ClassName " + name);
  }
  OrderedMap<std::string, const ComponentClass*> _classes;
};
