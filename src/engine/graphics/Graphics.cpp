/*
 * Connects the engine with the window: loads sprites and fonts as resources and turns each frame
 * into a draw list. OnDraw follows the window's size, lets the active renderers and the listeners
 * of Drawing fill the list, finishes it and shows it. Sprites share texture pages through
 * `_places`, which remembers where each drawing lies. When the scale changes, RasteriseArt empties
 * pages and places and fills the living sprites in again. The constructor's order matters:
 * settings, window, scale, art, then the resource kinds that use them.
 */
#include "engine/graphics/Graphics.h"

#include "engine/art/VectorArt.h"
#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/ImagePainter.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/TextRenderer.h"
#include "engine/graphics/Trail.h"
#include "engine/graphics/Window.h"
#include "engine/resources/Resources.h"
#include "framework/core/Json.h"
#include "framework/core/Log.h"

namespace {

const Logger logger("Graphics");
Graphics* currentGraphics = nullptr;

/// Size for which art is designed. In larger windows it is rasterised at a higher resolution.
constexpr Vec2 DesignSize{540, 960};
/// Shortest side of the smaller copies of a picture, in pixels.
constexpr int SmallestPage = 16;

std::shared_ptr<Texture> MakeTexture(const Image& image) {
  auto texture = Texture::Make(image.Width, image.Height);
  texture->Write(0, 0, image.Width, image.Height, image.Pixels.data(), image.Width);
  return texture;
}

/// Averages each block of 2 by 2 pixels.
Image HalfSize(const Image& image) {
  // Odd sizes are rounded down, so the last column or row is dropped: 5 by 3 pixels become 2 by 1.
  Image half{image.Width / 2, image.Height / 2, {}};
  half.Pixels.reserve(static_cast<size_t>(half.Width) * half.Height);
  for (int y = 0; y < half.Height; ++y) {
    for (int x = 0; x < half.Width; ++x) {
      const uint32_t* block = &image.Pixels[static_cast<size_t>(2 * y) * image.Width + 2 * x];
      uint32_t pixel = 0;
      for (int shift = 0; shift < 32; shift += 8) {
        // Starts at 2 so that the division by 4 rounds to the nearest value: channels 1, 1, 1 and
        // 0 give 5 / 4 = 1 instead of 0.
        uint32_t sum = 2;
        for (const uint32_t each : {block[0], block[1], block[image.Width], block[image.Width + 1]})
          sum += each >> shift & 255;
        pixel |= sum / 4 << shift;
      }
      half.Pixels.push_back(pixel);
    }
  }
  return half;
}

}  // namespace

/// Contents of "settings/graphics.json" in the data folder.
struct Graphics::Settings : Describable {
  /// From back to front.
  std::vector<std::string> Layers{"Default"};
  /// Searched in this order. Relative paths refer to the data folder.
  std::vector<std::string> FontFolders{"fonts", "/usr/share/fonts/truetype"};
  /// Files of each font in order of preference. Later ones provide letters missing in the first one.
  OrderedMap<std::string, std::vector<std::string>> Fonts;

  void Describe(Fields& fields) override {
    fields("Layers", Layers);
    fields("FontFolders", FontFolders);
    fields("Fonts", Fonts);
  }
};

Graphics::Graphics(Engine& engine, GraphicsOptions options)
    : _engine(engine), _options(std::move(options)), _settings(std::make_unique<Settings>()) {
  if (const auto text = engine.GetResources().LoadText("settings/graphics")) {
    try {
      const AnyValue data = ParseJson(*text);
      JsonReader(data).Visit(*_settings);
    } catch (const std::exception& error) {
      logger.Error("settings/graphics.json: {0}", error.what());
      // Reading may have failed halfway, so the partly filled settings are replaced by the
      // defaults.
      _settings = std::make_unique<Settings>();
    }
  }
  DrawList::SetLayers(_settings->Layers);

  if (!engine.Options().IsHeadless) _window = std::make_unique<Window>(engine, _options.Title);
  FollowWindowSize();
  const Vec2 pixels = engine.ScreenSize() * _pixelsPerPoint;
  // The smaller ratio counts: 1080 by 2400 pixels give min(2, 2.5) = 2.
  RasteriseArt(std::min(pixels.X / DesignSize.X, pixels.Y / DesignSize.Y));

  if (const auto icon = _window && !_options.Icon.empty() ? _art->Read(_options.Icon) : std::nullopt)
    _window->SetIcon(icon->Picture);

  // RasteriseArt returned before its own call of AddMissing, because no drawing had a place yet.
  AddMissing();
  Resources& resources = engine.GetResources();
  resources.AddKind<Sprite>("sprite", [this](const std::string& name) { return LoadSprite(name); });
  resources.AddKind<Font>("font", [this](const std::string& name) { return LoadFont(name); });
  ComponentClasses& classes = engine.GetClasses();
  classes.Add<Camera>();
  classes.Add<SpriteRenderer>();
  classes.Add<MeshRenderer>();
  classes.Add<ParticleSystem>();
  classes.Add<TextRenderer>();
  classes.Add<Trail>();
  currentGraphics = this;
}

Graphics::~Graphics() {
  currentGraphics = nullptr;
}

Graphics& Graphics::Current() {
  if (!currentGraphics) throw std::logic_error("the engine has no graphics");
  return *currentGraphics;
}
bool Graphics::Exists() {
  return currentGraphics != nullptr;
}

void Graphics::AddMissing() {
  std::vector<uint32_t> checks(64 * 64);
  // Bit 4 of the index changes every 16 columns and bit 10 every 16 rows of 64 pixels, so the
  // squares are 16 pixels wide and high.
  for (size_t i = 0; i < checks.size(); ++i)
    checks[i] = ((i >> 4) + (i >> 10)) % 2 ? 0xffff00ffu : 0xff402040u;
  _missing = _pages.Add(64, 64, checks.data());
}

// Scales become multiples of 0.5 from 0.5 to 4, rounded up unless they are barely above a step:
// 1.02 gives 1, but 1.03 gives 1.5.
void Graphics::RasteriseArt(float scale) {
  // Rounded, so that small changes of the window's size don't rasterise everything again.
  scale = std::clamp(std::ceil(scale * 2 - 0.05f) / 2, 0.5f, 4.0f);
  if (_art && _art->Scale() == scale) return;
  _art = std::make_unique<VectorArt>(std::filesystem::path(_engine.Options().DataFolder) / "art",
                                     _options.CacheFolder, scale);
  _wideArt.reset();
  if (_places.empty()) return;
  // Place must not find the old positions, because their pages are removed next.
  _places.Clear();
  _pages.Clear();
  // The old chequerboard went with the pages, and Place needs it below for broken drawings.
  AddMissing();
  // The same Sprite objects get new pages and coordinates, so code that holds them needn't notice.
  // Sprites that nobody holds any more are skipped.
  for (const auto& [name, held] : _sprites) {
    if (const auto sprite = held.lock()) Place(*sprite, name);
  }
}

VectorArt& Graphics::ArtOf(const std::string& name) {
  if (!name.starts_with("sides/")) return *_art;
  if (!_wideArt) {
    // An empty path must stay empty to mean no cache. Joined with "wide" it would become a folder
    // relative to the working directory.
    const std::filesystem::path cache = _options.CacheFolder;
    _wideArt = std::make_unique<VectorArt>(std::filesystem::path(_engine.Options().DataFolder) / "wide-art",
                                           cache.empty() ? cache : cache / "wide", _art->Scale());
  }
  return *_wideArt;
}

void Graphics::FollowWindowSize() {
  const Vec2 pixels = _window ? _window->PixelSize() : _engine.ScreenSize();
  if (pixels != _windowSize) _framesAtSize = 0;
  _windowSize = pixels;
  const float points = _engine.ScreenSize().X;
  // Without a window both sizes are equal and the factor is 1. A size of 0 keeps the previous
  // factor, which also avoids a division by zero.
  if (points > 0 && pixels.X > 0) _pixelsPerPoint = pixels.X / points;
}

void Graphics::Place(Sprite& sprite, const std::string& name) {
  TexturePages::Place* place = _places.Find(name);
  if (!place) {
    // Lends the buffer of the previous drawing to the reader. It is taken back below, after the
    // pages have received the pixels.
    auto art = ArtOf(name).Read(name, std::move(_pixels));
    const bool isBroken = !art || !art->Problem.empty();
    // Broken drawings get an entry too, so they aren't read again for each sprite.
    place = &_places[name];
    *place =
        isBroken ? _missing : _pages.Add(art->Picture.Width, art->Picture.Height, art->Picture.Pixels.data());
    if (art) _pixels = std::move(art->Picture.Pixels);
  }
  sprite.Page = place->Page;
  sprite.U0 = place->Left;
  sprite.V0 = place->Top;
  sprite.U1 = place->Right;
  sprite.V1 = place->Bottom;
}

std::shared_ptr<Sprite> Graphics::LoadSprite(const std::string& name) {
  // An unknown name gives no sprite, while a known but invalid drawing gives a chequerboard of 64
  // by 64.
  const RasterisedArt* form = ArtOf(name).Find(name);
  if (!form) return nullptr;
  auto sprite = std::make_shared<Sprite>();
  if (form->Problem.empty()) {
    sprite->Width = form->Width;
    sprite->Height = form->Height;
    sprite->PivotX = form->PivotX;
    sprite->PivotY = form->PivotY;
    sprite->Border = {form->BorderLeft, form->BorderTop, form->BorderRight, form->BorderBottom};
  } else {
    sprite->Width = sprite->Height = 64;
  }
  Place(*sprite, name);
  // Held weakly, so that RasteriseArt can update the sprite without keeping it alive.
  _sprites.Set(name, sprite);
  return sprite;
}

std::shared_ptr<Sprite> Graphics::DecodeSprite(std::span<const char> bytes) {
  const auto image = Image::Decode(bytes);
  if (!image) return nullptr;
  auto sprite = std::make_shared<Sprite>();
  sprite->Page = MakeTexture(*image);
  // A picture of 100 by 40 pixels gets one copy of 50 by 20. The next, 25 by 10, is below
  // SmallestPage.
  for (Image smaller = HalfSize(*image); std::min(smaller.Width, smaller.Height) >= SmallestPage;
       smaller = HalfSize(smaller)) {
    sprite->SmallerPages.push_back(MakeTexture(smaller));
  }
  sprite->U1 = sprite->V1 = 1;
  sprite->Width = static_cast<float>(image->Width);
  sprite->Height = static_cast<float>(image->Height);
  return sprite;
}

std::shared_ptr<Font> Graphics::LoadFont(const std::string& name) {
  const auto* wanted = _settings->Fonts.Find(name);
  if (!wanted) return nullptr;
  std::vector<std::string> files;
  for (const std::string& file : *wanted) {
    // Only the first folder that has the file counts. Files found nowhere are left out.
    for (const std::string& folder : _settings->FontFolders) {
      // If the folder is absolute, operator/ ignores the data folder.
      const auto path = std::filesystem::path(_engine.Options().DataFolder) / folder / file;
      if (std::filesystem::exists(path)) {
        files.push_back(path.string());
        break;
      }
    }
  }
  auto font = std::make_shared<Font>(std::move(files), _pages);
  if (!font->IsUsable()) logger.Error("None of the files of the font \"{0}\" is installed", name);
  return font;
}

void Graphics::ReadEvents() {
  Window::ReadEvents(_engine, _window.get());
  // No frames run while the game is paused, so the window is redrawn here if its contents were lost.
  if (_window && _engine.IsPaused() && _window->IsPictureLost()) OnDraw();
}

void Graphics::OnDraw() {
  FollowWindowSize();
  const Vec2 points = _engine.ScreenSize();
  const Vec2 pixels = points * _pixelsPerPoint;
  // Waits until resizing has stopped.
  if (++_framesAtSize == 30) RasteriseArt(std::min(pixels.X / DesignSize.X, pixels.Y / DesignSize.Y));

  const Camera* camera = Camera::Main();
  _list.Begin(static_cast<int>(std::lround(pixels.X)), static_cast<int>(std::lround(pixels.Y)),
              camera ? camera->Background : Color{0, 0, 0, 1});
  // Flips the y axis. With 2 pixels per point and a height of 1920, the point (10, 0) becomes the
  // pixel (20, 1920).
  const Affine screenToPixels{_pixelsPerPoint, 0, 0, -_pixelsPerPoint, 0, pixels.Y};
  std::erase(_renderers, nullptr);
  // Without a camera the world is left out, but Drawing is still sent.
  if (camera) {
    _list.SetSpace(screenToPixels * camera->WorldToScreen());
    for (Renderer* renderer : _renderers) renderer->Draw(_list);
  }
  // The list may still have the camera's space, while the listeners draw in screen coordinates.
  _list.SetSpace(screenToPixels);
  Drawing(_list);
  // Sorts the triangles, so it must come after the last submission and before Show.
  _list.Finish();
  if (_window) _window->Show(_list);
}

void Graphics::KeepFullFrameRate() {
  if (_window) _window->KeepFullFrameRate();
}

Image Graphics::Screenshot() const {
  // Paints on the CPU from the kept list, so it needs no window.
  return PaintImage(_list);
}
bool Graphics::SaveScreenshot(const std::filesystem::path& file) const {
  return Screenshot().SavePng(file);
}
