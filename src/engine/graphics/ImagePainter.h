#pragma once

#include <vector>

#include "engine/art/Image.h"
#include "engine/graphics/DrawList.h"

/// Draws finished lists without a display or graphics card: screenshots, tests and machines that have
/// neither. Given one list after the other, it paints only where they differ: most of a resting screen stands
/// still.
class ImagePainter {
 public:
  /// One that paints every frame is the target of the textures: it takes their changes.
  explicit ImagePainter(bool isTarget = false) : _isTarget(isTarget) {}

  /// Returns the places that it painted anew.
  const std::vector<Texture::Area>& Paint(const DrawList& list);
  const Image& Picture() const { return _picture; }

 private:
  /// Sums up what lies on each square of the picture.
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
