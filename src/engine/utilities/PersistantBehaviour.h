#pragma once

#include "engine/core/Component.h"

/// Base of a singleton component that persists across scenes. A second instance destroys its own object.
class PersistantBehaviour : public Component {
 public:
  static constexpr const char* ClassName = "PersistantBehaviour";
  static PersistantBehaviour* Instance() { return _instance.Get(); }

 protected:
  void OnCreate() override;

 private:
  static inline Handle<PersistantBehaviour> _instance;
};
