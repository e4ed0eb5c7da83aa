/*
 * Records where the object has been and draws a ribbon through these points. `OnLateFrame` ages
 * the points, drops expired ones at the back and adds the current position at the front. `Draw`
 * relies on this order to take the direction at a point from its neighbours and to join each
 * cross-section to the one before.
 */
#include "engine/graphics/Trail.h"

#include "engine/core/Engine.h"

void Trail::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields("Duration", Duration);
  fields("Width", Width);
  fields("EndWidth", EndWidth);
  fields("StartColor", StartColor);
  fields("EndColor", EndColor);
  fields("IsLight", IsLight);
  fields("IsSoft", IsSoft);
  fields("IsEmitting", IsEmitting);
}

void Trail::OnDisable() {
  Renderer::OnDisable();
  Clear();
}

void Trail::OnLateFrame() {
  for (Point& point : _points) point.Age += GetEngine().Time().Delta;
  // Keeps one expired point, so that the end of the trail moves smoothly.
  while (_points.size() > 1 && _points[_points.size() - 2].Age >= Duration) _points.pop_back();
  // The newest point is the youngest, so once it has expired, the point kept by the loop goes too.
  if (!_points.empty() && _points.front().Age >= Duration) _points.clear();
  if (!IsEmitting) return;
  const Vec2 now = GetTransform().Position().XY();
  if (_points.empty() || (now - _points.front().Position).Length() > 0.02f) {
    _points.push_front({now, 0});
  }
}

void Trail::StretchTo(Vec2 end) {
  if (_points.empty()) return;
  const Vec2 oldest = _points.back().Position, way = end - _points.front().Position;
  const float length = (_points.front().Position - oldest).Length();
  for (Point& point : _points) {
    // With the oldest point at 0, the newest at 4 and `end` at 6, a point at 1 has share 0.25 and
    // moves by 0.5. If oldest and newest coincide, all points move the whole way.
    const float share = length > 0 ? Clamp01((point.Position - oldest).Length() / length) : 1;
    point.Position = point.Position + way * share;
  }
}

void Trail::Draw(DrawList& list) {
  if (_points.size() < 2) return;
  std::vector<DrawVertex> vertices;
  std::vector<uint16_t> indices;
  // Adds three vertices across the trail: edge, centre, edge.
  const auto add = [&](Vec2 middle, Vec2 side, const Color& tint, float light) {
    const Color inner = tint * Color{1, 1, 1, light}, outer = IsSoft ? tint * Color{1, 1, 1, 0} : inner;
    const Vec2 a = middle + side, b = middle - side;
    const int first = static_cast<int>(vertices.size());
    vertices.push_back({a.X, a.Y, 0, 0, outer});
    vertices.push_back({middle.X, middle.Y, 0, 0, inner});
    vertices.push_back({b.X, b.Y, 0, 0, outer});
    if (first == 0) return;
    // Four triangles, two on each side of the centre line, join these vertices to the previous
    // three.
    for (const int step : {-3, -2, 1, -3, 1, 0, -2, -1, 2, -2, 2, 1})
      indices.push_back(static_cast<uint16_t>(first + step));
  };
  for (size_t i = 0; i < _points.size(); ++i) {
    const Vec2 along =
        _points[i > 0 ? i - 1 : 0].Position - _points[std::min(i + 1, _points.size() - 1)].Position;
    const float share = Clamp01(_points[i].Age / std::max(Duration, 1e-6f));
    // Half the width long: with widths 0.2 and 0, a half-expired point gets 0.05. The lower bound
    // avoids dividing by zero where neighbours coincide.
    const Vec2 ahead = along * ((Width + (EndWidth - Width) * share) / 2 / std::max(along.Length(), 1e-6f));
    const Vec2 side{-ahead.Y, ahead.X}, place = _points[i].Position;
    const Color tint = StartColor * Lerp(Color{}, EndColor, share);
    // The transparent cross-section beyond the newest point must come first, to keep the strip in
    // order.
    if (IsSoft && i == 0) add(place + ahead, side, tint, 0);
    add(place, side, tint, 1);
    if (IsSoft && i + 1 == _points.size()) add(place - ahead, side, tint, 0);
  }
  list.Add(Place(), nullptr, vertices, indices, IsLight ? DrawBlend::Additive : DrawBlend::Normal);
}
