#pragma once

#include <stdexcept>
#include <string>

#include "engine/core/Component.h"
#include "framework/core/OrderedMap.h"

/// Registry of the component classes for templates. Filled at the start of the program:
/// `classes.Add<Button>();`
class ComponentClasses {
 public:
  template <class T>
  void Add() {
    Add(T::ClassName, ComponentClass::Of<T>());
  }
  /// Returns null for an unknown name.
  const ComponentClass* Find(const std::string& name) const { return _classes.Get(name); }

 private:
  void Add(const std::string& name, const ComponentClass& made) {
    if (_classes.Add(name, &made) || _classes.Get(name) == &made) return;
    // Probably the newer class inherited the name from its base class.
    throw std::logic_error("two component classes have the ClassName " + name);
  }
  OrderedMap<std::string, const ComponentClass*> _classes;
};
