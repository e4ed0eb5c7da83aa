#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/Texture.h"

/// One corner of a triangle: its place in the current space of the list, its place in the texture (0 to 1,
/// from the top left) and its tint.
struct DrawVertex {
  float X = 0, Y = 0;
  float U = 0, V = 0;
  Color Tint;
};

/// Normal covers what lies below; Additive brightens it. Both share a batch.
enum class DrawBlend { Normal, Additive };

/// Where in the stack of the picture something lies. Higher layers, then higher orders, cover lower ones;
/// among equals, what was submitted later covers.
struct DrawPlace {
  int Layer = 0;
  int Order = 0;
  bool operator==(const DrawPlace&) const = default;
};

/// What one frame draws. Everything that is visible submits its triangles here: sprites, skeletons, meshes,
/// labels and UI alike. `Finish` sorts them and joins neighbours that share a texture into few batches.
class DrawList {
 public:
  struct Batch {
    std::shared_ptr<Texture> Page;  // null: plain colours only
    size_t FirstIndex = 0, IndexCount = 0;
  };
  /// A corner as the targets take it: pixels, premultiplied tint.
  struct PixelVertex {
    float X, Y, U, V;
    uint8_t R, G, B, A;
  };

  void Begin(int width, int height, Color background = {0, 0, 0, 1});

  /// The number of a named layer, to be kept by its user. The layers and their order come from the settings;
  /// a name that isn't among them is reported once and lies on the first layer.
  static int LayerByName(std::string_view name);
  static const std::string& LayerName(int layer);
  static void SetLayers(std::vector<std::string> fromBackToFront);

  /// From here on, submitted coordinates pass through this on their way to pixels, whose y grows downwards.
  void SetSpace(const Affine& toPixels) { _space = toPixels; }
  const Affine& Space() const { return _space; }

  /// From here on, nothing shows outside the rectangle of the current space. Clips nest; each push needs its
  /// pop.
  void PushClip(const Rect& rect);
  void PopClip() { _clips.pop_back(); }

  /// Submits triangles. `page` null fills with the plain tint. Indices count from the first of `vertices`.
  void Add(DrawPlace place, Texture* page, std::span<const DrawVertex> vertices,
           std::span<const uint16_t> indices, DrawBlend blend = DrawBlend::Normal);
  /// The same for a quad; its corners go around.
  void AddQuad(DrawPlace place, Texture* page, const DrawVertex (&corners)[4],
               DrawBlend blend = DrawBlend::Normal);
  void AddRect(DrawPlace place, const Rect& rect, const Color& color);
  /// A plane of one colour with rectangular holes, whatever way the holes overlap.
  void AddPlaneWithHoles(DrawPlace place, const Rect& plane, std::span<const Rect> holes, const Color& color);

  void Finish();

  // After Finish, for the targets.
  int Width() const { return _width; }
  int Height() const { return _height; }
  Color Background() const { return _background; }
  std::span<const PixelVertex> Vertices() const { return _vertices; }
  std::span<const uint32_t> Indices() const { return _sortedIndices; }
  std::span<const Batch> Batches() const { return _batches; }

 private:
  struct Run {
    uint64_t Key;
    uint32_t Sequence;
    Texture* Page;
    uint32_t FirstIndex, IndexCount;
  };
  void AddClipped(std::span<const uint16_t> indices, size_t firstVertex);

  int _width = 0, _height = 0;
  Color _background;
  Affine _space;
  std::vector<Rect> _clips;
  std::vector<PixelVertex> _vertices;
  std::vector<uint32_t> _indices, _sortedIndices;
  std::vector<Run> _runs;
  std::vector<Batch> _batches;
};
