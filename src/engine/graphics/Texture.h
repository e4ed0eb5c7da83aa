#pragma once

#include <cstdint>
#include <cstdlib>
#include <memory>

/// An image for textured triangles. Keeps its pixels in memory, so that both the graphics card and the
/// software renderer can use it. Premultiplied RGBA.
class Texture : public std::enable_shared_from_this<Texture> {
 public:
  struct Area {
    int Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool IsEmpty() const { return Right <= Left || Bottom <= Top; }
  };

  /// hasWhiteCorner: the 4 by 4 pixels at the top left are white, so that untextured triangles can be part of
  /// its batches.
  static std::shared_ptr<Texture> Make(int width, int height, bool hasWhiteCorner = false);

  int Width() const { return _width; }
  int Height() const { return _height; }
  bool HasWhiteCorner() const { return _hasWhiteCorner; }
  const uint32_t* Pixels() const { return _pixels.get(); }
  /// Copies a block of pixels. stride: length of a row in `pixels`, in pixels.
  void Write(int left, int top, int width, int height, const uint32_t* pixels, int stride);

  /// Returns the area changed since the last call. Only for the render target that draws every frame.
  Area TakeChanges();
  /// Data of the render target for this texture, such as a copy on the graphics card.
  std::shared_ptr<void> DeviceCopy;

 private:
  Texture() = default;
  int _width = 0, _height = 0;
  bool _hasWhiteCorner = false;
  /// Zero-initialised by the system on first access, so unused parts don't need memory.
  std::unique_ptr<uint32_t[], decltype(&std::free)> _pixels{nullptr, &std::free};
  Area _changes;
};
