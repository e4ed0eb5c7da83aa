#pragma once

#include <memory>
#include <string>

#include "engine/core/Geometry.h"
#include "engine/graphics/DrawList.h"

class Engine;
struct SDL_Renderer;
struct SDL_Texture;
struct SDL_Window;

/// The game's window: shows finished lists and tells the engine what the player does to it. Owned by
/// Graphics.
class Window {
 public:
  /// Throws when no window can be opened.
  Window(Engine& engine, const std::string& title);
  ~Window();

  /// Hands touches, keys, size, focus and closing to the engine. `window` null: only the wish to end the
  /// program.
  static void ReadEvents(Engine& engine, Window* window);
  Vec2 PixelSize() const;
  void Show(const DrawList& list);

 private:
  void Upload(Texture& texture);
  void ShowPainted(const DrawList& list);
  Vec2 ToPoint(Engine& engine, int x, int y) const;

  SDL_Window* _window = nullptr;
  SDL_Renderer* _renderer = nullptr;
  /// For machines whose renderer can't blend premultiplied colours: the picture is painted here.
  SDL_Texture* _painted = nullptr;
  Vec2 _paintedSize;
  bool _paintsItself = false;
  bool _waitsForScreen = false;
  uint64_t _lastShown = 0;
  /// Turns false before the renderer ends, which frees all its textures.
  std::shared_ptr<bool> _isOpen = std::make_shared<bool>(true);
};
