#pragma once

#include <functional>

#include "engine/animation/Animator.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Trail.h"
#include "engine/resources/ObjectLink.h"
#include "level/view/vfx/VFXInput.h"

class VFXViewExtension;

/// One effect on the screen, and base of all that do more than play their particles. Made, placed and taken
/// back by the catalogue; ends by itself once nothing of it is alive.
class VFXView : public Component {
 public:
  static constexpr const char* ClassName = "VFXView";
  using Action = std::function<void()>;

  void Describe(Fields& fields) override;
  /// For another use, whenever the pool gives it out or takes it back.
  virtual void Clean();
  /// The effect's own story. Companions have none.
  virtual void Setup(const VFXInputPtr& input);
  /// An animation of the element that this is attached to has ended.
  virtual void SpineAnimationEnded() {}

  void Play(const VFXInputPtr& input, bool isSub);
  void ForceDestroy();
  // What is seen of it.
  void Play();
  void Pause();
  /// Shows nothing and stays until its time has come.
  void PauseAnimationBasedVFX();
  void UnPauseAnimationBasedVFX();
  void MoveItem(Transform& item, Vec3 target, float duration, Action onCompletion = {},
                float delayBeforeCompletion = 0);
  static float SignedAngleBetweenUp(Vec3 direction);
  const std::vector<std::shared_ptr<VFXViewExtension>>& GetExtensions();

  // From the template.
  bool DoesUsePool = false;
  int MinPooledObjects = 0;
  /// -1: no bound.
  int MaxPooledObjects = -1;
  /// One JSON object each; its "ClassId" names the extension.
  std::vector<std::string> ExtensionData;

  /// How a pooled effect ends.
  std::function<void(VFXView& view)> CustomDestroyAction;
  bool IsPlaying = false;
  /// It ends itself.
  bool DoesStayAlive = false;

 protected:
  /// The input's package goes on only once the answer is called, or dropped because the effect has ended.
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

/// An effect whose parts take the colour of the pieces that it is about.
class VFXTintedView : public VFXView {
 public:
  void Describe(Fields& fields) override;
  /// A colour of the rules, such as "RED". White when it has no tint.
  void ColorBasicRenderers(const std::string& matchIdentifier);
  void ColorBasicRenderers(Color tint);

  std::vector<Handle<SpriteRenderer>> ShaderTints;
  std::vector<Handle<ParticleSystem>> ParticleTints;
  std::vector<Handle<Trail>> TrailTints;
};
