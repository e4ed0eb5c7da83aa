/*
 * Simulates and draws short-lived quads. Each frame, `OnAnimate` first ages and moves the existing
 * particles, then advances the emission clock and calls `Emit` for the new ones, which `Draw`
 * later turns into quads. `Play` resets the clock, while pausing freezes both movement and
 * emission. `FollowsObject` decides whether particles are stored in the object's space or in world
 * space, so `Emit` and `Draw` must treat it alike.
 */
#include "engine/graphics/ParticleSystem.h"

#include "engine/core/Engine.h"

namespace {
constexpr float Degree = 0.017453292f;
}

void ParticleSystem::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("Sprite", Sprite);
  fields("PlaysOnShow", PlaysOnShow);
  fields("IsLooping", IsLooping);
  fields("Duration", Duration);
  fields("Delay", Delay);
  fields("Rate", Rate);
  fields("Burst", Burst);
  fields("MostParticles", MostParticles);
  fields("Lifetime", Lifetime);
  fields("Speed", Speed);
  fields("Direction", Direction);
  fields("Spread", Spread);
  fields("Area", Area);
  fields("Gravity", Gravity);
  fields("Drag", Drag);
  fields("Scale", Scale);
  fields("EndScale", EndScale);
  fields("Angle", Angle);
  fields("Spin", Spin);
  fields("StartColor", StartColor);
  fields("EndColor", EndColor);
  fields("Colors", Colors);
  fields("IsLight", IsLight);
  fields("FollowsObject", FollowsObject);
  // The limits apply only to values being read in; assignments from code are not clamped.
  if (!fields.IsReading()) return;
  Rate = std::clamp(Rate, 0.0f, 5000.0f);
  Burst = std::clamp(Burst, 0, 5000);
  MostParticles = std::clamp(MostParticles, 0, 5000);
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  if (PlaysOnShow) {
    // Makes `Play` take its restart branch, so each showing begins with the delay and burst.
    _isPlaying = false;
    Play();
  }
}

void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  _isPlaying = false;
  _particles.clear();
}

void ParticleSystem::Play() {
  // An emission still in progress keeps its clock and is only unpaused; a stopped or finished one
  // starts over.
  if (!_isPlaying || _isDone) {
    // The clock starts below zero and emission waits until it reaches zero, so a `Delay` of 2
    // starts at -2.
    _time = -Delay;
    _pendingParticles = 0;
    _isDone = false;
    _isBurstDue = true;
  }
  _isPlaying = true;
  _isPaused = false;
}

void ParticleSystem::OnAnimate() {
  const float passed = GetEngine().Time().Delta;
  if (_isPaused || passed <= 0) return;
  for (Particle& particle : _particles) {
    particle.Age += passed;
    particle.Velocity += Gravity * passed;
    // The factor stops at zero so that strong drag in a long frame cannot reverse the movement:
    // `Drag` 20 over 0.1 s would give -1.
    particle.Velocity = particle.Velocity * std::max(0.0f, 1 - Drag * passed);
    particle.Position += particle.Velocity * passed;
    particle.Angle += particle.Spin * passed;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
  if (!_isPlaying || _isDone) return;

  const float before = _time;
  _time += passed;
  if (_time < 0) return;
  // The flag is cleared as it is read, so the first burst comes once, in the first frame after the
  // delay.
  int wanted = std::exchange(_isBurstDue, false) ? Burst : 0;
  if (_time >= Duration) {
    if (!IsLooping) {
      _isDone = true;
    } else if (Duration > 0) {
      // Keeps the overshoot: with `Duration` 1, a time of 1.1 becomes 0.1. A frame spanning
      // several cycles still adds one burst. A looping system with `Duration` 0 skips this and
      // emits continuously.
      _time = std::fmod(_time, Duration);
      wanted += Burst;
    }
  }
  // Fractions carry over between frames: `Rate` 10 adds 0.16 per 0.016 s, so the seventh frame
  // reaches 1.12, emits one and keeps 0.12. The last frame counts only the time up to `Duration`.
  _pendingParticles += Rate * (_isDone ? std::max(0.0f, Duration - std::max(before, 0.0f)) : passed);
  wanted += static_cast<int>(_pendingParticles);
  _pendingParticles -= std::floor(_pendingParticles);
  // While emission is switched off, due particles are dropped, not saved up.
  for (int i = 0; _emits && i < wanted; ++i) Emit();
}

void ParticleSystem::Emit() {
  if (static_cast<int>(_particles.size()) >= MostParticles) return;
  const float angle = (Direction + Pick({-Spread, Spread})) * Degree;
  const float speed = Pick(Speed);
  Particle particle{{Pick({-Area.X / 2, Area.X / 2}), Pick({-Area.Y / 2, Area.Y / 2})},
                    {std::cos(angle) * speed, std::sin(angle) * speed},
                    0,
                    std::max(Pick(Lifetime), 0.001f),
                    Pick(Scale),
                    Pick(Angle),
                    Pick(Spin),
                    StartColor};
  if (!Colors.empty()) {
    particle.Tint =
        particle.Tint * Colors[static_cast<size_t>(_random.NextInt(0, static_cast<int>(Colors.size())))];
  }
  // Particles that stay behind are converted to world space once, at birth, so later movement of
  // the object leaves them alone.
  if (!FollowsObject) {
    const Affine& place = GetTransform().ToWorld();
    particle.Position = place.Apply(particle.Position);
    particle.Velocity = place.ApplyDirection(particle.Velocity);
    particle.Scale *= std::abs(GetTransform().WorldScale().Y);
  }
  _particles.push_back(particle);
}

void ParticleSystem::Draw(DrawList& list) {
  if (_particles.empty()) return;
  const Affine outer = list.Space();
  if (FollowsObject) list.SetSpace(outer * GetTransform().ToWorld());
  const Vec2 half =
      Sprite ? Vec2{Sprite->Width, Sprite->Height} / (2 * Sprite::PixelsPerUnit) : Vec2{0.05f, 0.05f};
  const float u0 = Sprite ? Sprite->U0 : 0, u1 = Sprite ? Sprite->U1 : 0;
  const float v0 = Sprite ? Sprite->V0 : 0, v1 = Sprite ? Sprite->V1 : 0;
  for (const Particle& particle : _particles) {
    // Runs from 0 at birth towards 1. With `EndScale` 0, a share of 0.5 halves the scale.
    const float share = particle.Age / particle.Lifetime;
    const float scale = particle.Scale * (1 + (EndScale - 1) * share);
    const Color tint = particle.Tint * Lerp(Color{}, EndColor, share);
    const float c = std::cos(particle.Angle * Degree) * scale, s = std::sin(particle.Angle * Degree) * scale;
    const auto corner = [&](float x, float y, float u, float v) {
      return DrawVertex{particle.Position.X + x * c - y * s, particle.Position.Y + x * s + y * c, u, v, tint};
    };
    list.AddQuad(Place(), Sprite ? Sprite->Page.get() : nullptr,
                 {corner(-half.X, -half.Y, u0, v1), corner(-half.X, half.Y, u0, v0),
                  corner(half.X, half.Y, u1, v0), corner(half.X, -half.Y, u1, v1)},
                 IsLight ? DrawBlend::Additive : DrawBlend::Normal);
  }
  list.SetSpace(outer);
}
