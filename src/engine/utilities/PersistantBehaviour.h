#pragma once

#include "engine/core/Component.h"

/// Base of the one component that lives on when the scene changes. A later one, which the next scene brings
/// along, ends its own object.
class PersistantBehaviour : public Component {
 public:
  static constexpr const char* ClassName = "PersistantBehaviour";
  static PersistantBehaviour* Instance() { return _instance.Get(); }

 protected:
  void OnCreate() override;

 private:
  static inline Handle<PersistantBehaviour> _instance;
};
