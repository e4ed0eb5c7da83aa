/*
 * Darkens its rectangle except for the holes that PlaneHole components below it cut out. Drawing
 * and hit testing both collect the holes anew, in the plane's own coordinates, so moved holes take
 * effect at once. Sharp holes are drawn as geometry. Soft ones need a mask texture, which is kept
 * until the plane, the holes, the colours or the softness change.
 */
#include "engine/widgets/DimmingPlane.h"

#include "engine/core/EngineObject.h"

namespace {

/// Size of a mask pixel in canvas units. Low resolution is sufficient for soft edges.
constexpr float MaskPixel = 2;

/// Returns 0 inside the hole, rising to 1 at its edge. The transition is inside the hole, so that nothing
/// beside it is visible.
float DarkBeside(const Rect& hole, Vec2 point, float softness) {
  const Vec2 from = point - hole.Center();
  const auto outside = [softness](float way, float size) {
    // With a size of 100 and a softness of 20, the inner 30 units on each side of the centre count
    // as 0. A point 40 units away gives 10 / 20 = 0.5.
    return std::max(0.0f, std::abs(way) - std::max(0.0f, size / 2 - softness));
  };
  const float way =
      Clamp01(Vec2{outside(from.X, hole.Width), outside(from.Y, hole.Height)}.Length() / softness);
  // Smooth step: 0 and 1 stay as they are, but the slope is 0 at both ends, so no line shows where
  // the transition begins.
  return way * way * (3 - 2 * way);
}

uint32_t Premultiplied(const Color& color) {
  // Adding 0.5 rounds to the nearest byte. Red ends up in the lowest byte, alpha in the highest.
  const auto byte = [&](float part) { return static_cast<uint32_t>(Clamp01(part) * 255 + 0.5f); };
  return byte(color.R * color.A) | byte(color.G * color.A) << 8 | byte(color.B * color.A) << 16 |
         byte(color.A) << 24;
}

}  // namespace

void DimmingPlane::Describe(Fields& fields) {
  UiElement::Describe(fields);
  fields("Softness", Softness);
  fields("Rim", Rim);
}

std::vector<DimmingPlane::Hole> DimmingPlane::Holes() const {
  std::vector<Hole> holes;
  const Affine toOwn = GetTransform().ToWorld().Inverse();
  for (const PlaneHole* hole : Object().GetComponentsInChildren<PlaneHole>()) {
    if (!hole->GetRect()) continue;
    const Rect world = hole->GetRect()->WorldRect();
    const Vec2 low = toOwn.Apply({world.X, world.Y}), high = toOwn.Apply({world.Right(), world.Top()});
    const Rect area{low.X, low.Y, high.X - low.X, high.Y - low.Y};
    holes.push_back({area, hole->Openness, hole->LetsTouchesThrough});
  }
  return holes;
}

void DimmingPlane::Draw(const UiPaint& paint) {
  const Rect plane = GetRect()->LocalRect();
  const std::vector<Hole> holes = Holes();
  // This also keeps a softness of 0 away from the division in DarkBeside.
  if (Softness <= 0 || holes.empty()) {
    std::vector<Rect> areas;
    for (const Hole& hole : holes) areas.push_back(hole.Area);
    return paint.List.AddPlaneWithHoles(paint.Place, plane, areas, Tint(paint));
  }
  // The mask is painted with full alpha, and the actual alpha is applied by the tint of the quad.
  // Fading the plane therefore doesn't repaint the mask.
  const ::Color full = Color.WithAlpha(1);
  if (!_mask || plane != _maskedPlane || holes != _maskedHoles || full != _maskedColor || Rim != _maskedRim ||
      Softness != _maskedSoftness) {
    PaintMask(plane, holes);
    _maskedPlane = plane;
    _maskedHoles = holes;
    _maskedColor = full;
    _maskedRim = Rim;
    _maskedSoftness = Softness;
  }
  const ::Color tint{1, 1, 1, Tint(paint).A};
  paint.List.AddQuad(paint.Place, _mask.get(),
                     {{plane.X, plane.Top(), 0, 0, tint},
                      {plane.Right(), plane.Top(), 1, 0, tint},
                      {plane.Right(), plane.Y, 1, 1, tint},
                      {plane.X, plane.Y, 0, 1, tint}});
}

void DimmingPlane::PaintMask(const Rect& plane, const std::vector<Hole>& holes) {
  // At least one pixel, as the sizes are divisors below. A width of 541 gives 271 pixels that are
  // slightly narrower than MaskPixel, so that they fill the plane exactly.
  const int width = std::max(1, static_cast<int>(std::ceil(plane.Width / MaskPixel)));
  const int height = std::max(1, static_cast<int>(std::ceil(plane.Height / MaskPixel)));
  const Vec2 pixel{plane.Width / width, plane.Height / height};
  std::vector<float> dark(static_cast<size_t>(width) * height, 1);
  for (const auto& [hole, openness, isTouchable] : holes) {
    const auto column = [&](float x) {
      return std::clamp(static_cast<int>((x - plane.X) / pixel.X), 0, width);
    };
    const auto row = [&](float y) {
      return std::clamp(static_cast<int>((plane.Top() - y) / pixel.Y), 0, height);
    };
    // The conversion to int cuts off fractions, so one more pixel is included for a partly covered
    // edge. Rows count downwards from the top of the plane.
    const int last = row(hole.Y - pixel.Y), right = column(hole.Right() + pixel.X);
    for (int y = row(hole.Top()); y < last; ++y) {
      for (int x = column(hole.X); x < right; ++x) {
        const Vec2 point{plane.X + (x + 0.5f) * pixel.X, plane.Top() - (y + 0.5f) * pixel.Y};
        // Multiplying merges overlapping holes: two with an openness of 0.5 leave 0.25 of the
        // darkness where both are clear.
        dark[static_cast<size_t>(y) * width + x] *= 1 - openness * (1 - DarkBeside(hole, point, Softness));
      }
    }
  }
  std::vector<uint32_t> pixels(dark.size());
  const uint32_t full = Premultiplied(Color.WithAlpha(1));
  for (size_t i = 0; i < dark.size(); ++i) {
    // The light of the rim is brightest near the hole.
    const float lit = dark[i] * (1 - dark[i]) * (1 - dark[i]) * 6.75f * Rim.A;
    // `lit` peaks where `dark` is 1/3: 1/3 * 4/9 * 6.75 = 1, times the alpha of the rim. It is 0
    // at both ends of the transition. The larger of the two alphas is used, so that the light
    // shows even where the plane is almost clear.
    pixels[i] =
        dark[i] >= 1
            ? full
            : Premultiplied(Lerp(Color.WithAlpha(dark[i]), Rim.WithAlpha(std::max(dark[i], lit)), lit));
  }
  if (!_mask || _mask->Width() != width || _mask->Height() != height) _mask = Texture::Make(width, height);
  _mask->Write(0, 0, width, height, pixels.data(), width);
}

// The whole rectangle of a hole lets touches through, including its soft edge, whatever its
// Openness is.
bool DimmingPlane::IsHit(Vec2 local) const {
  if (!UiElement::IsHit(local)) return false;
  const std::vector<Hole> holes = Holes();
  return std::none_of(holes.begin(), holes.end(),
                      [&](const Hole& hole) { return hole.LetsTouchesThrough && hole.Area.Contains(local); });
}
