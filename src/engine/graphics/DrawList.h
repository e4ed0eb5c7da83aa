#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Geometry.h"
#include "engine/graphics/Texture.h"

/// A vertex: position in the list's current space, texture coordinates (0 to 1, from the top left) and tint.
struct DrawVertex {
  float X = 0, Y = 0;
  float U = 0, V = 0;
  Color Tint;
};

/// Both modes can share a batch.
enum class DrawBlend { Normal, Additive };

/// Position in the drawing order: first by layer, then by order, then by submission.
struct DrawPlace {
  int Layer = 0;
  int Order = 0;
  bool operator==(const DrawPlace&) const = default;
};

/// Everything to draw in a frame. All visible objects (sprites, skeletons, meshes, labels, UI) submit their
/// triangles here. `Finish` sorts them and combines triangles with the same texture into batches.
class DrawList {
 public:
  struct Batch {
    std::shared_ptr<Texture> Page;  // null: no texture
    size_t FirstIndex = 0, IndexCount = 0;
  };
  /// A vertex for the render targets, in pixels and with premultiplied tint.
  struct PixelVertex {
    float X, Y, U, V;
    uint8_t R, G, B, A;
  };

  void Begin(int width, int height, Color background = {0, 0, 0, 1});

  /// Returns the number of a named layer. Layers are defined in the settings. Unknown names are logged once
  /// and use the first layer.
  static int LayerByName(std::string_view name);
  static const std::string& LayerName(int layer);
  static void SetLayers(std::vector<std::string> fromBackToFront);

  /// Sets the transformation from submitted coordinates to pixels. The y axis of pixels points down.
  void SetSpace(const Affine& toPixels) { _space = toPixels; }
  const Affine& Space() const { return _space; }

  /// Clips everything to this rectangle of the current space until the matching PopClip. Can be nested.
  void PushClip(const Rect& rect);
  void PopClip() { _clips.pop_back(); }

  /// Adds triangles. Indices refer to `vertices`. If `page` is null, the triangles are filled with their
  /// tints.
  void Add(DrawPlace place, Texture* page, std::span<const DrawVertex> vertices,
           std::span<const uint16_t> indices, DrawBlend blend = DrawBlend::Normal);
  /// Adds a quad with corners in circular order.
  void AddQuad(DrawPlace place, Texture* page, const DrawVertex (&corners)[4],
               DrawBlend blend = DrawBlend::Normal);
  void AddRect(DrawPlace place, const Rect& rect, const Color& color);
  /// Adds a rectangle with rectangular holes, which may overlap.
  void AddPlaneWithHoles(DrawPlace place, const Rect& plane, std::span<const Rect> holes, const Color& color);

  void Finish();

  // For render targets, after Finish.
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
