#pragma once

#include "engine/core/Component.h"

/// Base of a singleton component that persists across scenes. If a second instance is created, it destroys
/// its object.
class PersistantBehaviour : public Component {
 public:
  static constexpr const char* ClassName = "PersistantBehaviour";
  static PersistantBehaviour* Instance() { return _instance.Get(); }

 protected:
  void OnCreate() override;

 private:
  static inline Handle<PersistantBehaviour> _instance;
};
