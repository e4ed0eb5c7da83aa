/*
 * Declares a component that polls the back key and forwards it to a replaceable static handler.
 */
#pragma once

#include <functional>

#include "engine/core/Component.h"

/// Handles the back key. Persists across scenes.
class AndroidBackHandler : public Component {
 public:
  static constexpr const char* ClassName = "AndroidBackHandler";
  // Static, so it can be set before an instance exists.
  static inline std::function<void()> Handler;
  static constexpr bool UsesBackButton() { return true; }

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  static inline Handle<AndroidBackHandler> _instance;
};
