#pragma once

#include "engine/core/Component.h"

/// Base of singleton components that persist across scenes. If another scene contains a second instance, that
/// one destroys its object.
class PersistantBehaviour : public Component {
 public:
  static constexpr const char* ClassName = "PersistantBehaviour";
  static PersistantBehaviour* Instance() { return _instance.Get(); }

 protected:
  void OnCreate() override;

 private:
  static inline Handle<PersistantBehaviour> _instance;
};
