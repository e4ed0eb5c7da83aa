#pragma once

#include <filesystem>
#include <fstream>
#include <string>

#include "engine/art/Image.h"
#include "framework/core/OrderedMap.h"

/// One drawing, rasterised. Lengths are in the drawing's own pixels, whatever the scale.
struct RasterisedArt {
  Image Picture;
  float Width = 0, Height = 0;
  float PivotX = 0.5f, PivotY = 0.5f;
  float BorderLeft = 0, BorderTop = 0, BorderRight = 0, BorderBottom = 0;
  /// Why there is no picture, with the line where it is known; empty when all is well.
  std::string Problem;
};

/// Turns the text of an SVG file into pixels. `data-pivot="x y"` at its root gives the pivot in shares of the
/// size from the lower left, `data-border="left top right bottom"` the frame that keeps its size when
/// stretched.
RasterisedArt RasteriseSvg(const std::string& text, float scale);

/// The rasterised drawings of a folder, packed in one file of the cache folder for each scale. Only drawings
/// that are new or whose content changed are rasterised again. Owned by the graphics.
class VectorArt {
 public:
  /// `cacheFolder` empty: nothing is kept.
  VectorArt(std::filesystem::path folder, std::filesystem::path cacheFolder, float scale);

  float Scale() const { return _scale; }
  /// The drawing's sizes without its pixels, by the path below the folder without extension; null for an
  /// unknown name.
  const RasterisedArt* Find(const std::string& name) const;
  /// With its pixels, which are read only now. Nothing for an unknown name. Who reads many gives the memory
  /// of the last one's pixels back, since fresh memory takes longer than the reading; it may be too large
  /// then.
  std::optional<RasterisedArt> Read(const std::string& name, std::vector<uint32_t> memory = {});
  std::vector<std::string> Names() const;

 private:
  struct Entry {
    uint64_t Content = 0;  // tells whether the drawing has changed
    RasterisedArt Art{};   // without its pixels
    /// Those, unless they are in the cache file.
    std::vector<char> Packed{};
    uint64_t PackedAt = 0;
    uint32_t PackedSize = 0;
  };
  void ReadCache(const std::filesystem::path& file, uint64_t settings);
  void WriteCache(uint64_t settings);
  bool WriteCacheTo(const std::filesystem::path& file, uint64_t settings);
  /// The entry's packed pixels, good until the next call; null when they can't be read.
  const char* ReadPacked(const Entry& entry);

  std::filesystem::path _cacheFile;
  float _scale;
  OrderedMap<std::string, Entry> _entries;
  std::ifstream _cache;
  std::vector<char> _packed;
};
