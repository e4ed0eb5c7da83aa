#pragma once

#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/art/Image.h"
#include "engine/core/EngineService.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/TexturePages.h"
#include "framework/core/OrderedMap.h"
#include "framework/core/Signal.h"

class Engine;
class Font;
class Renderer;
class Sprite;
class VectorArt;
class Window;

struct GraphicsOptions {
  std::string Title = "Game";
  /// Drawing used as the window's icon. Empty: the system's default.
  std::string Icon;
  /// Cache of rasterised art. Empty: no cache.
  std::filesystem::path CacheFolder;
};

/// The window and its contents. In headless mode it creates the same draw lists, but renders them only for
/// screenshots. A service of the engine: `engine.AddService<Graphics>(engine, options)`.
/// Adds two kinds of resources: sprites (name: path below "art" or "wide-art" without extension) and fonts
/// (name: in "settings/graphics.json", which also lists the layers).
class Graphics : public EngineService {
 public:
  explicit Graphics(Engine& engine, GraphicsOptions options = {});
  ~Graphics() override;
  static Graphics& Current();
  static bool Exists();

  void ReadEvents() override;
  void OnDraw() override;

  /// Sent once a frame, after the world was drawn, so that canvases can add their contents. The list takes
  /// screen coordinates, from the lower left.
  Signal<DrawList&> Drawing;

  /// Keeps the full frame rate for a second. For work that is spread over frames while the player waits.
  void KeepFullFrameRate();

  const DrawList& LastFrame() const { return _list; }

  /// Returns the last frame.
  Image Screenshot() const;
  bool SaveScreenshot(const std::filesystem::path& file) const;

  /// Returns null if the bytes aren't a valid PNG file.
  std::shared_ptr<Sprite> DecodeSprite(std::span<const char> bytes);

 private:
  friend class Renderer;
  struct Settings;

  std::shared_ptr<Sprite> LoadSprite(const std::string& name);
  std::shared_ptr<Font> LoadFont(const std::string& name);
  void Place(Sprite& sprite, const std::string& name);
  /// Adds the chequerboard that replaces invalid drawings.
  void AddMissing();
  void RasteriseArt(float scale);
  VectorArt& ArtOf(const std::string& name);
  void FollowWindowSize();

  Engine& _engine;
  GraphicsOptions _options;
  std::unique_ptr<Settings> _settings;
  TexturePages _pages;
  std::unique_ptr<Window> _window;
  std::unique_ptr<VectorArt> _art;
  /// Drawings that only wide windows show, rasterised on demand. Their names start with "sides/".
  std::unique_ptr<VectorArt> _wideArt;
  /// Position in the texture pages of each drawing used so far.
  OrderedMap<std::string, TexturePages::Place> _places;
  OrderedMap<std::string, std::weak_ptr<Sprite>> _sprites;
  TexturePages::Place _missing;
  /// Pixels of the last drawing, whose memory is reused for the next one.
  std::vector<uint32_t> _pixels;
  DrawList _list;
  float _pixelsPerPoint = 1;
  Vec2 _windowSize;
  int _framesAtSize = 0;
  /// In the order of their activation. Renderers that were deactivated since the last frame are replaced by
  /// null.
  std::vector<Renderer*> _renderers;
};
