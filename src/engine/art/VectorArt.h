#pragma once

#include <cstdio>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/art/Image.h"
#include "framework/core/OrderedMap.h"

/// A rasterised drawing. Lengths are in the drawing's own units, independent of the scale.
struct RasterisedArt {
  Image Picture;
  float Width = 0, Height = 0;
  float PivotX = 0.5f, PivotY = 0.5f;
  float BorderLeft = 0, BorderTop = 0, BorderRight = 0, BorderBottom = 0;
  /// Reason why there is no picture, with the line if known. Empty on success.
  std::string Problem;
};

/// Rasterises an SVG file. Attributes of the root element: `data-pivot="x y"` is the pivot as fractions of
/// the size, from the lower left; `data-border="left top right bottom"` is the border that isn't stretched.
RasterisedArt RasteriseSvg(const std::string& text, float scale);

/// The rasterised drawings of a folder. Cached in one file per scale, so that only new and changed drawings
/// are rasterised again. Owned by Graphics.
class VectorArt {
 public:
  /// An empty cacheFolder disables the cache.
  VectorArt(std::filesystem::path folder, std::filesystem::path cacheFolder, float scale);

  float Scale() const { return _scale; }
  /// Returns the drawing without its pixels, or null for an unknown name. The name is the path below the
  /// folder without extension.
  const RasterisedArt* Find(const std::string& name) const;
  /// Returns the drawing with its pixels or a `Problem`, or nothing for an unknown name. memory: a vector to
  /// reuse for the pixels, such as that of the previous drawing. The returned `Pixels` may then be larger
  /// than the picture.
  std::optional<RasterisedArt> Read(const std::string& name, std::vector<uint32_t> memory = {});
  std::vector<std::string> Names() const;

 private:
  struct Entry {
    uint64_t Content = 0;  // hash that detects changes of the drawing
    RasterisedArt Art{};   // without its pixels
    /// Packed pixels, unless they are in the cache file.
    std::vector<char> Packed{};
    uint64_t PackedAt = 0, PackedSum = 0;
    uint32_t PackedSize = 0;
  };
  void ReadCache(const std::filesystem::path& file, uint64_t settings);
  void WriteCache(uint64_t settings);
  bool WriteCacheTo(const std::filesystem::path& file, uint64_t settings);
  /// Returns the entry's packed pixels, valid until the next call, or null if they can't be read.
  const char* ReadPacked(const Entry& entry);

  std::filesystem::path _cacheFile;
  float _scale;
  OrderedMap<std::string, Entry> _entries;
  std::shared_ptr<std::FILE> _cache;
  std::vector<char> _packed;
};
