#pragma once

#include <vector>

#include "engine/art/Image.h"
#include "engine/graphics/DrawList.h"

/// Software renderer for draw lists: for screenshots, tests and machines without a graphics card. When
/// rendering consecutive lists, only changed areas are painted.
class ImagePainter {
 public:
  /// isTarget: the painter renders every frame. It then detects changed textures with `Texture::TakeChanges`,
  /// which only one render target may call.
  explicit ImagePainter(bool isTarget = false) : _isTarget(isTarget) {}

  /// Returns the areas that were painted.
  const std::vector<Texture::Area>& Paint(const DrawList& list);
  const Image& Picture() const { return _picture; }

 private:
  /// Calculates a hash for each tile of the image.
  void Survey(const DrawList& list);
  void FindChanges();
  uint64_t VersionOf(Texture& page);

  const bool _isTarget;
  uint64_t _lastVersion = 0;
  Image _picture;
  int _columns = 0, _rows = 0;
  std::vector<uint64_t> _squares, _squaresBefore;
  std::vector<Texture::Area> _changes;
};

Image PaintImage(const DrawList& list);
