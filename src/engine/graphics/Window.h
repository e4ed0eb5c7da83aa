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

/// Returns the size, reduced proportionally if it doesn't fit into the available space.
Vec2 FitWindow(Vec2 size, Vec2 room);

/// The game's window: shows draw lists and passes the player's input to the engine. Owned by Graphics.
class Window {
 public:
  /// Throws if no window can be opened.
  Window(Engine& engine, const std::string& title);
  ~Window();

  /// Passes touches, keys, size, focus and close requests to the engine. With a null window, only quit
  /// requests are read.
  static void ReadEvents(Engine& engine, Window* window);
  void SetIcon(const Image& picture);
  Vec2 PixelSize() const;
  void Show(const DrawList& list);
  /// Uses the full frame rate for a while, even if little moves.
  void KeepFullFrameRate();
  /// True if the window must be drawn again, for example after a change of its size.
  bool IsPictureLost() const { return _isPictureLost; }

 private:
  void Upload(Texture& texture);
  /// Waits until the last picture has been shown for its whole time.
  void WaitForLastPicture() const;
  /// frames: how long the picture is shown, in frames at the full rate. Waits if that is more than one.
  void WaitForNextFrame(int frames);
  void ShowDrawn(const DrawList& list, int frames);
  void Draw(const DrawList& list);
  void ShowPainted(const DrawList& list);
  Vec2 ToPoint(Engine& engine, int x, int y) const;

  void MakeRenderer();
  /// Adapts the frame time to the screen's refresh rate. Call it when the window moves to another screen.
  void AdaptToScreen();
  SDL_Window* _window = nullptr;
  /// Null if no graphics card can be used. `_painter` then renders the frames, and only changed areas are
  /// copied to the window.
  SDL_Renderer* _renderer = nullptr;
  ImagePainter _painter{true};
  bool _isPictureLost = true;
  bool _needsPlace = false;
  bool _waitsForScreen = false;
  FramePace _pace;
  /// Time between two refreshes of the screen, in seconds. Without `_waitsForScreen`: time of a frame.
  double _refresh;
  int _refreshesPerFrame = 1;
  // In seconds since the start. `_nextPicture` is the earliest time for presenting the next picture.
  double _lastShown = 0;
  double _nextPicture = 0;
  /// Becomes false before the renderer is destroyed. Destroying it also frees its textures, which then
  /// mustn't be freed again.
  std::shared_ptr<bool> _isOpen = std::make_shared<bool>(true);
};
