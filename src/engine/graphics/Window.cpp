#include "engine/graphics/Window.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <stdexcept>
#include <thread>

#include "engine/core/Engine.h"
#include "engine/graphics/DesktopScale.h"
#include "engine/platform/Input.h"
#include "framework/core/Log.h"

namespace {

const Logger logger("Window");

SDL_BlendMode PremultipliedBlending() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                    SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                    SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

bool IsPasteKey(const SDL_Keysym& key) {
  return (key.sym == SDLK_v && (key.mod & KMOD_CTRL)) || (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT));
}

/// Returns the clipboard's text as one line, since line breaks would confirm the input.
std::string CopiedText() {
  char* const copied = SDL_GetClipboardText();
  std::string text = copied ? copied : "";
  SDL_free(copied);
  std::ranges::replace_if(
      text, [](char byte) { return byte >= '\0' && byte < ' '; }, ' ');
  text.erase(text.find_last_not_of(' ') + 1);
  return text;
}

double SecondsSinceStart() {
  return static_cast<double>(SDL_GetPerformanceCounter()) /
         static_cast<double>(SDL_GetPerformanceFrequency());
}

/// Returns the window's position, and the requested size or the largest one that fits on the desktop.
SDL_Rect PlaceWindow(Vec2 size, float scale) {
  const auto titleBar = static_cast<int>(40 * scale);
  const auto width = static_cast<int>(size.X), height = static_cast<int>(size.Y);
  const SDL_Rect requested{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height};
  SDL_Rect screen{}, usable{};
  if (SDL_GetDisplayBounds(0, &screen) != 0 || SDL_GetDisplayUsableBounds(0, &usable) != 0) return requested;
  // If the screen has exactly the requested size, the window fills it.
  if (screen.w == width && screen.h == height) return requested;
  usable.y += titleBar;
  usable.h -= titleBar;
  const Vec2 fitting = FitWindow(size, {static_cast<float>(usable.w), static_cast<float>(usable.h)});
  const auto fittingWidth = static_cast<int>(fitting.X), fittingHeight = static_cast<int>(fitting.Y);
  return {usable.x + (usable.w - fittingWidth) / 2, usable.y + (usable.h - fittingHeight) / 2, fittingWidth,
          fittingHeight};
}

/// Centres the window including its frame. Some desktops apply the first position to the frame, which would
/// hide the lower end of the window.
void CenterWithFrame(SDL_Window* window) {
  SDL_Rect usable{};
  int top = 0, left = 0, bottom = 0, right = 0, width = 0, height = 0;
  if (SDL_GetDisplayUsableBounds(0, &usable) != 0) return;
  if (SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) != 0 || top == 0) return;
  SDL_GetWindowSize(window, &width, &height);
  SDL_SetWindowPosition(window, usable.x + left + (usable.w - left - width - right) / 2,
                        usable.y + top + std::max(0, usable.h - top - height - bottom) / 2);
}

/// Returns whether the renderer works without a graphics card. Such renderers redraw every pixel in each
/// frame.
bool IsSoftwareRenderer(const SDL_RendererInfo& information) {
  if (information.flags & SDL_RENDERER_SOFTWARE) return true;
  if (!std::string_view(information.name).starts_with("opengl")) return false;
  using GetText = const char* (*)(unsigned int);
  const auto getText = reinterpret_cast<GetText>(SDL_GL_GetProcAddress("glGetString"));
  constexpr unsigned int renderer = 0x1F01;
  const char* text = getText ? getText(renderer) : nullptr;
  const std::string_view name = text ? text : "";
  return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "swrast", "SwiftShader"},
                             [&](const char* each) { return name.find(each) != name.npos; });
}

/// Saves the game if the connection to the X server is lost. The X11 library ends the process in this case,
/// but calls an error handler first.
void SaveWhenTheDisplayIsLost() {
  if (std::string_view(SDL_GetCurrentVideoDriver()) != "x11") return;
  using Handler = int (*)(void* display);
  // Already loaded by SDL.
  void* library = SDL_LoadObject("libX11.so.6");
  const auto setHandler = reinterpret_cast<Handler (*)(Handler)>(
      library ? SDL_LoadFunction(library, "XSetIOErrorHandler") : nullptr);
  if (!setHandler) return;
  setHandler([](void*) -> int {
    logger.Warn("The display is gone");
    // Sends `Quitting` without running another frame.
    Engine::Current().Run(0);
    std::_Exit(EXIT_SUCCESS);
  });
}

}  // namespace

Vec2 FitWindow(Vec2 size, Vec2 room) {
  const float share = std::min({1.0f, room.X / size.X, room.Y / size.Y});
  return {std::floor(size.X * share), std::floor(size.Y * share)};
}

Window::Window(Engine& engine, const std::string& title)
    : _refresh(1.0 / std::max(1, engine.Options().TargetFrameRate)) {
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "1");
  // Name by which desktops group windows. Values set by the player take precedence.
  for (const char* system : {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"}) {
    SDL_setenv(system, "scoop-trail", 0);
  }
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
    throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
  // SDL falls back to this driver if no display is available; the game would then run invisibly.
  if (!SDL_getenv("SDL_VIDEODRIVER") && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
    const char* display = SDL_getenv("DISPLAY");
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    const std::string reason =
        display ? std::string("the display ") + display + " can't be reached" : "there is no display";
    throw std::runtime_error("No window can be opened: " + reason + ". --headless runs without one.");
  }
  SaveWhenTheDisplayIsLost();
  const float scale = DesktopScale();
  const SDL_Rect place = PlaceWindow(engine.ScreenSize() * scale, scale);
  engine.SetScreenSize({static_cast<float>(place.w), static_cast<float>(place.h)});
  _window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h,
                             SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!_window) throw std::runtime_error(std::string("No window can be opened: ") + SDL_GetError());
  SDL_SetWindowMinimumSize(_window, std::min(place.w, static_cast<int>(270 * scale)),
                           std::min(place.h, static_cast<int>(480 * scale)));
  _needsPlace = !SDL_WINDOWPOS_ISCENTERED(place.x);
  MakeRenderer();
  AdaptToScreen();
  if (!_renderer && !SDL_GetWindowSurface(_window)) {
    const std::string problem = std::string("Nothing can be drawn in the window: ") + SDL_GetError();
    SDL_DestroyWindow(_window);
    throw std::runtime_error(problem);
  }
}

void Window::MakeRenderer() {
  _renderer = SDL_CreateRenderer(_window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
  if (!_renderer) return;
  SDL_RendererInfo information{};
  SDL_GetRendererInfo(_renderer, &information);
  _waitsForScreen = information.flags & SDL_RENDERER_PRESENTVSYNC;
  if (!IsSoftwareRenderer(information) && SDL_SetRenderDrawBlendMode(_renderer, PremultipliedBlending()) == 0)
    return;
  SDL_DestroyRenderer(_renderer);
  _renderer = nullptr;
  _waitsForScreen = false;
  // Without this hint, the window's surface would use the rejected renderer again. Only set on X11, since
  // other drivers may need a renderer for the surface.
  if (std::string_view(SDL_GetCurrentVideoDriver()) == "x11") {
    SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  }
}

Window::~Window() {
  *_isOpen = false;
  if (_renderer) SDL_DestroyRenderer(_renderer);
  SDL_DestroyWindow(_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::AdaptToScreen() {
  if (!_waitsForScreen) return;
  SDL_DisplayMode screen{};
  SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window), &screen);
  const int rate = screen.refresh_rate > 0 ? screen.refresh_rate : 60;
  _refresh = 1.0 / rate;
  _refreshesPerFrame = FramePace::RefreshesPerFrame(rate);
}

void Window::KeepFullFrameRate() {
  _pace.Touch(SecondsSinceStart());
}

void Window::SetIcon(const Image& picture) {
  // The desktop expects straight alpha and blends the icon itself.
  std::vector<uint32_t> pixels = picture.Pixels;
  for (uint32_t& pixel : pixels) {
    const uint32_t alpha = pixel >> 24;
    const auto part = [&](int shift) {
      return alpha ? std::min(255u, (pixel >> shift & 255) * 255 / alpha) << shift : 0;
    };
    pixel = part(0) | part(8) | part(16) | alpha << 24;
  }
  SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), picture.Width, picture.Height, 32,
                                                         picture.Width * 4, SDL_PIXELFORMAT_RGBA32);
  if (!icon) return;
  SDL_SetWindowIcon(_window, icon);
  SDL_FreeSurface(icon);
}

Vec2 Window::ToPoint(Engine& engine, int x, int y) const {
  return {static_cast<float>(x), engine.ScreenSize().Y - static_cast<float>(y)};
}

void Window::ReadEvents(Engine& engine, Window* window) {
  Input& input = engine.GetInput();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) engine.Quit();
    if (!window) continue;
    if (event.type != SDL_MOUSEMOTION || (event.motion.state & SDL_BUTTON_LMASK)) window->KeepFullFrameRate();
    switch (event.type) {
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) break;
        input.PushTouch(0, event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::Began : TouchPhase::Ended,
                        window->ToPoint(engine, event.button.x, event.button.y));
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.state & SDL_BUTTON_LMASK) {
          input.PushTouch(0, TouchPhase::Moved, window->ToPoint(engine, event.motion.x, event.motion.y));
        }
        break;
      case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        input.PushWheel(window->ToPoint(engine, x, y), {event.wheel.preciseX, event.wheel.preciseY});
        break;
      }
      case SDL_TEXTINPUT:
        input.PushText(event.text.text);
        break;
      case SDL_KEYDOWN:
        if (event.key.keysym.sym == SDLK_BACKSPACE) input.PushText("\b");
        if (event.key.keysym.sym == SDLK_F1 && !event.key.repeat) input.PushToolsKey();
        if (event.key.keysym.sym == SDLK_RETURN || event.key.keysym.sym == SDLK_KP_ENTER)
          input.PushText("\n");
        if (event.key.keysym.sym == SDLK_TAB) input.PushText("\t");
        if (IsPasteKey(event.key.keysym)) input.PushText(CopiedText());
        break;
      case SDL_KEYUP:
        if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK) input.PushBack();
        break;
      case SDL_WINDOWEVENT:
        switch (event.window.event) {
          case SDL_WINDOWEVENT_EXPOSED:
            window->_isPictureLost = true;
            break;
          case SDL_WINDOWEVENT_SIZE_CHANGED:
            window->_isPictureLost = true;
            engine.SetScreenSize(
                {static_cast<float>(event.window.data1), static_cast<float>(event.window.data2)});
            break;
          case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            window->AdaptToScreen();
            break;
          case SDL_WINDOWEVENT_FOCUS_LOST:
          case SDL_WINDOWEVENT_MINIMIZED:
            engine.SetPaused(true);
            break;
          case SDL_WINDOWEVENT_FOCUS_GAINED:
          case SDL_WINDOWEVENT_RESTORED:
            engine.SetPaused(false);
            break;
        }
        break;
    }
  }
}

Vec2 Window::PixelSize() const {
  int width = 0, height = 0;
  if (_renderer) {
    SDL_GetRendererOutputSize(_renderer, &width, &height);
  } else if (const SDL_Surface* surface = SDL_GetWindowSurface(_window)) {
    // Not the window's size in pixels: under Wayland the surface has the unscaled size, and SDL enlarges it.
    width = surface->w;
    height = surface->h;
  }
  return {static_cast<float>(width), static_cast<float>(height)};
}

void Window::Upload(Texture& texture) {
  if (!texture.DeviceCopy) {
    SDL_Texture* copy = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                          texture.Width(), texture.Height());
    if (!copy) return;
    SDL_SetTextureBlendMode(copy, PremultipliedBlending());
    texture.DeviceCopy = std::shared_ptr<void>(copy, [isOpen = _isOpen](void* made) {
      if (*isOpen) SDL_DestroyTexture(static_cast<SDL_Texture*>(made));
    });
  }
  const Texture::Area changes = texture.TakeChanges();
  if (changes.IsEmpty()) return;
  const SDL_Rect area{changes.Left, changes.Top, changes.Right - changes.Left, changes.Bottom - changes.Top};
  SDL_UpdateTexture(static_cast<SDL_Texture*>(texture.DeviceCopy.get()), &area,
                    texture.Pixels() + static_cast<size_t>(area.y) * texture.Width() + area.x,
                    texture.Width() * 4);
}

void Window::Show(const DrawList& list) {
  if (std::exchange(_needsPlace, false)) CenterWithFrame(_window);
  const double interval = _pace.Choose(list, SecondsSinceStart());
  const int frames = FramePace::CountFrames(interval, _refreshesPerFrame * _refresh);
  if (_renderer) {
    _isPictureLost = false;
    ShowDrawn(list, frames);
  } else {
    ShowPainted(list);
    _lastShown = SecondsSinceStart();
  }
  WaitForNextFrame(frames);
}

void Window::WaitForLastPicture() const {
  const double pause = _nextPicture - SecondsSinceStart();
  if (pause > 0) std::this_thread::sleep_for(std::chrono::duration<double>(pause));
}

void Window::WaitForNextFrame(int frames) {
  int refreshes = _refreshesPerFrame;
  // The last part of the time is left for the next frame's work.
  const double end = _lastShown + (frames - 1) * refreshes * _refresh;
  // A negative timeout would wait without end.
  const int pause = std::max(0, static_cast<int>((end - SecondsSinceStart()) * 1000));
  // Any event ends the wait, and the next picture is shown as soon as possible.
  const bool isInterrupted = frames > 1 && SDL_WaitEventTimeout(nullptr, pause);
  if (!isInterrupted) refreshes *= frames;
  // A picture is shown at the refresh after its submission, so the middle between two refreshes is safe.
  _nextPicture = _lastShown + refreshes * _refresh - (_waitsForScreen ? _refresh / 2 : 0);
}

void Window::ShowDrawn(const DrawList& list, int frames) {
  Draw(list);
  WaitForLastPicture();
  SDL_RenderPresent(_renderer);
  _lastShown = SecondsSinceStart();
  if (frames > 1) {
    // After a pause, presenting returns at once, half a refresh before the picture is shown.
    if (_waitsForScreen) _lastShown = std::max(_lastShown, _nextPicture + _refresh / 2);
    return;
  }
  // Present the picture at each of its refreshes: presenting blocks only if the last refresh had a new
  // picture, and without blocking, the frames would drift against the refreshes and last one more or one
  // less.
  for (int i = 1; i < _refreshesPerFrame; ++i) {
    Draw(list);
    SDL_RenderPresent(_renderer);
  }
}

void Window::Draw(const DrawList& list) {
  const Color back = list.Background();
  SDL_SetRenderDrawColor(_renderer, static_cast<uint8_t>(back.R * 255 + 0.5f),
                         static_cast<uint8_t>(back.G * 255 + 0.5f), static_cast<uint8_t>(back.B * 255 + 0.5f),
                         255);
  SDL_RenderClear(_renderer);
  const auto vertices = list.Vertices();
  constexpr int stride = sizeof(DrawList::PixelVertex);
  for (const DrawList::Batch& batch : list.Batches()) {
    if (batch.Page) Upload(*batch.Page);
    SDL_RenderGeometryRaw(_renderer,
                          batch.Page ? static_cast<SDL_Texture*>(batch.Page->DeviceCopy.get()) : nullptr,
                          &vertices[0].X, stride, reinterpret_cast<const SDL_Color*>(&vertices[0].R), stride,
                          &vertices[0].U, stride, static_cast<int>(vertices.size()),
                          list.Indices().data() + batch.FirstIndex, static_cast<int>(batch.IndexCount), 4);
  }
}

void Window::ShowPainted(const DrawList& list) {
  std::vector<Texture::Area> changes = _painter.Paint(list);
  WaitForLastPicture();
  const Image& picture = _painter.Picture();
  SDL_Surface* surface = SDL_GetWindowSurface(_window);
  // Happens while the window is being resized. The next frame is drawn completely.
  if (!surface || surface->w != picture.Width || surface->h != picture.Height) {
    _isPictureLost = true;
    return;
  }
  if (std::exchange(_isPictureLost, false)) changes = {{0, 0, picture.Width, picture.Height}};
  if (changes.empty()) return;
  std::vector<SDL_Rect> areas;
  for (const Texture::Area& change : changes) {
    const SDL_Rect& area = areas.emplace_back(
        SDL_Rect{change.Left, change.Top, change.Right - change.Left, change.Bottom - change.Top});
    SDL_ConvertPixels(area.w, area.h, SDL_PIXELFORMAT_RGBA32,
                      picture.Pixels.data() + static_cast<size_t>(area.y) * picture.Width + area.x,
                      picture.Width * 4, surface->format->format,
                      static_cast<uint8_t*>(surface->pixels) +
                          static_cast<ptrdiff_t>(area.y) * surface->pitch +
                          static_cast<ptrdiff_t>(area.x) * surface->format->BytesPerPixel,
                      surface->pitch);
  }
  SDL_UpdateWindowSurfaceRects(_window, areas.data(), static_cast<int>(areas.size()));
}
