#pragma once

#include <memory>
#include <string>

#include "engine/core/Geometry.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/FramePace.h"
#include "engine/graphics/ImagePainter.h"

class Engine;
struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Window;

/// The size asked for, or as much of it as fits into the room that the desktop leaves, in its proportions.
Vec2 FitWindow(Vec2 size, Vec2 room);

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
  void SetIcon(const Image& picture);
  Vec2 PixelSize() const;
  void Show(const DrawList& list);
  /// The next frames follow at once, though little moves.
  void Hurry();
  /// The screen has lost what was shown last, or is of another size.
  bool IsPictureLost() const { return _isPictureLost; }

 private:
  void Upload(Texture& texture);
  void WaitForNextFrame(const DrawList& list);
  void ShowDrawn(const DrawList& list);
  void ShowPainted(const DrawList& list);
  Vec2 ToPoint(Engine& engine, int x, int y) const;

  void MakeRenderer();
  SDL_Window* _window = nullptr;
  /// Null without a graphics card: then the picture is painted here, and only what changed reaches the
  /// screen.
  SDL_Renderer* _renderer = nullptr;
  ImagePainter _painter{true};
  bool _isPictureLost = true;
  bool _needsPlace = false;
  bool _waitsForScreen = false;
  FramePace _pace;
  /// In milliseconds.
  const uint64_t _shortestFrame;
  uint64_t _lastShown = 0;
  /// Turns false before the renderer ends, which frees all its textures.
  std::shared_ptr<bool> _isOpen = std::make_shared<bool>(true);
};
