#pragma once

#include <memory>
#include <string>

#include "framework/core/Kind.h"
#include "framework/core/OrderedMap.h"

/// A registry with one prototype per id; `Make` returns copies. The first registration of an id wins.
template <class T>
class ComponentFactory {
 public:
  virtual ~ComponentFactory() = default;
  virtual std::string GetComponentId(const T& component) const = 0;
  virtual std::shared_ptr<T> CreateCopiedComponent(const T& component) const = 0;

  /// Returns the new prototype. It isn't registered if its id is already in use.
  template <class U>
  std::shared_ptr<U> Add() {
    auto example = std::make_shared<U>();
    PrepareExample(*example);
    CheckExample(*example);
    if (EligibleComponents.Add(GetComponentId(*example), example))
      _idByKind.Add(&U::ClassKind, GetComponentId(*example));
    return example;
  }
  std::shared_ptr<T> Make(const std::string& id) const {
    const std::shared_ptr<T>* example = EligibleComponents.Find(id);
    return example ? CreateCopiedComponent(**example) : nullptr;
  }
  std::shared_ptr<T> Make(const Kind& kind) const {
    const std::string* id = _idByKind.Find(&kind);
    return id ? Make(*id) : nullptr;
  }
  std::shared_ptr<T> Search(const std::string& id, bool makeCopy) const {
    return makeCopy ? Make(id) : EligibleComponents.Get(id);
  }

  OrderedMap<std::string, std::shared_ptr<T>> EligibleComponents;

 protected:
  virtual void PrepareExample(T& example) {}
  /// Throws if this registry doesn't accept the component.
  virtual void CheckExample(const T& example) const {}

 private:
  OrderedMap<const Kind*, std::string> _idByKind;
};
