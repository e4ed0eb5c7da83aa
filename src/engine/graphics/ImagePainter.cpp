/*
 * Paints finished draw lists into an image on the CPU and repaints only what changed since the
 * previous list. Survey mixes a sum of each triangle into the squares under its bounding box, and
 * FindChanges joins the squares whose sums differ from the previous ones into areas. Paint clears
 * these areas to the background and draws the triangles again, clipped to them. Triangle finds the
 * covered pixels of each row with integer edge functions, and Sampler interpolates the texture.
 * Pixels are premultiplied, with red in the lowest byte and alpha in the highest.
 */
#include "engine/graphics/ImagePainter.h"

#include <cstring>

namespace {

using Vertex = DrawList::PixelVertex;
using Area = Texture::Area;

constexpr int SquareSize = 32;

/// Converts to fixed-point numbers with a precision of 1/256 pixel.
int64_t Fixed(float value) {
  // Rounds to the nearest step: 0.1 gives 26. Corners with equal coordinates get equal numbers, so
  // neighbouring triangles share exactly the same edge.
  return static_cast<int64_t>(std::floor(value * 256 + 0.5f));
}

/// The channels of two pixels, as 16-bit values to leave space for products. Vector types, so that the
/// compiler uses SIMD instructions.
using Parts = uint16_t __attribute__((vector_size(16)));
using EightBytes = uint8_t __attribute__((vector_size(8)));

// Reads 8 bytes, so the second pixel must exist too. The copy works at any alignment.
Parts Load(const uint32_t* pixels) {
  EightBytes bytes;
  std::memcpy(&bytes, pixels, sizeof bytes);
  return __builtin_convertvector(bytes, Parts);
}
Parts Repeat(uint32_t pixel) {
  const uint32_t two[] = {pixel, pixel};
  return Load(two);
}
/// Repeats the four factors for both pixels.
Parts Twice(const uint32_t (&factors)[4]) {
  Parts parts;
  for (int i = 0; i < 8; ++i) parts[i] = static_cast<uint16_t>(factors[i % 4]);
  return parts;
}
Parts FirstHalves(Parts a, Parts b) {
  return __builtin_shufflevector(a, b, 0, 1, 2, 3, 8, 9, 10, 11);
}
Parts SecondHalves(Parts a, Parts b) {
  return __builtin_shufflevector(a, b, 4, 5, 6, 7, 12, 13, 14, 15);
}
/// share: 0 returns `a`, 256 returns `b`.
Parts Mixture(Parts a, Parts b, Parts share) {
  // The difference may wrap around in 16 bits, but the final sum lies between 0 and 255 * 256, so
  // it is right again. Example: a = 200, b = 100 and a share of 64 give (51200 - 6400) >> 8 = 175.
  return ((a << 8) + (b - a) * share) >> 8;
}

/// Blends two pixels over the existing ones.
void Blend(uint32_t* pixels, Parts over) {
  const Parts alpha = __builtin_shufflevector(over, over, 3, 3, 3, 3, 7, 7, 7, 7);
  // The shift adds 1 for alpha from 128 on, so that 255 removes the old colour completely (factor
  // 0), while 0 keeps it unchanged (factor 256). Alpha 128 turns an old 200 into 200 * 127 >> 8 =
  // 99.
  Parts sum = (Load(pixels) * (256 - alpha - (alpha >> 7)) >> 8) + over;
  // Additive blending may exceed the maximum.
  sum |= reinterpret_cast<Parts>(sum > 255);
  // Channels above 255 now have all bits set, so cutting off the upper byte leaves 255.
  const EightBytes bytes = __builtin_convertvector(sum, EightBytes);
  std::memcpy(pixels, &bytes, sizeof bytes);
}
void Blend(uint32_t& pixel, uint32_t over) {
  if (over >= 0xff000000u) {
    pixel = over;
    return;
  }
  uint32_t two[] = {pixel, 0};
  Blend(two, Repeat(over));
  pixel = two[0];
}

/// Bilinear interpolation of four pixels. Coordinates are in 1/256 pixel, relative to the centre of the first
/// pixel.
class Sampler {
 public:
  explicit Sampler(const Texture& page)
      : _pixels(page.Pixels()), _width(page.Width()), _height(page.Height()) {}

  /// Returns whether all four pixels exist.
  bool IsInside(int x, int y) const {
    // The right and lower neighbours must exist as well. At a width of 64, x may reach 62 * 256 +
    // 255.
    return x >= 0 && y >= 0 && x >> 8 < _width - 1 && y >> 8 < _height - 1;
  }
  uint32_t Single(int x, int y) const {
    // Coordinates outside the texture repeat the pixels at its edge. The shift rounds down for
    // negative numbers too: -1 lies in column -1.
    const int x0 = std::clamp(x >> 8, 0, _width - 1), x1 = std::clamp((x >> 8) + 1, 0, _width - 1);
    const uint32_t* row0 = Row(std::clamp(y >> 8, 0, _height - 1));
    const uint32_t* row1 = Row(std::clamp((y >> 8) + 1, 0, _height - 1));
    const uint32_t above[] = {row0[x0], row0[x1]}, below[] = {row1[x0], row1[x1]};
    // Fast path for uniform and empty areas.
    if (above[0] == above[1] && above[0] == below[0] && above[0] == below[1]) return above[0];
    const Parts sides = Across(above, below, x);
    // Only the first four values count. SecondHalves moves the lower row there to be mixed with
    // the upper one.
    const Parts mixed = Mixture(sides, SecondHalves(sides, sides), Parts{} + static_cast<uint16_t>(y & 255));
    const EightBytes bytes = __builtin_convertvector(mixed, EightBytes);
    uint32_t pixel = 0;
    std::memcpy(&pixel, &bytes, sizeof pixel);
    return pixel;
  }
  /// Samples two points inside the image. Returns false if both are transparent.
  bool Pair(int x, int y, int nextX, int nextY, Parts& mixed) const {
    // Both points must have passed IsInside, as nothing is clamped here.
    const uint32_t *first = Row(y >> 8) + (x >> 8), *second = Row(nextY >> 8) + (nextX >> 8);
    if (!(Two(first) | Two(first + _width) | Two(second) | Two(second + _width))) return false;
    const Parts one = Across(first, first + _width, x), other = Across(second, second + _width, nextX);
    using Halves = uint64_t __attribute__((vector_size(16)));
    constexpr uint64_t toAllParts = 0x0001000100010001;
    const Halves shares = {(y & 255) * toAllParts, (nextY & 255) * toAllParts};
    mixed = Mixture(FirstHalves(one, other), SecondHalves(one, other), reinterpret_cast<Parts>(shares));
    return true;
  }

 private:
  const uint32_t* Row(int y) const { return _pixels + static_cast<ptrdiff_t>(y) * _width; }
  static uint64_t Two(const uint32_t* pixels) {
    uint64_t two = 0;
    std::memcpy(&two, pixels, sizeof two);
    return two;
  }
  /// Interpolates horizontally in both rows. The first half of the result belongs to the upper row, the
  /// second half to the lower one.
  static Parts Across(const uint32_t* above, const uint32_t* below, int x) {
    const Parts top = Load(above), bottom = Load(below);
    return Mixture(FirstHalves(top, bottom), SecondHalves(top, bottom),
                   Parts{} + static_cast<uint16_t>(x & 255));
  }

  const uint32_t* _pixels;
  int _width, _height;
};

uint32_t Tinted(uint32_t pixel, const uint32_t (&tint)[4]) {
  // Factors go from 0 to 256, and 256 keeps a channel: 200 * 128 >> 8 = 100. The product of green
  // already lies one byte higher, so it is only masked.
  return ((pixel & 255) * tint[0] >> 8) | ((pixel >> 8 & 255) * tint[1] & 0xff00) |
         ((pixel >> 16 & 255) * tint[2] >> 8) << 16 | ((pixel >> 24) * tint[3] >> 8) << 24;
}

/// Bounding box of a triangle within the image.
Area Around(const Vertex& a, const Vertex& b, const Vertex& c, const Image& image) {
  const auto pixel = [](float value, int end) {
    // Limited before the conversion, because a float outside the range of int has no defined
    // result.
    return static_cast<int>(std::clamp(value, -1.0f, static_cast<float>(end)));
  };
  // Right and bottom are exclusive: corners from x = 1.5 to 3.5 give 1 and 4. A triangle beside
  // the image gives an empty area.
  return {std::max(0, pixel(std::floor(std::min({a.X, b.X, c.X})), image.Width)),
          std::max(0, pixel(std::floor(std::min({a.Y, b.Y, c.Y})), image.Height)),
          std::min(image.Width, pixel(std::floor(std::max({a.X, b.X, c.X})) + 1, image.Width)),
          std::min(image.Height, pixel(std::floor(std::max({a.Y, b.Y, c.Y})) + 1, image.Height))};
}

Area Overlap(const Area& a, const Area& b) {
  return {std::max(a.Left, b.Left), std::max(a.Top, b.Top), std::min(a.Right, b.Right),
          std::min(a.Bottom, b.Bottom)};
}

/// Rasterises a triangle. Pixels on a shared edge belong to only one of the triangles. Painting an area in
/// several parts covers the same pixels as painting it at once.
class Triangle {
 public:
  Triangle(const Vertex* a, const Vertex* b, const Vertex* c, const Texture* page) : _page(page) {
    int64_t area = Cross(*a, *b, *c);
    if (area < 0) {
      // With one orientation for all triangles, the inside is where all three edge functions are
      // positive.
      std::swap(b, c);
      area = -area;
    }
    // Covers no pixel and would cause a division by zero below.
    _isEmpty = area == 0;
    if (_isEmpty) return;
    // Value of each edge function at the centre of pixel (0, 0), and its increments per pixel.
    const Vertex* corners[] = {a, b, c};
    for (int i = 0; i < 3; ++i) {
      // Edge i lies opposite corner i, so its function divided by the area is the weight of that
      // corner.
      const Vertex &from = *corners[(i + 1) % 3], &to = *corners[(i + 2) % 3];
      const int64_t dx = Fixed(to.X) - Fixed(from.X), dy = Fixed(to.Y) - Fixed(from.Y);
      // Centres exactly on an edge count only for top and left edges. The others are lowered by 1,
      // so 0 becomes negative and the neighbouring triangle gets the pixel.
      const bool isTopOrLeft = dy < 0 || (dy == 0 && dx > 0);
      _value[i] = dx * (128 - Fixed(from.Y)) - dy * (128 - Fixed(from.X)) - (isTopOrLeft ? 0 : 1);
      _growX[i] = -dy * 256;
      _growY[i] = dx * 256;
    }
    const double share = 1.0 / static_cast<double>(area);
    const auto plane = [&](float fa, float fb, float fc, double scale) {
      const auto along = [&](const int64_t(&weights)[3]) {
        return (fa * static_cast<double>(weights[0]) + fb * static_cast<double>(weights[1]) +
                fc * static_cast<double>(weights[2])) *
               share * scale;
      };
      return Plane{along(_value), along(_growX), along(_growY)};
    };
    // Untextured triangles in a textured batch use the texture's white corner.
    const auto isPlain = [](const Vertex* corner) { return corner->U == 0 && corner->V == 0; };
    if (page && page->HasWhiteCorner() && std::ranges::all_of(corners, isPlain)) _page = nullptr;
    if (_page) {
      _u = plane(a->U, b->U, c->U, page->Width() * 256.0);
      _v = plane(a->V, b->V, c->V, page->Height() * 256.0);
    }
    _isEven = std::equal(&a->R, &a->R + 4, &b->R) && std::equal(&a->R, &a->R + 4, &c->R);
    for (int part = 0; part < 4; ++part) {
      // Maps 0 to 255 onto 0 to 256, so that a full tint changes nothing in Tinted.
      _evenTint[part] = (&a->R)[part] + ((&a->R)[part] >> 7);
      if (!_isEven) _tint[part] = plane((&a->R)[part], (&b->R)[part], (&c->R)[part], 1);
    }
  }

  void Paint(Image& image, const Area& area) const {
    if (_isEmpty) return;
    for (int y = area.Top; y < area.Bottom; ++y) {
      int64_t first = area.Left, end = area.Right;
      for (int i = 0; i < 3; ++i) {
        // Finds the covered pixels of the row, from `first` up to but not including `end`, by
        // solving where each function crosses zero.
        const int64_t atZero = _value[i] + _growY[i] * y, grow = _growX[i];
        if (grow > 0) {
          // Rounded up to the first pixel that isn't negative: -1000 growing by 256 gives (1000 +
          // 255) / 256 = 4.
          if (atZero + grow * first < 0) first = (-atZero + grow - 1) / grow;
        } else if (atZero + grow * first < 0) {
          // The function is negative here and doesn't grow, so the row is empty.
          end = first;
        } else if (grow < 0 && atZero + grow * (end - 1) < 0) {
          // Rounded down to the last pixel that isn't negative, plus 1: 1000 falling by 256 gives
          // 3 + 1 = 4.
          end = atZero / -grow + 1;
        }
      }
      if (first < end) PaintRow(image, y, static_cast<int>(first), static_cast<int>(end));
    }
  }

 private:
  /// A value that changes linearly over the image.
  struct Plane {
    double Start = 0, GrowX = 0, GrowY = 0;
    int64_t At(int x, int y) const {
      // 16 binary places are kept, so that the steps added along a row lose little. Each row
      // starts from the formula again.
      return static_cast<int64_t>(std::floor((Start + GrowX * x + GrowY * y) * 65536));
    }
    int64_t Step() const { return static_cast<int64_t>(GrowX * 65536); }
  };

  static int64_t Cross(const Vertex& a, const Vertex& b, const Vertex& c) {
    return (Fixed(b.X) - Fixed(a.X)) * (Fixed(c.Y) - Fixed(a.Y)) -
           (Fixed(b.Y) - Fixed(a.Y)) * (Fixed(c.X) - Fixed(a.X));
  }

  void PaintRow(Image& image, int y, int x, int end) const {
    uint32_t* const first = image.Pixels.data() + static_cast<size_t>(y) * image.Width + x;
    uint32_t* const last = first + (end - x);
    if (!_isEven) {
      PaintShaded(first, last, x, y);
    } else if (_page) {
      PaintTinted(first, last, x, y);
    } else {
      PaintPlain(first, last);
    }
  }

  void PaintPlain(uint32_t* pixel, uint32_t* last) const {
    const uint32_t plain = Tinted(0xffffffffu, _evenTint);
    if (plain >= 0xff000000u) return std::fill(pixel, last, plain);
    const Parts two = Repeat(plain);
    for (; last - pixel >= 2; pixel += 2) Blend(pixel, two);
    if (pixel != last) Blend(*pixel, plain);
  }

  void PaintTinted(uint32_t* pixel, uint32_t* last, int x, int y) const {
    const Sampler sampler(*_page);
    TexturePlace place = PlaceAt(x, y);
    const auto paintOne = [&] {
      const uint32_t texel = sampler.Single(place.X(), place.Y());
      if (texel) Blend(*pixel, Tinted(texel, _evenTint));
      ++pixel;
      place.Step();
    };
    while (pixel != last && !sampler.IsInside(place.X(), place.Y())) paintOne();
    const uint32_t* end = last;
    // Searches from the end of the row for the last pixel with all four texels. Coordinates change
    // linearly, so everything between it and the current pixel is inside too, and Pair needs no
    // checks.
    for (TexturePlace back = place.After(last - pixel - 1); end != pixel; --end, back.StepBack()) {
      if (sampler.IsInside(back.X(), back.Y())) break;
    }
    const Parts tint = Twice(_evenTint);
    for (; end - pixel >= 2; pixel += 2) {
      // Kept before the step, because Pair takes this point and the next.
      const int u = place.X(), v = place.Y();
      place.Step();
      Parts mixed;
      if (sampler.Pair(u, v, place.X(), place.Y(), mixed)) Blend(pixel, mixed * tint >> 8);
      place.Step();
    }
    while (pixel != last) paintOne();
  }

  void PaintShaded(uint32_t* pixel, uint32_t* last, int x, int y) const {
    TexturePlace place = PlaceAt(x, y);
    int64_t tints[4], steps[4];
    for (int part = 0; part < 4; ++part) {
      tints[part] = _tint[part].At(x, y);
      steps[part] = _tint[part].Step();
    }
    for (; pixel != last; ++pixel, place.Step()) {
      uint32_t tint[4];
      for (int part = 0; part < 4; ++part) {
        const auto mixed = static_cast<uint32_t>(std::clamp<int64_t>(tints[part], 0, 255 * 65536));
        // Scales to 0 to 256 like `_evenTint`: 255 becomes 256.
        tint[part] = (mixed + (mixed >> 7)) >> 16;
        tints[part] += steps[part];
      }
      const uint32_t texel = _page ? Sampler(*_page).Single(place.X(), place.Y()) : 0xffffffffu;
      if (texel) Blend(*pixel, Tinted(texel, tint));
    }
  }

  /// Texture coordinates, advanced along a row.
  struct TexturePlace {
    int64_t U, V, StepU, StepV;
    int X() const { return static_cast<int>(U >> 16); }
    int Y() const { return static_cast<int>(V >> 16); }
    void Step() { U += StepU, V += StepV; }
    void StepBack() { U -= StepU, V -= StepV; }
    TexturePlace After(int64_t steps) const { return {U + StepU * steps, V + StepV * steps, StepU, StepV}; }
  };
  TexturePlace PlaceAt(int x, int y) const {
    // The sampler counts from the centre of the first texel, half a texel after the corner from
    // which U and V count.
    constexpr int64_t toMiddle = 128 * 65536;
    return {_u.At(x, y) - toMiddle, _v.At(x, y) - toMiddle, _u.Step(), _v.Step()};
  }

  const Texture* _page;
  bool _isEmpty = false, _isEven = false;
  int64_t _value[3], _growX[3], _growY[3];
  Plane _u, _v, _tint[4];
  uint32_t _evenTint[4];
};

uint64_t Mix(uint64_t sum, uint64_t value) {
  // The multiplication carries bits only upwards, so the upper half is then folded into the lower
  // one. The order of the values matters, so a changed drawing order changes the sums as well.
  sum = (sum ^ value) * 0x9e3779b97f4a7c15u;
  return sum ^ sum >> 32;
}

uint64_t SumOf(const Vertex& vertex) {
  uint64_t texture = 0;
  uint32_t tint = 0;
  std::memcpy(&texture, &vertex.U, sizeof texture);
  std::memcpy(&tint, &vertex.R, sizeof tint);
  // Positions are rounded as in Triangle, so smaller movements don't count. Y is cut to 32 bits to
  // keep its sign out of the half of X.
  const uint64_t place =
      static_cast<uint64_t>(Fixed(vertex.X)) << 32 ^ static_cast<uint32_t>(Fixed(vertex.Y));
  return Mix(Mix(place, texture), tint);
}

template <class Action>
void ForEachTriangle(const DrawList& list, Action action) {
  const auto vertices = list.Vertices();
  const auto indices = list.Indices();
  for (const DrawList::Batch& batch : list.Batches()) {
    for (size_t i = batch.FirstIndex; i + 2 < batch.FirstIndex + batch.IndexCount; i += 3) {
      action(batch.Page.get(), vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]);
    }
  }
}

uint32_t PixelOf(const Color& color) {
  const auto part = [](float value) {
    return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
  };
  return part(color.R) | part(color.G) << 8 | part(color.B) << 16 | 0xff000000u;
}

}  // namespace

const std::vector<Area>& ImagePainter::Paint(const DrawList& list) {
  if (_picture.Width != list.Width() || _picture.Height != list.Height()) {
    _picture = {list.Width(), list.Height(), {}};
    _picture.Pixels.resize(static_cast<size_t>(_picture.Width) * _picture.Height);
    // Rounded up, so a narrower square covers the rest: 540 pixels need 17 columns, the last 28
    // pixels wide.
    _columns = (_picture.Width + SquareSize - 1) / SquareSize;
    _rows = (_picture.Height + SquareSize - 1) / SquareSize;
    // `Survey` moves them to `_squaresBefore`.
    _squares.clear();
  }
  Survey(list);
  FindChanges();
  const uint32_t background = PixelOf(list.Background());
  // Blending needs a fresh background, or the previous frame would shine through.
  for (const Area& area : _changes) {
    for (int y = area.Top; y < area.Bottom; ++y) {
      const auto row = _picture.Pixels.begin() + static_cast<ptrdiff_t>(y) * _picture.Width;
      std::fill(row + area.Left, row + area.Right, background);
    }
  }
  if (_changes.empty()) return _changes;
  // Unchanged triangles are needed too, since they may lie under or over changed ones.
  ForEachTriangle(list, [&](const Texture* page, const Vertex& a, const Vertex& b, const Vertex& c) {
    const Area around = Around(a, b, c, _picture);
    std::optional<Triangle> triangle;
    for (const Area& change : _changes) {
      const Area area = Overlap(around, change);
      if (area.IsEmpty()) continue;
      if (!triangle) triangle.emplace(&a, &b, &c, page);
      triangle->Paint(_picture, area);
    }
  });
  return _changes;
}

void ImagePainter::Survey(const DrawList& list) {
  std::swap(_squares, _squaresBefore);
  // Starting from the background makes a new colour change all squares.
  _squares.assign(static_cast<size_t>(_columns) * _rows, PixelOf(list.Background()));
  const Texture* lastPage = nullptr;
  uint64_t version = 0;
  ForEachTriangle(list, [&](Texture* page, const Vertex& a, const Vertex& b, const Vertex& c) {
    const Area area = Around(a, b, c, _picture);
    if (area.IsEmpty()) return;
    if (page != std::exchange(lastPage, page)) version = page ? VersionOf(*page) : 0;
    const uint64_t sum = Mix(Mix(SumOf(a), SumOf(b)), SumOf(c) + version);
    for (int row = area.Top / SquareSize; row <= (area.Bottom - 1) / SquareSize; ++row) {
      for (int column = area.Left / SquareSize; column <= (area.Right - 1) / SquareSize; ++column) {
        uint64_t& square = _squares[static_cast<size_t>(row) * _columns + column];
        // The bounding box may include squares that the triangle misses, which only causes extra
        // painting.
        square = Mix(square, sum);
      }
    }
  });
}

uint64_t ImagePainter::VersionOf(Texture& page) {
  if (!_isTarget) return 0;
  // A page that is new or was written to gets a new number. This changes the sums of the triangles
  // that use it, even if their corners stay the same.
  if (!page.TakeChanges().IsEmpty() || !page.DeviceCopy)
    page.DeviceCopy = std::make_shared<uint64_t>(++_lastVersion);
  return *static_cast<const uint64_t*>(page.DeviceCopy.get());
}

void ImagePainter::FindChanges() {
  // The areas never overlap, so no triangle is blended twice into a pixel.
  _changes.clear();
  for (int row = 0; row < _rows; ++row) {
    const int top = row * SquareSize, bottom = std::min(top + SquareSize, _picture.Height);
    const size_t first = static_cast<size_t>(row) * _columns;
    const auto isNew = [&](int column) {
      // Without previous sums, as after a change of size, all squares are new.
      return _squaresBefore.empty() || _squares[first + column] != _squaresBefore[first + column];
    };
    for (int column = 0; column < _columns; ++column) {
      if (!isNew(column)) continue;
      const int left = column * SquareSize;
      while (column + 1 < _columns && isNew(column + 1)) ++column;
      const int right = std::min((column + 1) * SquareSize, _picture.Width);
      // Merges the area with one directly above if both have the same left and right edges.
      const auto above = std::ranges::find_if(_changes, [&](const Area& area) {
        return area.Bottom == top && area.Left == left && area.Right == right;
      });
      // If columns 2 and 3 changed in the first two rows, {64, 0, 128, 32} grows to {64, 0, 128,
      // 64}.
      if (above != _changes.end()) {
        above->Bottom = bottom;
      } else {
        _changes.push_back({left, top, right, bottom});
      }
    }
  }
}

Image PaintImage(const DrawList& list) {
  // A new painter has no previous sums, so the whole picture is painted.
  ImagePainter painter;
  painter.Paint(list);
  return painter.Picture();
}
