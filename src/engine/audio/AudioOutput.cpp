#include "engine/audio/AudioOutput.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <filesystem>

#include "engine/core/ComponentClasses.h"
#include "engine/core/Engine.h"
#include "engine/resources/Resources.h"
#include "framework/core/Log.h"

namespace {

const Logger _log("Audio");
constexpr int _rate = 44100, _sampleBytes = 4;  // two channels of 16 bits
constexpr int _channels = 32;
// Effects are far smaller, and ready at once.
constexpr uintmax_t _longFile = 100'000;

bool Open(bool isHeard) {
  if (!isHeard) SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
  const bool isOpen = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
                      Mix_OpenAudioDevice(_rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
  if (!isHeard) SDL_ResetHint(SDL_HINT_AUDIODRIVER);
  if (!isOpen) SDL_QuitSubSystem(SDL_INIT_AUDIO);
  return isOpen;
}

/// Null when the file can't be read.
std::shared_ptr<void> Decode(const std::string& file) {
  // The library forgets to close what it can't read, so the file stays ours.
  SDL_RWops* reader = SDL_RWFromFile(file.c_str(), "rb");
  Mix_Chunk* chunk = reader ? Mix_LoadWAV_RW(reader, 0) : nullptr;
  if (reader) SDL_RWclose(reader);
  if (!chunk) {
    _log.Error("{0}: {1}", file, Mix_GetError());
    return nullptr;
  }
  return {chunk, [](void* samples) { Mix_FreeChunk(static_cast<Mix_Chunk*>(samples)); }};
}

}  // namespace

bool AudioClip::IsDecoded() const {
  return !_decoding.valid() || _decoding.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

const AudioClip::Samples& AudioClip::GetSamples() const {
  if (_decoding.valid()) _samples = _decoding.get();
  return _samples;
}

float AudioClip::Length() const {
  const auto* chunk = static_cast<const Mix_Chunk*>(GetSamples().get());
  return chunk ? static_cast<float>(chunk->alen) / (_rate * _sampleBytes) : 0;
}

AudioOutput& AudioOutput::Install(Engine& engine) {
  auto& output = engine.AddService<AudioOutput>(engine);
  engine.GetClasses().Add<AudioSource>();
  engine.GetResources().AddKind<AudioClip>("sound",
                                           [&output](const std::string& name) { return output.Load(name); });
  return output;
}

AudioOutput::AudioOutput(Engine& engine) : _engine(engine) {
  _isHeard = !engine.Options().IsHeadless && Open(true);
  // Decoding needs an open device, if only one that swallows everything.
  _isOpen = _isHeard || Open(false);
  if (!_isOpen) {
    _log.Warn("no sound: {0}", SDL_GetError());
    return;
  }
  if (!_isHeard && !engine.Options().IsHeadless) _log.Info("no sound card, the game is silent");
  Mix_AllocateChannels(_channels);
  if (!_isHeard) return;
  const auto limit = [](void* limiter, Uint8* samples, int size) {
    static_cast<Limiter*>(limiter)->Run(reinterpret_cast<int16_t*>(samples),
                                        static_cast<size_t>(size / _sampleBytes));
  };
  Mix_SetPostMix(limit, &_limiter);
}

AudioOutput::~AudioOutput() {
  _voices.clear();
  for (const auto& clip : _longClips) {
    if (const auto living = clip.lock()) living->GetSamples();
  }
  if (!_isOpen) return;
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::shared_ptr<AudioClip> AudioOutput::Load(const std::string& name) {
  for (const char* ending : {".ogg", ".wav"}) {
    const std::string file = _engine.GetResources().DataFolder() + "/sounds/" + name + ending;
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(file, error);
    if (error) continue;
    auto clip = std::make_shared<AudioClip>();
    if (!_isOpen) return clip;
    if (size > _longFile) {
      clip->_decoding = std::async(std::launch::async, Decode, file);
      _longClips.push_back(clip);
      return clip;
    }
    clip->_samples = Decode(file);
    return clip->_samples ? clip : nullptr;
  }
  return nullptr;
}

void AudioOutput::Play(AudioSource& source, std::shared_ptr<AudioClip> clip, float volume, bool isOneShot) {
  _voices.push_back({&source, std::move(clip), volume, isOneShot, _engine.Time().UnscaledNow});
  Start(_voices.back());
}

void AudioOutput::Start(Voice& voice) {
  if (!voice.Clip->IsDecoded()) return;
  voice.HasStarted = true;
  voice.Start = _engine.Time().UnscaledNow;
  auto* samples = static_cast<Mix_Chunk*>(voice.Clip->GetSamples().get());
  if (!_isHeard || !samples) return;
  const int repeats = !voice.IsOneShot && voice.Source->IsLooping ? -1 : 0;
  // No channel free: 32 sounds at once hide this one anyway.
  voice.Channel = Mix_PlayChannel(-1, samples, repeats);
  ApplyVolume(voice);
}

bool AudioOutput::HasEnded(const Voice& voice) const {
  const AudioSource* source = voice.Source.Get();
  if (!source) return true;
  const bool isLooping = source->IsLooping && !voice.IsOneShot;
  return !isLooping && voice.HasStarted && _engine.Time().UnscaledNow >= voice.Start + voice.Clip->Length();
}

void AudioOutput::ApplyVolume(const Voice& voice) const {
  if (voice.Channel < 0) return;
  const AudioSource& source = *voice.Source;
  const float volume = source.IsMuted ? 0 : std::clamp(source.Volume * voice.Volume, 0.0f, 1.0f);
  Mix_Volume(voice.Channel, static_cast<int>(std::lround(volume * Limiter::MixLevel * MIX_MAX_VOLUME)));
}

void AudioOutput::End(Voice& voice) {
  // The channel may have gone to a later voice once its sound was over.
  const auto isSame = [&](const Voice& other) { return &other != &voice && other.Channel == voice.Channel; };
  if (voice.Channel >= 0 && std::none_of(_voices.begin(), _voices.end(), isSame))
    Mix_HaltChannel(voice.Channel);
  voice.Channel = -1;
}

void AudioOutput::Stop(const AudioSource& source, bool withOneShots) {
  const auto isMeant = [&](const Voice& voice) {
    return voice.Source == &source && (withOneShots || !voice.IsOneShot);
  };
  for (Voice& voice : _voices) {
    if (isMeant(voice)) End(voice);
  }
  std::erase_if(_voices, isMeant);
}

bool AudioOutput::IsPlaying(const AudioSource& source) const {
  return std::any_of(_voices.begin(), _voices.end(), [&](const Voice& voice) {
    return voice.Source == &source && !voice.IsOneShot && !HasEnded(voice);
  });
}

void AudioOutput::OnDraw() {
  for (Voice& voice : _voices) {
    if (HasEnded(voice)) {
      End(voice);
      voice.Source = nullptr;
    } else if (!voice.HasStarted) {
      Start(voice);
    } else {
      ApplyVolume(voice);
    }
  }
  std::erase_if(_voices, [](const Voice& voice) { return !voice.Source; });
}

void AudioOutput::OnPause(bool isPaused) {
  if (!_isHeard) return;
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
