#pragma once

#include <vector>

#include "engine/core/EngineObject.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/resources/ObjectLink.h"

/// Confetti for a won level. Hidden until it starts.
class ConfettiView : public Component {
 public:
  static constexpr const char* ClassName = "ConfettiView";
  std::vector<Handle<ParticleSystem>> Particles;

  void Describe(Fields& fields) override { fields("Particles", Particles); }
  void Begin() {
    Object().SetActive(true);
    SetEmission(true);
  }
  /// Existing particles continue to fall.
  void Stop() { SetEmission(false); }

 private:
  void SetEmission(bool isOn) {
    for (const auto& particles : Particles) {
      if (particles) particles->SetEmission(isOn);
    }
  }
};
