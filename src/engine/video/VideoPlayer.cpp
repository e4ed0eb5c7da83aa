#include "engine/video/VideoPlayer.h"

#include <vpx/vp8dx.h>
#include <vpx/vpx_decoder.h>

#include <cstring>
#include <filesystem>
#include <future>

#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/graphics/Graphics.h"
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

/// Decodes the frames of a file in order, each in the background before it is due. Truncated or invalid data
/// ends the video.
class VideoDecoder {
 public:
  /// name: for messages. hasTime: true if no player is waiting for the first frame yet.
  VideoDecoder(std::string name, const std::string& file, bool hasTime)
      : _name(std::move(name)), _ahead(std::async(std::launch::async, [this, file, hasTime] {
          Open(file);
          if (hasTime) AllocateBuffers();
          DecodeTo(0);
        })) {}
  VideoDecoder(const VideoDecoder&) = delete;
  ~VideoDecoder() {
    if (_ahead.valid()) _ahead.wait();
    if (_isOpen) vpx_codec_destroy(&_codec);
  }

  /// Null before the first frame.
  const std::shared_ptr<Texture>& Picture() const { return _picture; }

  /// Updates the picture. Waits if the frame isn't decoded yet. Returns false after the end.
  bool MoveTo(double time) {
    if (time < _nextTime) return true;
    if (_ahead.valid()) _ahead.get();
    // More frames are due if the game is late.
    DecodeTo(time);
    if (std::exchange(_hasNext, false)) std::swap(_picture, _next);
    if (_hasEnded) return false;
    _nextTime = TimeOfFrame();
    _ahead = std::async(std::launch::async, [this] { DecodeTo(_nextTime); });
    return true;
  }

 private:
  void Open(const std::string& file) {
    _bytes = TextResources::ReadFile(file).value_or("");
    if (_bytes.size() < FileHeader || !_bytes.starts_with("DKIF") || _bytes.compare(8, 4, "VP90") != 0) {
      logger.Error("{} is no film", _name);
    } else {
      const auto perSecond = Read<uint32_t>(16), step = Read<uint32_t>(20);
      if (perSecond > 0) _secondsPerTick = static_cast<double>(step) / perSecond;
      _isOpen = vpx_codec_dec_init(&_codec, vpx_codec_vp9_dx(), nullptr, 0) == VPX_CODEC_OK;
    }
    _hasEnded = !_isOpen;
  }

  /// Decodes a few frames and returns to the start. Each of them needs new buffers, whose allocation may take
  /// longer than the frame is shown.
  void AllocateBuffers() {
    DecodeTo(0.2);
    std::swap(_picture, _next);
    _hasNext = false;
    _place = FileHeader;
    _hasEnded = !_isOpen;
  }

  /// Decodes all frames up to this time and writes the last one to `_next`.
  void DecodeTo(double time) {
    const vpx_image_t* shown = nullptr;
    while (!_hasEnded) {
      const size_t start = _place + FrameHeader;
      _hasEnded = start > _bytes.size() || Read<uint32_t>(_place) > _bytes.size() - start;
      if (_hasEnded || TimeOfFrame() > time) break;
      const auto size = Read<uint32_t>(_place);
      const auto* data = reinterpret_cast<const uint8_t*>(_bytes.data()) + start;
      _hasEnded = vpx_codec_decode(&_codec, data, size, nullptr, 0) != VPX_CODEC_OK;
      if (_hasEnded) logger.Error("{}: {}", _name, vpx_codec_error(&_codec));
      vpx_codec_iter_t next = nullptr;
      while (const vpx_image_t* image = vpx_codec_get_frame(&_codec, &next)) shown = image;
      _place = start + size;
    }
    if (shown && shown->fmt == VPX_IMG_FMT_I420) Write(*shown);
  }

  template <class T>
  T Read(size_t place) const {
    T value;
    std::memcpy(&value, _bytes.data() + place, sizeof(T));
    return value;
  }
  /// Returns the time of the frame at `_place`, in seconds.
  double TimeOfFrame() const { return static_cast<double>(Read<uint64_t>(_place + 4)) * _secondsPerTick; }

  void Write(const vpx_image_t& image) {
    const int width = static_cast<int>(image.d_w), height = static_cast<int>(image.d_h);
    if (!_next || _next->Width() != width || _next->Height() != height) _next = Texture::Make(width, height);
    std::vector<uint32_t> row(width);
    for (int y = 0; y < height; ++y) {
      const uint8_t* luma = image.planes[VPX_PLANE_Y] + y * image.stride[VPX_PLANE_Y];
      const uint8_t* blue = image.planes[VPX_PLANE_U] + y / 2 * image.stride[VPX_PLANE_U];
      const uint8_t* red = image.planes[VPX_PLANE_V] + y / 2 * image.stride[VPX_PLANE_V];
      for (int x = 0; x < width; ++x) row[x] = ToPixel(luma[x], blue[x / 2], red[x / 2]);
      _next->Write(0, y, width, 1, row.data(), width);
    }
    _hasNext = true;
  }

  std::string _name, _bytes;
  vpx_codec_ctx_t _codec{};
  bool _isOpen = false, _hasEnded = false;
  double _secondsPerTick = 1 / 24.0;
  size_t _place = FileHeader;
  /// Time of the frame that is decoded in the background.
  double _nextTime = 0;
  std::shared_ptr<Texture> _picture, _next;
  bool _hasNext = false;
  /// While it runs, only `_picture` and `_nextTime` may be used.
  std::future<void> _ahead;
};

void VideoClip::Prepare() {
  if (!_prepared) _prepared = std::make_shared<VideoDecoder>(ResourceName, _file, true);
}

void VideoPlayer::Install(Engine& engine) {
  engine.GetClasses().Add<VideoPlayer>();
  engine.GetResources().AddKind<VideoClip>("film", [&engine](const std::string& name) {
    if (!IsNameInside(name)) return std::shared_ptr<VideoClip>();
    auto film = std::make_shared<VideoClip>();
    film->_file = engine.GetResources().DataFolder() + "/videos/" + name + ".ivf";
    std::error_code error;
    return std::filesystem::is_regular_file(film->_file, error) ? film : nullptr;
  });
}

void VideoPlayer::Describe(Fields& fields) {
  UiImage::Describe(fields);
  fields("Film", Film);
}

void VideoPlayer::OnEnable() {
  _time = 0;
  _hasFinished = false;
  if (!Film) return;
  _decoder = std::move(Film->_prepared);
  if (!_decoder) _decoder = std::make_shared<VideoDecoder>(Film->ResourceName, Film->_file, false);
  ShowFrame();
}

bool VideoPlayer::ShowFrame() {
  if (!_decoder) return false;
  const bool goesOn = _decoder->MoveTo(_time);
  const auto& picture = _decoder->Picture();
  if (picture && (!Sprite || Sprite->Page != picture)) {
    Sprite = std::make_shared<::Sprite>();
    Sprite->Page = picture;
    Sprite->U1 = Sprite->V1 = 1;
    Sprite->Width = static_cast<float>(picture->Width());
    Sprite->Height = static_cast<float>(picture->Height());
  }
  return goesOn;
}

void VideoPlayer::OnFrame() {
  if (IsPaused) return;
  _time += GetEngine().Time().UnscaledDelta;
  const bool goesOn = ShowFrame();
  // The frame rate would otherwise drop, since nothing moves but the contents of the picture.
  if (goesOn && Graphics::Exists()) Graphics::Current().KeepFullFrameRate();
  if (goesOn || _hasFinished) return;
  _hasFinished = true;
  Finished();
}

void VideoPlayer::OnDisable() {
  _decoder = nullptr;
}
