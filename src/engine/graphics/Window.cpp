#include "engine/graphics/Window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/core/Engine.h"
#include "engine/graphics/ImagePainter.h"
#include "engine/platform/Input.h"

namespace {

SDL_BlendMode Premultiplied() {
  return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA,
                                    SDL_BLENDOPERATION_ADD, SDL_BLENDFACTOR_ONE,
                                    SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

}  // namespace

Window::Window(Engine& engine, const std::string& title) {
  SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
  const Vec2 size = engine.ScreenSize();
  _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                             static_cast<int>(size.X), static_cast<int>(size.Y),
                             SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
  if (!_window) throw std::runtime_error(SDL_GetError());
  SDL_SetWindowMinimumSize(_window, 270, 480);
  _renderer = SDL_CreateRenderer(_window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC);
  if (!_renderer) _renderer = SDL_CreateRenderer(_window, -1, 0);
  if (!_renderer) {
    const std::string problem = SDL_GetError();
    SDL_DestroyWindow(_window);
    throw std::runtime_error(problem);
  }
  SDL_RendererInfo information{};
  SDL_GetRendererInfo(_renderer, &information);
  _waitsForScreen = information.flags & SDL_RENDERER_PRESENTVSYNC;
  _paintsItself = (information.flags & SDL_RENDERER_SOFTWARE) ||
                  SDL_SetRenderDrawBlendMode(_renderer, Premultiplied()) != 0;
}

Window::~Window() {
  *_isOpen = false;
  SDL_DestroyRenderer(_renderer);
  SDL_DestroyWindow(_window);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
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
      case SDL_TEXTINPUT:
        input.PushText(event.text.text);
        break;
      case SDL_KEYDOWN:
        if (event.key.keysym.sym == SDLK_BACKSPACE) input.PushText("\b");
        if (event.key.keysym.sym == SDLK_RETURN || event.key.keysym.sym == SDLK_KP_ENTER)
          input.PushText("\n");
        break;
      case SDL_KEYUP:
        if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK) input.PushBack();
        break;
      case SDL_WINDOWEVENT:
        switch (event.window.event) {
          case SDL_WINDOWEVENT_SIZE_CHANGED:
            engine.SetScreenSize(
                {static_cast<float>(event.window.data1), static_cast<float>(event.window.data2)});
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
  SDL_GetRendererOutputSize(_renderer, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

void Window::Upload(Texture& texture) {
  if (!texture.DeviceCopy) {
    SDL_Texture* copy = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC,
                                          texture.Width(), texture.Height());
    if (!copy) return;
    SDL_SetTextureBlendMode(copy, Premultiplied());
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
  if (_paintsItself) {
    ShowPainted(list);
  } else {
    const Color back = list.Background();
    SDL_SetRenderDrawColor(_renderer, static_cast<uint8_t>(back.R * 255 + 0.5f),
                           static_cast<uint8_t>(back.G * 255 + 0.5f),
                           static_cast<uint8_t>(back.B * 255 + 0.5f), 255);
    SDL_RenderClear(_renderer);
    const auto vertices = list.Vertices();
    constexpr int stride = sizeof(DrawList::PixelVertex);
    for (const DrawList::Batch& batch : list.Batches()) {
      if (batch.Page) Upload(*batch.Page);
      SDL_RenderGeometryRaw(_renderer,
                            batch.Page ? static_cast<SDL_Texture*>(batch.Page->DeviceCopy.get()) : nullptr,
                            &vertices[0].X, stride, reinterpret_cast<const SDL_Color*>(&vertices[0].R),
                            stride, &vertices[0].U, stride, static_cast<int>(vertices.size()),
                            list.Indices().data() + batch.FirstIndex, static_cast<int>(batch.IndexCount), 4);
    }
  }
  SDL_RenderPresent(_renderer);
  if (!_waitsForScreen) {
    const uint64_t now = SDL_GetTicks64(), due = _lastShown + 16;
    if (now < due) SDL_Delay(static_cast<uint32_t>(due - now));
    _lastShown = SDL_GetTicks64();
  }
}

void Window::ShowPainted(const DrawList& list) {
  const Image image = PaintImage(list);
  const Vec2 size{static_cast<float>(image.Width), static_cast<float>(image.Height)};
  if (!_painted || _paintedSize != size) {
    if (_painted) SDL_DestroyTexture(_painted);
    _painted = SDL_CreateTexture(_renderer, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STREAMING, image.Width,
                                 image.Height);
    _paintedSize = size;
  }
  if (!_painted) return;
  SDL_UpdateTexture(_painted, nullptr, image.Pixels.data(), image.Width * 4);
  SDL_SetTextureBlendMode(_painted, SDL_BLENDMODE_NONE);
  SDL_RenderCopy(_renderer, _painted, nullptr, nullptr);
}
