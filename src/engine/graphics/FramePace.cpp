#include "engine/graphics/FramePace.h"

#include <algorithm>
#include <cmath>

namespace {

using Vertex = DrawList::PixelVertex;

/// Largest movement per frame that still looks smooth.
constexpr float StepInPixels = 1;
/// Change of tint that is as visible as a movement by one pixel.
constexpr float TintsInAPixel = 8;
/// Vertices of two frames that are farther apart, in pixels, are treated as different objects.
constexpr float Farthest = 50;

bool IsSameThing(const Vertex& one, const Vertex& other) {
  return one.U == other.U && one.V == other.V;
}

float Distance(const Vertex& one, const Vertex& other) {
  const float moved = std::max(std::abs(one.X - other.X), std::abs(one.Y - other.Y));
  if (moved > Farthest) return 0;
  int tint = 0;
  for (int part = 0; part < 4; ++part) tint = std::max(tint, std::abs((&one.R)[part] - (&other.R)[part]));
  return std::max(moved, static_cast<float>(tint) / TintsInAPixel);
}

}  // namespace

int FramePace::RefreshesPerFrame(int screenRate) {
  // The number whose time is nearest to `Fastest`. At 90 Hz, one refresh and two are equally near.
  return std::max(1, static_cast<int>(std::ceil(screenRate * Fastest - 0.5)));
}

int FramePace::CountFrames(double interval, double frameTime) {
  // At 90 Hz, rounding would give 2.
  if (interval <= Fastest) return 1;
  return std::max(1, static_cast<int>(std::lround(interval / frameTime)));
}

double FramePace::Choose(const DrawList& list, double now) {
  const float speed = FindSpeed(list, now - _lastTime);
  _last.assign(list.Vertices().begin(), list.Vertices().end());
  _lastTime = now;
  if (speed * Fastest > StepInPixels / 2) _fullRateUntil = std::max(_fullRateUntil, now + 0.25);
  if (now < _fullRateUntil) return Fastest;
  // Rounded down to a multiple of `Fastest`.
  const double wanted = speed > 0 ? StepInPixels / speed : Slowest;
  return std::clamp(std::floor(wanted / Fastest) * Fastest, Fastest, Slowest);
}

/// Returns the speed of the fastest vertex in pixels per second. If objects were added or removed, compares
/// only the vertices before and after them in the list.
float FramePace::FindSpeed(const DrawList& list, double passed) const {
  const auto vertices = list.Vertices();
  const size_t shared = std::min(vertices.size(), _last.size());
  float farthest = 0;
  size_t at = 0;
  for (; at < shared && IsSameThing(vertices[at], _last[at]); ++at) {
    farthest = std::max(farthest, Distance(vertices[at], _last[at]));
  }
  for (size_t fromEnd = 1; fromEnd + at <= shared; ++fromEnd) {
    const Vertex &one = vertices[vertices.size() - fromEnd], &other = _last[_last.size() - fromEnd];
    if (!IsSameThing(one, other)) break;
    farthest = std::max(farthest, Distance(one, other));
  }
  return passed > 0 ? farthest / static_cast<float>(passed) : 0;
}
