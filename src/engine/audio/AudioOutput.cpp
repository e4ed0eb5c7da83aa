#include "engine/audio/AudioOutput.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <vorbis/vorbisfile.h>

#include <chrono>
#include <filesystem>

#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"
#include "framework/resources/TextResources.h"
#include "framework/storage/OutsideName.h"
#include "framework/threading/BackgroundThreadRunner.h"

namespace {

const Logger logger("Audio");
constexpr int Rate = 44100, SampleBytes = 4;  // 16-bit stereo
constexpr int Channels = 32;
// Size in bytes. Sounds in larger files are decoded when they are played, and released afterwards.
constexpr uintmax_t LongFile = 100'000;

constexpr const char* SilentDriver = "dummy";
constexpr auto TimeBetweenAttempts = std::chrono::seconds(2);
/// Seconds in which a volume changes from 0 to 1.
constexpr float FadeSeconds = 0.05f;
constexpr double PreparedSeconds = 20;

/// If driver is null, SDL chooses it.
bool Open(const char* driver) {
  if (driver) SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, driver, SDL_HINT_OVERRIDE);
  const bool isOpen = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
                      Mix_OpenAudioDevice(Rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
  if (driver) SDL_ResetHint(SDL_HINT_AUDIODRIVER);
  if (!isOpen) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return isOpen;
}

void Close() {
  // The library keeps the callback, and would run it as soon as another output opens the device.
  Mix_SetPostMix(nullptr, nullptr);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

/// Called on any thread. SDL reports devices that aren't in use with the id 0; these are ignored.
int NoticeLostDevice(void* isLost, SDL_Event* event) {
  if (event->type == SDL_AUDIODEVICEREMOVED && !event->adevice.iscapture && event->adevice.which != 0)
    *static_cast<std::atomic<bool>*>(isLost) = true;
  return 0;
}

/// Like Mix_QuickLoad_RAW, but also works while the device is being opened again.
Mix_Chunk* MakeChunk(Uint8* samples, Uint32 size) {
  auto* chunk = static_cast<Mix_Chunk*>(SDL_malloc(sizeof(Mix_Chunk)));
  if (chunk) *chunk = {0, samples, size, MIX_MAX_VOLUME};
  return chunk;
}

struct SoundReader {
  std::string_view Bytes;
  size_t At = 0;
};

size_t Read(void* to, size_t size, size_t count, void* source) {
  auto& reader = *static_cast<SoundReader*>(source);
  const size_t taken = reader.Bytes.substr(reader.At).copy(static_cast<char*>(to), size * count);
  reader.At += taken;
  return taken / size;
}

/// Returns the length of a Vorbis file in seconds without decoding it, or nothing if the file is invalid.
std::optional<float> ReadVorbisLength(const std::string& file) {
  OggVorbis_File ogg;
  if (ov_fopen(file.c_str(), &ogg) != 0) return std::nullopt;
  const double seconds = ov_time_total(&ogg, -1);
  ov_clear(&ogg);
  return seconds > 0 ? std::optional(static_cast<float>(seconds)) : std::nullopt;
}

/// Decodes the file without the mixer, which would lock the sound device meanwhile. Returns null if it isn't
/// a Vorbis file in the format of the output, as `tools/make-sounds` writes them.
std::shared_ptr<void> DecodeVorbis(std::string_view bytes) {
  SoundReader reader{bytes};
  OggVorbis_File ogg;
  if (ov_open_callbacks(&reader, &ogg, nullptr, 0, {&Read, nullptr, nullptr, nullptr}) != 0) return nullptr;
  const vorbis_info format = *ov_info(&ogg, -1);
  const bool isReady = format.channels == 2 && format.rate == Rate;
  const auto samples = std::make_shared<std::vector<Uint8>>();
  char part[4096];
  int section = 0;
  for (long size = 0; isReady && (size = ov_read(&ogg, part, sizeof part, 0, 2, 1, &section)) != 0;) {
    if (size > 0) samples->insert(samples->end(), part, part + size);  // else a damaged part
  }
  ov_clear(&ogg);
  Mix_Chunk* chunk = isReady ? MakeChunk(samples->data(), static_cast<Uint32>(samples->size())) : nullptr;
  if (!chunk) return nullptr;
  return {chunk, [samples](void* held) { Mix_FreeChunk(static_cast<Mix_Chunk*>(held)); }};
}

/// Returns null if the sound can't be decoded.
std::shared_ptr<void> Decode(const std::string& file, std::string bytes) {
  if (auto samples = DecodeVorbis(bytes)) return samples;
  // Closed here, because the library doesn't close it after an error.
  SDL_RWops* reader = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  Mix_Chunk* chunk = reader ? Mix_LoadWAV_RW(reader, 0) : nullptr;
  if (reader) SDL_RWclose(reader);
  if (!chunk) {
    logger.Error("{0}: {1}", file, Mix_GetError());
    return nullptr;
  }
  return {chunk, [](void* samples) { Mix_FreeChunk(static_cast<Mix_Chunk*>(samples)); }};
}

std::shared_ptr<void> DecodeFile(const std::string& file) {
  auto bytes = TextResources::ReadFile(file);
  return bytes ? Decode(file, std::move(*bytes)) : nullptr;
}

const Mix_Chunk* SamplesOf(const AudioClip::Sound* sound) {
  return sound ? static_cast<const Mix_Chunk*>(sound->get().get()) : nullptr;
}

/// Returns the samples twice in a row, so that a loop can start at any position.
std::shared_ptr<Mix_Chunk> RepeatSound(const Mix_Chunk& once) {
  auto twice = std::make_shared<std::vector<Uint8>>(once.abuf, once.abuf + once.alen);
  twice->insert(twice->end(), once.abuf, once.abuf + once.alen);
  return {MakeChunk(twice->data(), once.alen), [twice](Mix_Chunk* chunk) { Mix_FreeChunk(chunk); }};
}

bool IsDecoded(const AudioClip::Sound* sound) {
  return !sound || sound->wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

}  // namespace

std::shared_ptr<const AudioClip::Sound> AudioClip::GetSound() const {
  auto sound = _sound.lock();
  if (!sound && !_file.empty()) {
    sound = std::make_shared<const Sound>(std::async(std::launch::async, DecodeFile, _file));
    _sound = sound;
  }
  return sound;
}

float AudioClip::Length() const {
  if (_length) return *_length;
  // Avoids decoding the whole file, which would block the caller.
  const bool isDecoded = _short && IsDecoded(_short.get());
  const auto known = _file.empty() || isDecoded ? std::nullopt : ReadVorbisLength(_file);
  if (known) return _length.emplace(*known);
  const auto sound = GetSound();
  const Mix_Chunk* samples = SamplesOf(sound.get());
  return _length.emplace(samples ? static_cast<float>(samples->alen) / (Rate * SampleBytes) : 0);
}

AudioOutput& AudioOutput::Install(Engine& engine) {
  auto& output = engine.AddService<AudioOutput>(engine);
  engine.GetClasses().Add<AudioSource>();
  engine.GetResources().AddKind<AudioClip>("sound",
                                           [&output](const std::string& name) { return output.Load(name); });
  return output;
}

AudioOutput::AudioOutput(Engine& engine) : _engine(engine) {
  _isAudible = !engine.Options().IsHeadless && Open(nullptr);
  // The mixer can only decode sounds while a device is open. Without a sound card, or in headless mode, a
  // silent one is used.
  _isOpen = _isAudible || Open(SilentDriver);
  if (!_isOpen) {
    logger.Warn("no sound: {0}", SDL_GetError());
    return;
  }
  if (!_isAudible && !engine.Options().IsHeadless) {
    logger.Info("no sound card, the game is silent");
    // The search for a device may take 0.5 s, which isn't noticeable after a change of scenes.
    _nextAttempt = std::chrono::steady_clock::now() + TimeBetweenAttempts;
    _sceneChange = engine.GetScenes().ActiveChanged.Listen([this](const std::string&, const std::string&) {
      if (!_isAudible && std::chrono::steady_clock::now() >= _nextAttempt) _isLost = true;
    });
  }
  if (_isAudible) _decoder = std::make_unique<BackgroundThreadRunner>("Sounds");
  SetUpMixer();
}

void AudioOutput::SetUpMixer() {
  Mix_AllocateChannels(Channels);
  if (!_isAudible) return;
  if (_driver.empty()) SDL_AddEventWatch(NoticeLostDevice, &_isLost);
  _driver = SDL_GetCurrentAudioDriver();
  // Each voice has its own volume in addition, see `Process`.
  Mix_Volume(-1, static_cast<int>(std::lround(Limiter::MixLevel * MIX_MAX_VOLUME)));
  const auto limit = [](void* output, Uint8* samples, int size) {
    auto& self = *static_cast<AudioOutput*>(output);
    self._limiter.Run(reinterpret_cast<int16_t*>(samples), static_cast<size_t>(size / SampleBytes));
    ++self._mixedParts;
  };
  Mix_SetPostMix(limit, this);
}

/// Opens the sound device again after the sound server has ended or the sound card was unplugged. Uses the
/// same driver, if any, because another one could take the sound card away from the restarting server.
void AudioOutput::OpenAgain() {
  const auto now = std::chrono::steady_clock::now();
  if (now < _nextAttempt) return;
  _nextAttempt = now + TimeBetweenAttempts;
  if (_isOpen) Close();
  _isAudible = Open(_driver.empty() ? nullptr : _driver.c_str());
  _isOpen = _isAudible || Open(SilentDriver);
  if (_isOpen) SetUpMixer();
  if (_isAudible) logger.Info("the sound is back");
  // If there has never been a device, the next search follows after a change of scenes.
  if (_isAudible || _driver.empty()) _isLost = false;
  for (Voice& voice : _voices) voice.Channel = -1;
  for (Voice& voice : _voices) {
    if (!voice.Source || voice.IsOneShot) continue;  // effects would be too late
    if (voice.IsLoop) {
      voice.HasStarted = false;
    } else {
      Continue(voice);
    }
  }
}

AudioOutput::~AudioOutput() {
  SDL_DelEventWatch(NoticeLostDevice, &_isLost);
  _decoder = nullptr;
  if (_isOpen) Mix_HaltChannel(-1);
  _voices.clear();
  _prepared.clear();
  for (const auto& sound : _decoding) sound->wait();
  _decoding.clear();
  if (_isOpen) Close();
}

std::shared_ptr<AudioClip> AudioOutput::Load(const std::string& name) {
  if (!IsNameInside(name)) return nullptr;
  for (const char* ending : {".ogg", ".wav"}) {
    const std::string file = _engine.GetResources().DataFolder() + "/sounds/" + name + ending;
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    if (error) continue;
    auto clip = std::make_shared<AudioClip>();
    if (!_isOpen) return clip;
    clip->_file = file;
    if (size > LongFile) return clip;
    auto bytes = TextResources::ReadFile(file);
    if (!bytes) return nullptr;
    // Usually decoded in advance by the decoder thread, otherwise on first use.
    clip->_short = std::make_shared<const AudioClip::Sound>(
        std::async(std::launch::deferred, Decode, file, std::move(*bytes)));
    clip->_sound = clip->_short;
    if (_decoder) _decoder->Enqueue([sound = clip->_short] { sound->wait(); });
    return clip;
  }
  return nullptr;
}

void AudioOutput::Prepare(const AudioClip& clip) {
  // Short sounds are always ready.
  if (!_isAudible || clip._short) return;
  _prepared.push_back({clip.GetSound(), _engine.Time().UnscaledNow + PreparedSeconds});
}

void AudioOutput::Play(AudioSource& source, std::shared_ptr<AudioClip> clip, float volume, bool isOneShot) {
  std::shared_ptr<const AudioClip::Sound> sound;
  // Decoding takes a noticeable part of a headless game's time.
  if (!_engine.Options().IsHeadless) {
    sound = clip->GetSound();
    // Effects must be in sync with the picture, so wait for the decoder.
    if (clip->_short) clip->_short->wait();
  }
  if (!IsDecoded(sound.get())) _decoding.push_back(sound);
  _voices.push_back(
      {&source, std::move(clip), std::move(sound), volume, isOneShot, source.IsLooping && !isOneShot});
  Start(_voices.back());
}

const AudioOutput::Voice* AudioOutput::LeaderOf(const Voice& voice) const {
  const AudioSource* leader = voice.IsOneShot ? nullptr : voice.Source->InStepWith.Get();
  const auto found = std::ranges::find_if(
      _voices, [&](const Voice& other) { return leader && other.Source == leader && !other.IsOneShot; });
  return found == _voices.end() ? nullptr : &*found;
}

void AudioOutput::Start(Voice& voice) {
  const Voice* leader = LeaderOf(voice);
  if (!IsDecoded(voice.Sound.get()) || (leader && !leader->HasStarted)) return;
  voice.HasStarted = true;
  voice.Start = _engine.Time().UnscaledNow;
  const Mix_Chunk* samples = SamplesOf(voice.Sound.get());
  if (!_isAudible || !samples) return;
  if (voice.IsLoop && leader && leader->Channel >= 0) {
    StartInStep(voice, *leader);
  } else {
    voice.State->Played = 0;
    PlaySamples(voice, const_cast<Mix_Chunk*>(samples));
  }
}

void AudioOutput::StartInStep(Voice& voice, const Voice& leader) {
  const Mix_Chunk& samples = *SamplesOf(voice.Sound.get());
  const Mix_Chunk& led = *SamplesOf(leader.Sound.get());
  voice.Excerpt = RepeatSound(samples);
  Uint8* const beginning = voice.Excerpt->abuf;
  // Repeated if the audio thread has processed data meanwhile, since the position would be inexact.
  for (int attempt = 1;; ++attempt) {
    const size_t mixed = _mixedParts;
    voice.State->Played = leader.State->Played % led.alen % samples.alen;
    voice.Excerpt->abuf = beginning + voice.State->Played;
    if (!PlaySamples(voice, voice.Excerpt.get()) || mixed == _mixedParts || attempt == 10) return;
    Mix_HaltChannel(voice.Channel);
  }
}

void AudioOutput::Continue(Voice& voice) {
  const Mix_Chunk* samples = voice.HasStarted ? SamplesOf(voice.Sound.get()) : nullptr;
  if (!_isAudible || !samples) return;
  const auto skipped = static_cast<size_t>((_engine.Time().UnscaledNow - voice.Start) * Rate) * SampleBytes;
  if (skipped >= samples->alen) return;
  voice.Excerpt = {MakeChunk(samples->abuf + skipped, samples->alen - static_cast<Uint32>(skipped)),
                   &Mix_FreeChunk};
  PlaySamples(voice, voice.Excerpt.get());
}

bool AudioOutput::PlaySamples(Voice& voice, Mix_Chunk* samples) {
  const int channel = Mix_GroupAvailable(-1);
  if (channel < 0) return false;
  // The previous sound of this channel has ended.
  for (Voice& other : _voices) {
    if (other.Channel == channel) other.Channel = -1;
  }
  voice.Channel = channel;
  ApplyVolume(voice);
  // Music may begin with a loud sample, which would click.
  voice.State->CurrentVolume = voice.IsOneShot ? voice.State->Volume.load() : 0;
  // Registered first, since the audio thread may process the channel as soon as it is playing.
  Mix_RegisterEffect(channel, Process, nullptr, voice.State.get());
  Mix_PlayChannel(channel, samples, voice.IsLoop ? -1 : 0);
  return true;
}

/// Runs on the audio thread.
void AudioOutput::Process(int, void* samples, int size, void* playback) {
  auto& state = *static_cast<Playback*>(playback);
  const float volume = state.Volume;
  float current = state.CurrentVolume;
  constexpr float step = 1 / (FadeSeconds * Rate);
  auto* sample = static_cast<int16_t*>(samples);
  for (const int16_t* end = sample + size / 2; sample != end; sample += 2) {
    current += std::clamp(volume - current, -step, step);
    sample[0] = static_cast<int16_t>(std::lround(static_cast<float>(sample[0]) * current));
    sample[1] = static_cast<int16_t>(std::lround(static_cast<float>(sample[1]) * current));
  }
  state.CurrentVolume = current;
  state.Played += static_cast<size_t>(size);
}

bool AudioOutput::HasEnded(const Voice& voice) const {
  const AudioSource* source = voice.Source.Get();
  if (!source) return voice.Channel < 0 || !Mix_Playing(voice.Channel) || voice.State->CurrentVolume <= 0;
  return !voice.IsLoop && voice.HasStarted &&
         _engine.Time().UnscaledNow >= voice.Start + voice.Clip->Length();
}

void AudioOutput::ApplyVolume(const Voice& voice) const {
  const AudioSource* source = voice.Source.Get();
  voice.State->Volume =
      !source || source->IsMuted ? 0 : std::clamp(source->Volume * voice.Volume, 0.0f, 1.0f);
}

void AudioOutput::Stop(const AudioSource& source, bool withOneShots) {
  for (Voice& voice : _voices) {
    if (voice.Source == &source && (withOneShots || !voice.IsOneShot)) voice.Source = nullptr;
  }
}

bool AudioOutput::IsPlaying(const AudioSource& source) const {
  return std::any_of(_voices.begin(), _voices.end(), [&](const Voice& voice) {
    return voice.Source == &source && !voice.IsOneShot && !HasEnded(voice);
  });
}

void AudioOutput::OnDraw() {
  if (_isLost) OpenAgain();
  std::erase_if(_voices, [this](const Voice& voice) {
    if (!HasEnded(voice)) return false;
    if (voice.Channel >= 0) Mix_HaltChannel(voice.Channel);
    return true;
  });
  for (Voice& voice : _voices) {
    if (voice.Source && !voice.HasStarted) Start(voice);
    ApplyVolume(voice);
  }
  const double now = _engine.Time().UnscaledNow;
  std::erase_if(_prepared, [&](const PreparedSound& prepared) {
    return now > prepared.End && IsDecoded(prepared.Sound.get());
  });
  std::erase_if(_decoding, [](const auto& sound) { return IsDecoded(sound.get()); });
}

void AudioOutput::OnPause(bool isPaused) {
  if (!_isAudible) return;
  if (isPaused) {
    Mix_Pause(-1);
  } else {
    Mix_Resume(-1);
  }
}

void AudioSource::Describe(Fields& fields) {
  fields("Clip", Clip);
  fields("Volume", Volume);
  fields("IsLooping", IsLooping);
  fields("IsMuted", IsMuted);
}

void AudioSource::Play() {
  auto* output = GetEngine().GetService<AudioOutput>();
  if (!output || !Clip || !IsRunning()) return;
  output->Stop(*this, false);
  output->Play(*this, Clip, 1, false);
}

void AudioSource::PlayOneShot(std::shared_ptr<AudioClip> clip, float volume) {
  auto* output = GetEngine().GetService<AudioOutput>();
  if (output && clip && IsRunning()) output->Play(*this, std::move(clip), volume, true);
}

void AudioSource::Stop() {
  if (auto* output = GetEngine().GetService<AudioOutput>()) output->Stop(*this);
}

bool AudioSource::IsPlaying() const {
  const auto* output = GetEngine().GetService<AudioOutput>();
  return output && output->IsPlaying(*this);
}
