/*
 * Collects the triangles of a frame in pixel coordinates and prepares them for drawing in few
 * batches. `Begin` empties everything. Each `Add` applies the current space and clip rectangle,
 * appends vertices and indices, and records a run with its sorting key. `Finish` sorts the runs,
 * copies their indices in drawing order and starts a new batch where the texture must change. It
 * appends to its results, so it must run once after each `Begin`, when everything has been added.
 */
#include "engine/graphics/DrawList.h"

#include <set>

#include "framework/core/Log.h"

namespace {

const Logger logger("Drawing");

// A layer's number is its place in this list, from back to front. The list is never empty, since
// `SetLayers` ignores an empty one; the lookups by name and number rely on that.
std::vector<std::string>& LayerOrder() {
  static std::vector<std::string> layers{"Default"};
  return layers;
}

uint8_t ToByte(float part) {
  return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f);
}

DrawList::PixelVertex Between(const DrawList::PixelVertex& a, const DrawList::PixelVertex& b, float share) {
  const auto mix = [share](float from, float to) { return from + (to - from) * share; };
  const auto mixByte = [&](uint8_t from, uint8_t to) { return static_cast<uint8_t>(mix(from, to) + 0.5f); };
  return {mix(a.X, b.X),     mix(a.Y, b.Y),     mix(a.U, b.U),     mix(a.V, b.V),
          mixByte(a.R, b.R), mixByte(a.G, b.G), mixByte(a.B, b.B), mixByte(a.A, b.A)};
}

/// Clips a polygon at a horizontal or vertical line.
void CutPolygon(std::vector<DrawList::PixelVertex>& polygon, std::vector<DrawList::PixelVertex>& scratch,
                float DrawList::PixelVertex::*axis, float limit, float sign) {
  scratch.clear();
  for (size_t i = 0; i < polygon.size(); ++i) {
    const auto& a = polygon[i];
    const auto& b = polygon[(i + 1) % polygon.size()];
    // Distances are positive on the side that is kept: above the limit for sign 1, below it for
    // -1.
    const float da = (a.*axis - limit) * sign, db = (b.*axis - limit) * sign;
    if (da >= 0) scratch.push_back(a);
    // Adds the point where the edge crosses the limit. From 2 to 10 with limit 4, the distances
    // are -2 and 6, so the share is -2 / -8 = 0.25 and the point lies at 4. The divisor can't be
    // zero, as just one distance is negative.
    if ((da >= 0) != (db >= 0)) scratch.push_back(Between(a, b, da / (da - db)));
  }
  polygon.swap(scratch);
}

/// Intersection of both rectangles; empty if they don't overlap.
Rect Cut(const Rect& a, const Rect& b) {
  const float x = std::max(a.X, b.X), y = std::max(a.Y, b.Y);
  return {x, y, std::max(0.0f, std::min(a.Right(), b.Right()) - x),
          std::max(0.0f, std::min(a.Top(), b.Top()) - y)};
}

}  // namespace

int DrawList::LayerByName(std::string_view name) {
  const auto& layers = LayerOrder();
  const auto found = std::find(layers.begin(), layers.end(), name);
  if (found != layers.end()) return static_cast<int>(found - layers.begin());
  // Remembers unknown names, so that each is logged once and not in every frame.
  static std::set<std::string, std::less<>> reported;
  if (reported.emplace(name).second) logger.Error("There is no drawing layer \"{0}\"", name);
  return 0;
}

const std::string& DrawList::LayerName(int layer) {
  const auto& layers = LayerOrder();
  return layers[std::clamp<size_t>(layer, 0, layers.size() - 1)];
}

void DrawList::SetLayers(std::vector<std::string> fromBackToFront) {
  if (!fromBackToFront.empty()) LayerOrder() = std::move(fromBackToFront);
}

void DrawList::Begin(int width, int height, Color background) {
  _width = width;
  _height = height;
  _background = background;
  _space = {};
  _clips.clear();
  _vertices.clear();
  _indices.clear();
  _sortedIndices.clear();
  _runs.clear();
  _batches.clear();
}

void DrawList::PushClip(const Rect& rect) {
  const Vec2 a = _space.Apply({rect.X, rect.Y}), b = _space.Apply({rect.Right(), rect.Top()});
  // The space may flip an axis, so either corner can be the lower one.
  const Rect pixels{std::min(a.X, b.X), std::min(a.Y, b.Y), std::abs(a.X - b.X), std::abs(a.Y - b.Y)};
  // Storing the intersection with the enclosing clip means that the last entry alone is enough for
  // `Add`.
  _clips.push_back(_clips.empty() ? pixels : Cut(_clips.back(), pixels));
}

void DrawList::Add(DrawPlace place, Texture* page, std::span<const DrawVertex> vertices,
                   std::span<const uint16_t> indices, DrawBlend blend) {
  if (indices.empty()) return;
  const size_t firstVertex = _vertices.size();
  const uint32_t firstIndex = static_cast<uint32_t>(_indices.size());
  float left = INFINITY, top = INFINITY, right = -INFINITY, bottom = -INFINITY;
  for (const DrawVertex& vertex : vertices) {
    const auto [x, y] = _space.Apply({vertex.X, vertex.Y});
    left = std::min(left, x), right = std::max(right, x);
    top = std::min(top, y), bottom = std::max(bottom, y);
    const float alpha = std::clamp(vertex.Tint.A, 0.0f, 1.0f);
    // In premultiplied colours, zero alpha means additive blending.
    _vertices.push_back({x, y, page ? vertex.U : 0, page ? vertex.V : 0, ToByte(vertex.Tint.R * alpha),
                         ToByte(vertex.Tint.G * alpha), ToByte(vertex.Tint.B * alpha),
                         blend == DrawBlend::Additive ? uint8_t{0} : ToByte(alpha)});
  }
  const Rect seen =
      _clips.empty() ? Rect{0, 0, static_cast<float>(_width), static_cast<float>(_height)} : _clips.back();
  // Drops what lies wholly outside. No index refers to the new vertices yet, so they can simply be
  // removed. Without vertices the bounds stay infinite and end up here, too.
  if (!(right > seen.X && left < seen.X + seen.Width && bottom > seen.Y && top < seen.Y + seen.Height)) {
    _vertices.resize(firstVertex);
    return;
  }
  const bool isInside =
      left >= seen.X && right <= seen.X + seen.Width && top >= seen.Y && bottom <= seen.Y + seen.Height;
  // Clipping is needed only if a clip rectangle cuts through the bounds. Without one, triangles
  // that reach beyond the screen stay whole.
  if (_clips.empty() || isInside) {
    for (const uint16_t index : indices) _indices.push_back(static_cast<uint32_t>(firstVertex + index));
  } else {
    AddClipped(indices, firstVertex);
  }
  const uint32_t count = static_cast<uint32_t>(_indices.size()) - firstIndex;
  // The layer takes the upper half, so it outweighs the order. Flipping the sign bit sorts
  // negative orders first: -1 becomes 0x7FFFFFFF and 0 becomes 0x80000000.
  const uint64_t key = static_cast<uint64_t>(static_cast<uint32_t>(place.Layer)) << 32 |
                       (static_cast<uint32_t>(place.Order) ^ 0x80000000u);
  // Clipping may leave no triangles. Skipping empty runs also lets `Finish` read a run's first
  // index without a check. The sequence number keeps the order of calls for equal keys.
  if (count) _runs.push_back({key, static_cast<uint32_t>(_runs.size()), page, firstIndex, count});
}

// Cuts each triangle at the four sides of the clip rectangle. The result is convex, so a fan from
// its first corner fills it: five corners give three triangles, and fewer than three give none.
void DrawList::AddClipped(std::span<const uint16_t> indices, size_t firstVertex) {
  const Rect clip = _clips.back();
  std::vector<PixelVertex> polygon, scratch;
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    polygon = {_vertices[firstVertex + indices[i]], _vertices[firstVertex + indices[i + 1]],
               _vertices[firstVertex + indices[i + 2]]};
    CutPolygon(polygon, scratch, &PixelVertex::X, clip.X, 1);
    CutPolygon(polygon, scratch, &PixelVertex::X, clip.X + clip.Width, -1);
    CutPolygon(polygon, scratch, &PixelVertex::Y, clip.Y, 1);
    CutPolygon(polygon, scratch, &PixelVertex::Y, clip.Y + clip.Height, -1);
    const uint32_t first = static_cast<uint32_t>(_vertices.size());
    _vertices.insert(_vertices.end(), polygon.begin(), polygon.end());
    for (uint32_t corner = 2; corner < polygon.size(); ++corner) {
      _indices.insert(_indices.end(), {first, first + corner - 1, first + corner});
    }
  }
}

void DrawList::AddQuad(DrawPlace place, Texture* page, const DrawVertex (&corners)[4], DrawBlend blend) {
  // The corners must go around the quad, since both triangles share the diagonal from 0 to 2.
  // `Finish` recognizes covering rectangles by this index pattern, so the two must change
  // together.
  static constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
  Add(place, page, corners, indices, blend);
}

void DrawList::AddRect(DrawPlace place, const Rect& rect, const Color& color) {
  const float right = rect.X + rect.Width, far = rect.Y + rect.Height;
  AddQuad(place, nullptr,
          {{rect.X, rect.Y, 0, 0, color},
           {right, rect.Y, 0, 0, color},
           {right, far, 0, 0, color},
           {rect.X, far, 0, 0, color}});
}

void DrawList::AddPlaneWithHoles(DrawPlace place, const Rect& plane, std::span<const Rect> holes,
                                 const Color& color) {
  // Splits the plane into horizontal bands at the edges of the holes, and fills the gaps between the holes in
  // each band.
  std::vector<float> edges{plane.Y, plane.Y + plane.Height};
  std::vector<Rect> cuts;
  for (const Rect& hole : holes) {
    const Rect cut = Cut(hole, plane);
    if (cut.Width <= 0 || cut.Height <= 0) continue;
    cuts.push_back(cut);
    edges.push_back(cut.Y);
    edges.push_back(cut.Y + cut.Height);
  }
  std::sort(edges.begin(), edges.end());
  std::sort(cuts.begin(), cuts.end(), [](const Rect& a, const Rect& b) { return a.X < b.X; });
  for (size_t i = 0; i + 1 < edges.size(); ++i) {
    const float low = edges[i], height = edges[i + 1] - low;
    if (height <= 0) continue;
    float x = plane.X;
    for (const Rect& cut : cuts) {
      // No hole begins or ends inside a band, so its middle decides for the whole band and avoids
      // comparing equal edges.
      if (low + height / 2 < cut.Y || low + height / 2 > cut.Y + cut.Height) continue;
      if (cut.X > x) AddRect(place, {x, low, cut.X - x, height}, color);
      // Holes may overlap, and a later one may end further left, so the filled position must not
      // move back.
      x = std::max(x, cut.X + cut.Width);
    }
    if (x < plane.X + plane.Width) AddRect(place, {x, low, plane.X + plane.Width - x, height}, color);
  }
}

void DrawList::Finish() {
  std::sort(_runs.begin(), _runs.end(), [](const Run& a, const Run& b) {
    return a.Key != b.Key ? a.Key < b.Key : a.Sequence < b.Sequence;
  });
  // Accepts only an untextured, upright quad with four opaque corners. Additive quads never
  // qualify, as their stored alpha is 0.
  const auto hidesAll = [&](const Run& run) {
    const uint32_t* index = &_indices[run.FirstIndex];
    if (run.Page || run.IndexCount != 6 || index[3] != index[0] || index[4] != index[2]) return false;
    const PixelVertex &a = _vertices[index[0]], &b = _vertices[index[1]], &c = _vertices[index[2]],
                      &d = _vertices[index[5]];
    const bool isUpright = a.Y == b.Y && b.X == c.X && c.Y == d.Y && d.X == a.X;
    const auto [left, right] = std::minmax(a.X, c.X);
    const auto [top, bottom] = std::minmax(a.Y, c.Y);
    return isUpright && std::min({a.A, b.A, c.A, d.A}) == 255 && left <= 0 && top <= 0 &&
           right >= static_cast<float>(_width) && bottom >= static_cast<float>(_height);
  };
  // Triangles below an opaque rectangle that covers the whole screen are skipped.
  const auto cover = std::find_if(_runs.rbegin(), _runs.rend(), hidesAll);
  // The search from the back finds the topmost cover. `base()` points one behind it, so
  // `std::prev` keeps the cover itself and removes just the runs before it.
  if (cover != _runs.rend()) _runs.erase(_runs.begin(), std::prev(cover.base()));
  _sortedIndices.reserve(_indices.size());
  Texture* page = nullptr;
  bool joinsPlain = true;  // the batch has no texture so far, or one with a white corner
  for (const Run& run : _runs) {
    const bool isPlain = !run.Page;
    // Untextured vertices have U and V 0, so they can share a texture whose corner is white. If A
    // has such a corner, the runs plain, A, plain, B give two batches: the first three runs
    // together, then B. If it has none, there are four.
    const bool fits = !_batches.empty() &&
                      (isPlain ? joinsPlain : run.Page == page || (!page && run.Page->HasWhiteCorner()));
    if (!fits) {
      _batches.push_back({nullptr, _sortedIndices.size(), 0});
      page = nullptr;
      joinsPlain = true;
    }
    if (!isPlain && !page) {
      page = run.Page;
      joinsPlain = page->HasWhiteCorner();
      // Shared ownership keeps the texture alive until `Begin` clears the batches. Runs hold plain
      // pointers, so textures must outlive the time between `Add` and `Finish`.
      _batches.back().Page = page->shared_from_this();
    }
    const auto first = _indices.begin() + run.FirstIndex;
    _sortedIndices.insert(_sortedIndices.end(), first, first + run.IndexCount);
    _batches.back().IndexCount += run.IndexCount;
  }
}
