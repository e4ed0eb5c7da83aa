#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"
#include "framework/core/Random.h"

/// Emits small pictures such as sparks, confetti and crumbs. Units are world units, seconds and degrees.
/// Ranges are [minimum, maximum].
class ParticleSystem : public Renderer {
 public:
  static constexpr const char* ClassName = "ParticleSystem";

  std::shared_ptr<::Sprite> Sprite;
  /// Starts when its object is shown.
  bool PlaysOnShow = true;
  bool IsLooping = false;
  /// Duration of the emission.
  float Duration = 1;
  float Delay = 0;
  /// Particles per second, and number of particles at the start of each cycle.
  float Rate = 10;
  int Burst = 0;
  int MostParticles = 500;
  Vec2 Lifetime{1, 1};
  Vec2 Speed{1, 1};
  /// Direction of the particles, and the maximum deviation to each side.
  float Direction = 90, Spread = 180;
  /// Size of the area around the object in which particles start.
  Vec2 Area;
  Vec2 Gravity;
  /// Damping of the speed, per second.
  float Drag = 0;
  /// `Scale`: range of the initial scale. `EndScale`: final scale relative to the initial one.
  Vec2 Scale{1, 1};
  float EndScale = 1;
  Vec2 Angle{0, 0};
  Vec2 Spin{0, 0};
  Color StartColor;
  /// Final tint relative to the start colour. White keeps the colour; transparent white fades out.
  Color EndColor{1, 1, 1, 0};
  /// Optional colours, one of which is chosen for each particle and multiplied by the start colour.
  std::vector<Color> Colors;
  bool IsLight = false;
  /// Particles move with the object instead of staying behind.
  bool FollowsObject = false;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;

  /// Starts the emission, or continues after a pause.
  void Play();
  void Pause() { _isPaused = true; }
  /// Stops emitting. Existing particles continue.
  void Stop() { _isPlaying = false; }
  /// Removes all particles.
  void Clear() { _particles.clear(); }
  /// True while emitting or while particles exist.
  bool IsAlive() const { return (_isPlaying && !_isDone) || !_particles.empty(); }
  bool IsPlaying() const { return _isPlaying && !_isPaused; }
  /// Enables or disables the emission without changing the rate.
  void SetEmission(bool isOn) { _emits = isOn; }
  size_t ParticleCount() const { return _particles.size(); }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnAnimate() override;

 private:
  struct Particle {
    Vec2 Position, Velocity;
    float Age, Lifetime, Scale, Angle, Spin;
    Color Tint;
  };
  void Emit();
  float Pick(Vec2 range) { return range.X + (range.Y - range.X) * static_cast<float>(_random.NextDouble()); }

  std::vector<Particle> _particles;
  Random _random;
  float _time = 0, _pendingParticles = 0;
  bool _isPlaying = false, _isPaused = false, _isDone = false, _emits = true;
  bool _isBurstDue = false;
};
