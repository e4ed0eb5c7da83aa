#include "engine/video/VideoPlayer.h"

#include <vpx/vp8dx.h>
#include <vpx/vpx_decoder.h>

#include <cstring>

#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Texture.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/OutsideName.h"

namespace {

const Logger logger("VideoPlayer");
constexpr size_t FileHeader = 32, FrameHeader = 12;

/// Converts limited-range YUV to RGBA.
uint32_t ToPixel(int luma, int blue, int red) {
  const int y = 298 * (luma - 16) + 128, u = blue - 128, v = red - 128;
  const auto part = [](int value) { return static_cast<uint32_t>(std::clamp(value >> 8, 0, 255)); };
  return part(y + 409 * v) | part(y - 100 * u - 208 * v) << 8 | part(y + 516 * u) << 16 | 0xff000000u;
}

}  // namespace

/// Decodes the frames of a file in order. Truncated or invalid data ends the video.
class VideoPlayer::Decoder {
 public:
  explicit Decoder(std::shared_ptr<VideoClip> film) : _film(std::move(film)) {
    const std::string& bytes = _film->Bytes;
    if (bytes.size() < FileHeader || !bytes.starts_with("DKIF") || bytes.compare(8, 4, "VP90") != 0) {
      logger.Error("{} is no film", _film->ResourceName);
      return;
    }
    const auto perSecond = Read<uint32_t>(16), step = Read<uint32_t>(20);
    if (perSecond > 0) _secondsPerTick = static_cast<double>(step) / perSecond;
    _isOpen = vpx_codec_dec_init(&_codec, vpx_codec_vp9_dx(), nullptr, 0) == VPX_CODEC_OK;
  }
  Decoder(const Decoder&) = delete;
  ~Decoder() {
    if (_isOpen) vpx_codec_destroy(&_codec);
  }

  /// Decodes all frames up to this time and writes the last one to the texture. Returns false after the end.
  bool MoveTo(double time, std::shared_ptr<Texture>& picture) {
    if (!_isOpen) return false;
    const std::string& bytes = _film->Bytes;
    const vpx_image_t* shown = nullptr;
    bool hasEnded = false;
    while (!hasEnded) {
      const size_t start = _place + FrameHeader;
      hasEnded = start > bytes.size() || Read<uint32_t>(_place) > bytes.size() - start;
      if (hasEnded || static_cast<double>(Read<uint64_t>(_place + 4)) * _secondsPerTick > time) break;
      const auto size = Read<uint32_t>(_place);
      const auto* data = reinterpret_cast<const uint8_t*>(bytes.data()) + start;
      hasEnded = vpx_codec_decode(&_codec, data, size, nullptr, 0) != VPX_CODEC_OK;
      if (hasEnded) logger.Error("{}: {}", _film->ResourceName, vpx_codec_error(&_codec));
      vpx_codec_iter_t next = nullptr;
      while (const vpx_image_t* image = vpx_codec_get_frame(&_codec, &next)) shown = image;
      _place = start + size;
    }
    if (shown && shown->fmt == VPX_IMG_FMT_I420) Write(*shown, picture);
    return !hasEnded;
  }

 private:
  template <class T>
  T Read(size_t place) const {
    T value;
    std::memcpy(&value, _film->Bytes.data() + place, sizeof(T));
    return value;
  }

  void Write(const vpx_image_t& image, std::shared_ptr<Texture>& picture) {
    const int width = static_cast<int>(image.d_w), height = static_cast<int>(image.d_h);
    if (!picture || picture->Width() != width || picture->Height() != height) {
      picture = Texture::Make(width, height);
    }
    _pixels.resize(static_cast<size_t>(width) * height);
    uint32_t* pixel = _pixels.data();
    for (int y = 0; y < height; ++y) {
      const uint8_t* luma = image.planes[VPX_PLANE_Y] + y * image.stride[VPX_PLANE_Y];
      const uint8_t* blue = image.planes[VPX_PLANE_U] + y / 2 * image.stride[VPX_PLANE_U];
      const uint8_t* red = image.planes[VPX_PLANE_V] + y / 2 * image.stride[VPX_PLANE_V];
      for (int x = 0; x < width; ++x) *pixel++ = ToPixel(luma[x], blue[x / 2], red[x / 2]);
    }
    picture->Write(0, 0, width, height, _pixels.data(), width);
  }

  std::shared_ptr<VideoClip> _film;
  vpx_codec_ctx_t _codec{};
  bool _isOpen = false;
  double _secondsPerTick = 1 / 24.0;
  size_t _place = FileHeader;
  std::vector<uint32_t> _pixels;
};

VideoPlayer::VideoPlayer() = default;
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::Install(Engine& engine) {
  engine.GetClasses().Add<VideoPlayer>();
  engine.GetResources().AddKind<VideoClip>("film", [&engine](const std::string& name) {
    if (!IsNameInside(name)) return std::shared_ptr<VideoClip>();
    auto bytes = TextResources::ReadFile(engine.GetResources().DataFolder() + "/videos/" + name + ".ivf");
    if (!bytes) return std::shared_ptr<VideoClip>();
    auto film = std::make_shared<VideoClip>();
    film->Bytes = std::move(*bytes);
    return film;
  });
}

void VideoPlayer::Describe(Fields& fields) {
  UiImage::Describe(fields);
  fields("Film", Film);
}

void VideoPlayer::OnEnable() {
  _time = 0;
  _hasFinished = false;
  if (Film) _decoder = std::make_unique<Decoder>(Film);
}

void VideoPlayer::OnFrame() {
  if (IsPaused) return;
  std::shared_ptr<Texture> picture = Sprite ? Sprite->Page : nullptr;
  const bool goesOn = _decoder && _decoder->MoveTo(_time, picture);
  _time += GetEngine().Time().UnscaledDelta;
  if (picture && (!Sprite || Sprite->Page != picture)) {
    Sprite = std::make_shared<::Sprite>();
    Sprite->Page = picture;
    Sprite->U1 = Sprite->V1 = 1;
    Sprite->Width = static_cast<float>(picture->Width());
    Sprite->Height = static_cast<float>(picture->Height());
  }
  if (goesOn || _hasFinished) return;
  _hasFinished = true;
  Finished();
}

void VideoPlayer::OnDisable() {
  _decoder = nullptr;
}
