#pragma once

#include <vector>

#include "engine/utilities/SerializedDictionary.h"

/// Shows one of several groups of objects.
class StateViewSwitcher : public Component {
 public:
  static constexpr const char* ClassName = "StateViewSwitcher";
  /// An object in several groups is visible only if the last of these groups is selected.
  SerializedDictionary<std::vector<Handle<EngineObject>>> States;

  void Describe(Fields& fields) override { fields("States", States); }
  /// Ignores unknown keys.
  void SetStateActive(const std::string& stateKey) {
    if (!States.Contains(stateKey)) return;
    for (const auto& [key, objects] : States) {
      for (const auto& object : objects) {
        if (object) object->SetActive(key == stateKey);
      }
    }
  }
};
