#include "engine/graphics/ImagePainter.h"

namespace {

using Vertex = DrawList::PixelVertex;

constexpr uint32_t pairMask = 0x00ff00ff;

/// Each of the four parts of a pixel times 0 to 256, divided by 256.
uint32_t Scale(uint32_t pixel, uint32_t factor) {
  return ((pixel & pairMask) * factor >> 8 & pairMask) | ((pixel >> 8 & pairMask) * factor & ~pairMask);
}

/// The mixture of the four pixels around a point; `x` and `y` count 256ths of a pixel from the first one's
/// middle.
uint32_t Sample(const Texture& page, int x, int y) {
  const int width = page.Width(), height = page.Height();
  const uint32_t fx = x & 255, fy = y & 255;
  const int x0 = std::clamp(x >> 8, 0, width - 1), x1 = std::clamp((x >> 8) + 1, 0, width - 1);
  const uint32_t* row0 = page.Pixels() + static_cast<size_t>(std::clamp(y >> 8, 0, height - 1)) * width;
  const uint32_t* row1 = page.Pixels() + static_cast<size_t>(std::clamp((y >> 8) + 1, 0, height - 1)) * width;
  const auto mix = [](uint32_t a, uint32_t b, uint32_t share) {
    const uint32_t low = ((a & pairMask) * (256 - share) + (b & pairMask) * share) >> 8 & pairMask;
    const uint32_t high = ((a >> 8 & pairMask) * (256 - share) + (b >> 8 & pairMask) * share) & ~pairMask;
    return low | high;
  };
  return mix(mix(row0[x0], row0[x1], fx), mix(row1[x0], row1[x1], fx), fy);
}

uint32_t Tinted(uint32_t pixel, const uint32_t (&tint)[4]) {
  return ((pixel & 255) * tint[0] >> 8) | ((pixel >> 8 & 255) * tint[1] & 0xff00) |
         ((pixel >> 16 & 255) * tint[2] >> 8) << 16 | ((pixel >> 24) * tint[3] >> 8) << 24;
}

/// One triangle with the usual rule that a pixel on a shared edge belongs to one neighbour only.
class TrianglePainter {
 public:
  TrianglePainter(Image& image, const Texture* page) : _image(image), _page(page) {}

  void Paint(const Vertex* a, const Vertex* b, const Vertex* c) {
    int64_t area = Cross(*a, *b, *c);
    if (area == 0) return;
    if (area < 0) {
      std::swap(b, c);
      area = -area;
    }
    const Vertex* corners[] = {a, b, c};
    const int left = std::max(0, static_cast<int>(std::floor(std::min({a->X, b->X, c->X}))));
    const int right = std::min(_image.Width - 1, static_cast<int>(std::max({a->X, b->X, c->X})));
    const int top = std::max(0, static_cast<int>(std::floor(std::min({a->Y, b->Y, c->Y}))));
    const int bottom = std::min(_image.Height - 1, static_cast<int>(std::max({a->Y, b->Y, c->Y})));
    if (left > right || top > bottom) return;

    // Each edge's value at the first pixel's middle, and how it grows by a pixel to the right and down.
    int64_t value[3], growX[3], growY[3];
    for (int i = 0; i < 3; ++i) {
      const Vertex &from = *corners[(i + 1) % 3], &to = *corners[(i + 2) % 3];
      const int64_t dx = Fixed(to.X) - Fixed(from.X), dy = Fixed(to.Y) - Fixed(from.Y);
      const bool isTopOrLeft = dy < 0 || (dy == 0 && dx > 0);
      value[i] = dx * (top * 256 + 128 - Fixed(from.Y)) - dy * (left * 256 + 128 - Fixed(from.X)) -
                 (isTopOrLeft ? 0 : 1);
      growX[i] = -dy * 256;
      growY[i] = dx * 256;
    }
    const double share = 1.0 / static_cast<double>(area);
    const bool isEven = std::equal(&a->R, &a->R + 4, &b->R) && std::equal(&a->R, &a->R + 4, &c->R);
    const float width = _page ? _page->Width() * 256.0f : 0, height = _page ? _page->Height() * 256.0f : 0;
    const auto along = [&](float fa, float fb, float fc, const int64_t(&weights)[3]) {
      return static_cast<float>((fa * weights[0] + fb * weights[1] + fc * weights[2]) * share);
    };
    const float stepU = along(a->U, b->U, c->U, growX) * width,
                stepV = along(a->V, b->V, c->V, growX) * height;
    uint32_t tint[4];
    for (int part = 0; part < 4; ++part) tint[part] = (&a->R)[part] + ((&a->R)[part] >> 7);

    for (int y = top; y <= bottom; ++y) {
      int64_t here[] = {value[0], value[1], value[2]};
      int x = left;
      while (x <= right && (here[0] | here[1] | here[2]) < 0) {
        for (int i = 0; i < 3; ++i) here[i] += growX[i];
        ++x;
      }
      float u = along(a->U, b->U, c->U, here) * width - 128, v = along(a->V, b->V, c->V, here) * height - 128;
      uint32_t* pixel = _image.Pixels.data() + static_cast<size_t>(y) * _image.Width + x;
      for (; x <= right && (here[0] | here[1] | here[2]) >= 0; ++x, ++pixel) {
        if (!isEven) {
          for (int part = 0; part < 4; ++part) {
            const float mixed = along((&a->R)[part], (&b->R)[part], (&c->R)[part], here);
            tint[part] = static_cast<uint32_t>(std::clamp(mixed, 0.0f, 255.0f) * (256.0f / 255));
          }
        }
        const uint32_t texel =
            _page ? Sample(*_page, static_cast<int>(std::floor(u)), static_cast<int>(std::floor(v)))
                  : 0xffffffffu;
        if (texel) Blend(*pixel, Tinted(texel, tint));
        u += stepU;
        v += stepV;
        for (int i = 0; i < 3; ++i) here[i] += growX[i];
      }
      for (int i = 0; i < 3; ++i) value[i] += growY[i];
    }
  }

 private:
  static int64_t Fixed(float value) { return static_cast<int64_t>(std::lround(value * 256)); }
  static int64_t Cross(const Vertex& a, const Vertex& b, const Vertex& c) {
    return (Fixed(b.X) - Fixed(a.X)) * (Fixed(c.Y) - Fixed(a.Y)) -
           (Fixed(b.Y) - Fixed(a.Y)) * (Fixed(c.X) - Fixed(a.X));
  }
  static void Blend(uint32_t& pixel, uint32_t over) {
    const uint32_t below = Scale(pixel, 256 - (over >> 24) - (over >> 31));
    const uint32_t low = (below & pairMask) + (over & pairMask);
    const uint32_t high = (below >> 8 & pairMask) + (over >> 8 & pairMask);
    // Light may exceed full white: a part that ran over is held at its limit.
    const auto limit = [](uint32_t pair) {
      const uint32_t full = pair >> 8 & 0x00010001;
      return (pair | full * 255) & pairMask;
    };
    pixel = limit(low) | limit(high) << 8;
  }

  Image& _image;
  const Texture* _page;
};

}  // namespace

Image PaintImage(const DrawList& list) {
  const Color back = list.Background();
  const auto part = [](float value) {
    return static_cast<uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
  };
  Image image{list.Width(), list.Height(), {}};
  image.Pixels.assign(static_cast<size_t>(image.Width) * image.Height,
                      part(back.R) | part(back.G) << 8 | part(back.B) << 16 | 0xff000000u);
  const auto vertices = list.Vertices();
  const auto indices = list.Indices();
  for (const DrawList::Batch& batch : list.Batches()) {
    TrianglePainter painter(image, batch.Page.get());
    for (size_t i = batch.FirstIndex; i + 2 < batch.FirstIndex + batch.IndexCount; i += 3) {
      painter.Paint(&vertices[indices[i]], &vertices[indices[i + 1]], &vertices[indices[i + 2]]);
    }
  }
  return image;
}
