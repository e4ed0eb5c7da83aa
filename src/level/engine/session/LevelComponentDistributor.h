#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include "framework/core/Kind.h"

/// Components by class, in the order of registration. A base class is answered by the component registered
/// last that derives from it; each question is searched once.
template <class T>
class LevelComponentDistributor {
 public:
  virtual ~LevelComponentDistributor() = default;

  template <class U>
  U* AddComponent() {
    auto component = std::make_shared<U>();
    U* added = component.get();
    Add(std::move(component));
    return added;
  }
  /// A second component of exactly one class is an error.
  void Add(std::shared_ptr<T> component) {
    for (const auto& known : _components) {
      if (known->GetKind() == component->GetKind()) {
        throw std::invalid_argument("There is a component of this class already: " +
                                    std::string(component->GetKind().Name()));
      }
    }
    _components.push_back(std::move(component));
    _answers.clear();
    OnAdded(*_components.back());
  }
  /// None when nothing registered is such a component.
  template <class U>
  U* GetCommunicator() const {
    return static_cast<U*>(Find(U::ClassKind));
  }
  T* Find(const Kind& kind) const {
    auto [answer, isNew] = _answers.try_emplace(&kind, nullptr);
    if (isNew) {
      for (const auto& component : _components) {
        if (component->GetKind() == kind) return answer->second = component.get();
        if (component->GetKind().Is(kind)) answer->second = component.get();
      }
    }
    return answer->second;
  }
  const std::vector<std::shared_ptr<T>>& GetAllCommunicators() const { return _components; }

 protected:
  virtual void OnAdded(T& component) {}

 private:
  std::vector<std::shared_ptr<T>> _components;
  mutable std::unordered_map<const Kind*, T*> _answers;
};
