#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>

/// An image that triangles can be filled from. Keeps its pixels, so that the same texture serves the window's
/// graphics card and the drawing without a display. Pixels are premultiplied, in the byte order R, G, B, A.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  struct Area {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool IsEmpty() const { return Right <= Left || Bottom <= Top; }
  };

  /// `hasWhiteCorner`: the 4 by 4 pixels at the top left are white, so plain colours need no texture of their
  /// own.
  static std::shared_ptr<Texture> Make(int width, int height, bool hasWhiteCorner = false);

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool HasWhiteCorner() const { return _hasWhiteCorner; }
  const uint32_t* Pixels() const { return _pixels.get(); }
  /// Copies a block of pixels in; rows of `pixels` are `stride` pixels apart.
  void Write(int left, int top, int width, int height, const uint32_t* pixels, int stride);

  /// What changed since the last call; for the target that keeps a copy on the graphics card.
  Area TakeChanges();
  /// The copy on the graphics card, owned by the target that made it.
  std::shared_ptr<void> DeviceCopy;

 private:
  Texture() = default;
  int _width = 0, _height = 0;
  bool _hasWhiteCorner = false;
  /// Cleared by the system, and only where something is written: an empty part takes neither time nor memory.
  std::unique_ptr<uint32_t[], decltype(&std::free)> _pixels{nullptr, &std::free};
  Area _changes;
};
