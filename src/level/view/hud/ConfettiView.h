#pragma once

#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/resources/ObjectLink.h"

/// The confetti of the win. Hidden until it begins.
class ConfettiView : public Component {
 public:
  static constexpr const char* ClassName = "ConfettiView";
  std::vector<Handle<ParticleSystem>> Particles;

  void Describe(Fields& fields) override { fields("Particles", Particles); }
  void Begin() {
    Object().SetActive(true);
    SetEmission(true);
  }
  /// What is in the air still comes down.
  void Stop() { SetEmission(false); }

 private:
  void SetEmission(bool isOn) {
    for (const auto& particles : Particles) {
      if (particles) particles->SetEmission(isOn);
    }
  }
};
