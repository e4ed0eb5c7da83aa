#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"
#include "framework/core/Random.h"

/// A spray of small pictures: sparks, confetti, crumbs. Lengths are world units, times seconds, angles
/// degrees; ranges are given as [least, most].
class ParticleSystem : public Renderer {
 public:
  static constexpr const char* ClassName = "ParticleSystem";

  std::shared_ptr<::Sprite> Sprite;
  /// Whether it plays as soon as its object is shown.
  bool PlaysOnShow = true;
  bool IsLooping = false;
  /// How long a round of emission lasts.
  float Duration = 1;
  float Delay = 0;
  /// Particles a second, and those that come at once at the start of a round.
  float Rate = 10;
  int Burst = 0;
  int MostParticles = 500;
  Vec2 Lifetime{1, 1};
  Vec2 Speed{1, 1};
  /// The middle direction of flight, and how far to both sides of it particles may stray.
  float Direction = 90, Spread = 180;
  /// Particles start anywhere in this box around the object.
  Vec2 Area;
  Vec2 Gravity;
  /// Share of the speed that is lost in a second.
  float Drag = 0;
  /// Of the sprite's own size, at the start; and what of that is left at the end of a life.
  Vec2 Scale{1, 1};
  float EndScale = 1;
  Vec2 Angle{0, 0};
  Vec2 Spin{0, 0};
  Color StartColor;
  /// Over the start colour: white keeps it, a clear white fades out.
  Color EndColor{1, 1, 1, 0};
  /// Particles of several colours: each takes one of these over the start colour.
  std::vector<Color> Colors;
  bool IsLight = false;
  /// Particles stay with the object when it moves, in place of staying behind.
  bool FollowsObject = false;

  void Describe(Fields& fields) override;
  void Draw(DrawList& list) override;

  /// Starts a round, or goes on after a pause.
  void Play();
  void Pause() { _isPaused = true; }
  /// No new particles; those in the air finish.
  void Stop() { _isPlaying = false; }
  /// Removes the particles in the air.
  void Clear() { _particles.clear(); }
  /// Still emitting or holding live particles.
  bool IsAlive() const { return (_isPlaying && !_isDone) || !_particles.empty(); }
  bool IsPlaying() const { return _isPlaying && !_isPaused; }
  /// Switches emission off and on without touching the rate.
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
  float _time = 0, _owed = 0;
  bool _isPlaying = false, _isPaused = false, _isDone = false, _emits = true;
};
