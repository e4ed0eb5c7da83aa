#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "framework/core/Kind.h"

/// Components by class, in order of registration. A lookup returns the component of exactly this class, or
/// else the subclass that was registered last.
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
  /// Throws if there is already a component of exactly this class.
  void Add(std::shared_ptr<T> component) {
    for (const auto& known : _components) {
      if (known->GetKind() == component->GetKind()) {
        throw std::invalid_argument("There is a component of this class already: " +
                                    std::string(component->GetKind().Name()));
      }
    }
    _components.push_back(std::move(component));
    _answers = {};
    OnAdded(*_components.back());
  }
  /// Returns null if there is no such component.
  template <class U>
  U* GetCommunicator() const {
    return static_cast<U*>(Find(U::ClassKind));
  }
  T* Find(const Kind& kind) const {
    Answer& answer = _answers[reinterpret_cast<uintptr_t>(&kind) / sizeof(Kind) % _answers.size()];
    if (answer.Question != &kind) answer = {&kind, Search(kind)};
    return answer.Component;
  }
  const std::vector<std::shared_ptr<T>>& GetAllCommunicators() const { return _components; }

 protected:
  virtual void OnAdded(T& component) {}

 private:
  T* Search(const Kind& kind) const {
    T* found = nullptr;
    for (const auto& component : _components) {
      if (component->GetKind() == kind) return component.get();
      if (component->GetKind().Is(kind)) found = component.get();
    }
    return found;
  }

  std::vector<std::shared_ptr<T>> _components;
  /// Direct-mapped cache of recent lookups.
  struct Answer {
    const Kind* Question = nullptr;
    T* Component = nullptr;
  };
  mutable std::array<Answer, 64> _answers;
};
