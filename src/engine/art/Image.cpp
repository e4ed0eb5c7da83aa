/*
 * Converts between PNG data and premultiplied pixels with SDL_image. PNG stores straight alpha, so
 * decoding multiplies the colours by alpha and encoding divides them again.
 */
#include "engine/art/Image.h"

#include <algorithm>
#include <fstream>

#include <SDL_image.h>

#include "engine/art/PngFault.h"

std::optional<Image> Image::Decode(std::span<const char> bytes) {
  SDL_RWops* source = !FindPngFault(bytes).empty()
                          ? nullptr
                          : SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  // The 1 makes SDL_image close the source, also on failure.
  SDL_Surface* loaded = source ? IMG_Load_RW(source, 1) : nullptr;
  if (!loaded) return std::nullopt;
  SDL_Surface* surface = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(loaded);
  if (!surface) return std::nullopt;
  Image image{surface->w, surface->h, {}};
  image.Pixels.resize(static_cast<size_t>(image.Width) * image.Height);
  for (int row = 0; row < image.Height; ++row) {
    // Rows of a surface can be padded, so each one is located by the pitch instead of the width.
    const uint8_t* from =
        static_cast<const uint8_t*>(surface->pixels) + static_cast<size_t>(row) * surface->pitch;
    uint8_t* to = reinterpret_cast<uint8_t*>(&image.Pixels[static_cast<size_t>(row) * image.Width]);
    for (int i = 0; i < image.Width; ++i, from += 4, to += 4) {
      // Adding 127 rounds to the nearest value: 100 at alpha 130 becomes 51, not 50.
      for (int part = 0; part < 3; ++part)
        to[part] = static_cast<uint8_t>((from[part] * from[3] + 127) / 255);
      to[3] = from[3];
    }
  }
  SDL_FreeSurface(surface);
  return image;
}

std::vector<uint8_t> Image::ToPng() const {
  std::vector<uint32_t> straight = Pixels;
  for (uint32_t& pixel : straight) {
    uint8_t* parts = reinterpret_cast<uint8_t*>(&pixel);
    // Opaque pixels need no change, and alpha 0 would divide by zero.
    if (parts[3] == 0 || parts[3] == 255) continue;
    for (int part = 0; part < 3; ++part)
      parts[part] = static_cast<uint8_t>(std::min(255, parts[part] * 255 / parts[3]));
  }
  // The surface uses the memory of `straight` without copying it, so the vector must live until
  // the surface is freed.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(straight.data(), Width, Height, 32, Width * 4,
                                                            SDL_PIXELFORMAT_RGBA32);
  if (!surface) return {};
  // Pixels that can't be compressed make the file slightly longer than the image.
  const size_t longest = Pixels.size() * 4 / 50 * 51 + static_cast<size_t>(Height) + 4096;
  std::vector<uint8_t> png(longest);
  SDL_RWops* target = SDL_RWFromMem(png.data(), static_cast<int>(longest));
  // The 0 keeps the target open, since its position afterwards is the length of the file.
  const bool isSaved = IMG_SavePNG_RW(surface, target, 0) == 0;
  png.resize(isSaved ? static_cast<size_t>(SDL_RWtell(target)) : 0);
  SDL_RWclose(target);
  SDL_FreeSurface(surface);
  return png;
}

bool Image::SavePng(const std::filesystem::path& file) const {
  const std::vector<uint8_t> png = ToPng();
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(png.data()), std::ssize(png));
  // Closing first flushes the data, so that a full disk is noticed below.
  stream.close();
  return !png.empty() && stream.good();
}
