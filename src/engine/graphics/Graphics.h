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
  /// The drawing that stands for the game on the desktop; empty: the system's own.
  std::string Icon;
  /// Where rasterised art is kept between starts; empty: nowhere.
  std::filesystem::path CacheFolder;
};

/// The window and everything drawn in it. Without a display the same lists are made, and painted only when a
/// screenshot is wanted. A service of the engine: `engine.AddService<Graphics>(engine, options)`.
///
/// Teaches the resources sprites (by their path below "art" without extension) and fonts (by their name in
/// "settings/graphics.json", which also lists the drawing layers).
class Graphics : public EngineService {
 public:
  explicit Graphics(Engine& engine, GraphicsOptions options = {});
  ~Graphics() override;
  static Graphics& Current();
  static bool Exists();

  void ReadEvents() override;
  void OnDraw() override;

  /// Raised once a frame, after the world was submitted, with the list's space set to screen points (from the
  /// lower left). Canvases submit theirs here, with their sort order as the place's order.
  Signal<DrawList&> Drawing;

  /// For work that goes on from frame to frame and for which the player waits: a resting screen is drawn less
  /// often. Holds for a second.
  void Hurry();

  const DrawList& LastFrame() const { return _list; }

  /// The last frame as a picture.
  Image Screenshot() const;
  bool SaveScreenshot(const std::filesystem::path& file) const;

  /// A sprite from the bytes of a picture file; null when they aren't one.
  std::shared_ptr<Sprite> DecodeSprite(std::span<const char> bytes);

 private:
  friend class Renderer;
  struct Settings;

  std::shared_ptr<Sprite> LoadSprite(const std::string& name);
  std::shared_ptr<Font> LoadFont(const std::string& name);
  void Place(Sprite& sprite, const std::string& name);
  void RasteriseArt(float scale);
  VectorArt& ArtOf(const std::string& name);
  void FollowWindowSize();

  Engine& _engine;
  GraphicsOptions _options;
  std::unique_ptr<Settings> _settings;
  TexturePages _pages;
  std::unique_ptr<Window> _window;
  std::unique_ptr<VectorArt> _art;
  /// What only wide windows show, rasterised once one does; the names begin with "sides/".
  std::unique_ptr<VectorArt> _wideArt;
  /// Where each drawing that was ever asked for lies in the pages.
  OrderedMap<std::string, TexturePages::Place> _places;
  OrderedMap<std::string, std::weak_ptr<Sprite>> _sprites;
  TexturePages::Place _missing;
  /// Of the drawing that was read last, whose memory the next one takes.
  std::vector<uint32_t> _pixels;
  DrawList _list;
  float _pixelsPerPoint = 1;
  Vec2 _windowSize;
  int _framesAtSize = 0;
  /// In the order of their enabling; null where one was disabled since the last frame.
  std::vector<Renderer*> _renderers;
};
