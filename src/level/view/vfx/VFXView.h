#pragma once

#include <functional>

#include "engine/animation/Animator.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Trail.h"
#include "engine/resources/ObjectLink.h"
#include "level/view/vfx/VFXInput.h"

class VFXViewExtension;

/// An effect. Ends when its particles and extensions have ended, unless `DoesStayAlive` is set. Subclasses
/// add behaviour.
class VFXView : public Component {
 public:
  static constexpr const char* ClassName = "VFXView";
  using Action = std::function<void()>;

  void Describe(Fields& fields) override;
  /// Resets the effect. Called when the pool creates it, hands it out or takes it back.
  virtual void Clean();
  /// Subclasses start their behaviour here. Not called for additional effects (`SubVfx`).
  virtual void Setup(const VFXInputPtr& input);
  /// For effects attached to an element: called when an animation of the element ends.
  virtual void SpineAnimationEnded() {}

  void Play(const VFXInputPtr& input, bool isSub);
  void ForceDestroy();
  // Starts the visible parts.
  void Play();
  void Pause();
  /// Hides the effect until `UnPauseAnimationBasedVFX`. From this call on, the effect ends only with
  /// `ForceDestroy`.
  void PauseAnimationBasedVFX();
  void UnPauseAnimationBasedVFX();
  void MoveItem(Transform& item, Vec3 target, float duration, Action onCompletion = {},
                float delayBeforeCompletion = 0);
  static float SignedAngleBetweenUp(Vec3 direction);
  const std::vector<std::shared_ptr<VFXViewExtension>>& GetExtensions();

  // Set by the template.
  bool DoesUsePool = false;
  int MinPooledObjects = 0;
  /// -1: unlimited.
  int MaxPooledObjects = -1;
  /// JSON objects; "ClassId" selects the extension.
  std::vector<std::string> ExtensionData;

  /// Returns the effect to its pool. Empty if it isn't pooled.
  std::function<void(VFXView& view)> CustomDestroyAction;
  bool IsPlaying = false;
  /// If set, the effect ends only with ForceDestroy.
  bool DoesStayAlive = false;

 protected:
  /// Delays the completion of the input's package until the returned function is called or destroyed.
  static Action HoldPackage(const VFXInput& input);

  void OnCreate() override;
  void OnLateFrame() override;

  std::vector<ParticleSystem*> Particles;
  std::vector<Animator*> Animations;
  std::vector<SpriteRenderer*> SpriteRenderers;

 private:
  bool IsAnythingAlive() const;

  std::vector<std::shared_ptr<VFXViewExtension>> _extensions;
  bool _hasExtensions = false;
};

/// An effect whose parts are tinted in the colour of the affected pieces.
class VFXTintedView : public VFXView {
 public:
  void Describe(Fields& fields) override;
  /// matchIdentifier: for example "RED". White if it has no tint.
  void ColorBasicRenderers(const std::string& matchIdentifier);
  void ColorBasicRenderers(Color tint);

  std::vector<Handle<SpriteRenderer>> ShaderTints;
  std::vector<Handle<ParticleSystem>> ParticleTints;
  std::vector<Handle<Trail>> TrailTints;
};
