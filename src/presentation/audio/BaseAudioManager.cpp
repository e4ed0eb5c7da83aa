/*
 * Plays audio pieces found by id in the loaded packs on sources kept in `_players`, one for each
 * key. A play request goes from `PlayAudio` through `GetAudioPiece` and `GetPlayer` to
 * `PlayPiece`, which sets mute and volume before the piece plays itself. `_mixBuffer` and
 * `_defaultMaxVolume` use the same keys and are filled and emptied together with `_players`. Music
 * changes put the old source under a temporary key and let both volumes run as entries of
 * `_fades`. `OnFrame` advances these fades, the ducking of music and the clearing of the mix
 * buffers.
 */
#include "presentation/audio/BaseAudioManager.h"

#include <algorithm>

#include "context/Debugging.h"
#include "engine/core/Engine.h"
#include "engine/utilities/HelperEngine.h"
#include "framework/core/Log.h"
#include "presentation/audio/BaseAudioContentPack.h"

using Debugging = KQConstants::Debugging;

namespace {

const Logger logger("BaseAudioManager");
constexpr float FadeSeconds = 1;
// Factor for music while it is ducked: a normal volume of 0.8 becomes 0.32.
constexpr float DuckedShare = 0.4f;
/// Change of the music's volume factor per second, while ducking and afterwards.
constexpr float DuckSpeed = 8, ReturnSpeed = 1.2f;
// Starts with the tag separator, so "music_temp1" still gets the template for "music" and still
// counts as music.
constexpr const char* TemporaryMark = "_temp";

bool Has(const std::string& text, std::string_view part) {
  return text.find(part) != text.npos;
}

bool IsThere(const std::string& key, const Handle<AudioSource>& source) {
  if (!source) logger.Warn("Fade out source was null, sourceKey: {0}", key);
  return !!source;
}

/// For debugging missing or unexpected sounds.
void TellOfPlay(const std::string& audioID, const std::string& optionalTag, std::optional<int> options) {
  if (!Debugging::IsUsingPersistantOption(Debugging::WillPrintOutAudioKeysInConsole)) return;
  logger.Info("Audio Key: {0} | OptTag: {1}{2}", audioID, optionalTag.empty() ? "null" : optionalTag,
              options ? fmt::format(" | Number: {}", *options) : "");
}

}  // namespace

void BaseAudioManager::Describe(Fields& fields) {
  fields("AvailablePacks", AvailablePacks);
  fields("AudioSourcePrefabs", AudioSourcePrefabs);
}

// Required sources are created here because only `AddLoopPlayer` sets the loop flag. A source
// first created by `GetPlayer` keeps the flag it was made with.
void BaseAudioManager::OnCreate() {
  if (_instance) return Object().Destroy();
  _instance = this;
  if (!Object().Parent()) Object().KeepAcrossScenes();
  for (const std::string& key : GetRequiredAudioSources()) {
    IsAudioSourceLooping(key) ? AddLoopPlayer(key) : AddPlayer(key);
  }
}

void BaseAudioManager::OnFirstFrame() {
  // A surplus instance has asked for its destruction in `OnCreate` but may still get here; it must
  // not load the packs a second time.
  if (_instance != this || Debugging::IsUsingPersistantOption(Debugging::DisableAudio)) return;
  DynamicPrefabLoader::SetDefaultParent(AvailablePacks, Object());
  CreateLoader();
}

void BaseAudioManager::OnDestroy() {
  Loader.reset();
}

void BaseAudioManager::CreateLoader() {
  Loader = std::make_unique<DynamicPrefabLoader>(
      [this] { return AvailablePacks; },
      [this](const std::vector<std::string>& states) { return IsStateActive(states); }, GetClassName(), true);
  // The hooks are set before `Start`, so that they already apply to the first loading. They call
  // virtual methods, so the game's overrides decide.
  Loader->WillLoadAsync = [this] { return WillLoadAsync(); };
  Loader->WillUnloadAssets = [this] { return WillUnloadAssets(); };
  Loader->Start();
}

void BaseAudioManager::OnFrame() {
  StepFades();
  StepDuck();
  // Buffers are cleared by one common clock, not by the age of their entries. A sound noted 0.04 s
  // after the last clearing is forgotten about 0.01 s later. The keys stay, as `PlayPiece` looks
  // them up.
  _mixBufferAge += GetEngine().Time().Delta;
  if (_mixBufferAge < MixBufferClearDelay) return;
  _mixBufferAge = 0;
  for (auto& [key, buffer] : _mixBuffer) buffer.clear();
}

// The tag selects a separate source: type "default" with tag "boss" plays on "default_boss" and
// leaves the clip on "default" alone. True means that a piece was found and handed over, even if
// its source is muted.
bool BaseAudioManager::PlayAudio(const std::string& audioID, const std::string& optionalTag,
                                 std::optional<int> options) {
  BaseAudioManager* self = Instance();
  if (!self) return false;
  // Ids without a sound are also logged, which helps to find missing sounds.
  if (!audioID.empty()) TellOfPlay(audioID, optionalTag, options);
  AudioPiece* piece = self->GetAudioPiece(audioID);
  if (!piece) return false;
  const std::string key =
      optionalTag.empty() ? piece->SourceType : piece->SourceType + OptionalTagSeparator + optionalTag;
  self->PlayPiece(*piece, key, self->GetPlayer(key), options);
  return true;
}

// The source isn't entered in `_players`. It gets the mute state and usual volume of its type now,
// but later mute changes and `StopAllMusic` don't reach it.
bool BaseAudioManager::PlayAudioOnOutsideSource(const std::string& audioID, AudioSource& source,
                                                std::optional<int> options) {
  BaseAudioManager* self = Instance();
  AudioPiece* piece = self ? self->GetAudioPiece(audioID) : nullptr;
  if (!piece) return false;
  self->PlayPiece(*piece, piece->SourceType, source, options);
  return true;
}

void BaseAudioManager::PlayPiece(AudioPiece& piece, const std::string& key, AudioSource& source,
                                 std::optional<int> options) {
  source.IsMuted = GetMuteSettingForType(key);
  // The longer request wins: with 2 s remaining, a piece asking for 0.5 s leaves the 2 s as they
  // are.
  _duckSeconds = std::max(_duckSeconds, piece.MusicDuckSeconds);
  // Changing the volume during a fade would be audible.
  if (!IsFading(source)) {
    // `PlayAudio` has created the key's entries through `GetPlayer` by now. An outside source can
    // have a type without entries, so volume and buffer fall back to those of the default player.
    // A negative override means none, while 0 is a valid one.
    const float usual = _defaultMaxVolume.Get(key, _defaultMaxVolume.Get(DefaultPlayerName, 1));
    source.Volume = piece.OverrideVolume >= 0 ? piece.OverrideVolume : usual;
  }
  AudioPiece::Buffer* buffer = _mixBuffer.Find(key);
  piece.Play(source, buffer ? *buffer : _mixBuffer[DefaultPlayerName], options);
}

// The first match in pack order wins, so an id defined twice is taken from the earlier pack.
// Content that isn't loaded yet is passed over. The piece belongs to its pack, so look it up again
// for each use instead of storing it.
AudioPiece* BaseAudioManager::GetAudioPiece(const std::string& audioID) const {
  if (audioID.empty()) return nullptr;
  for (const auto& pack : AvailablePacks) {
    for (const auto& content : pack->Contents) {
      const auto* sounds = dynamic_cast<BaseAudioContentPack*>(content->OptionalContentBehavior.Get());
      if (!sounds || !content->HasAlreadyLoaded(false)) continue;
      if (AudioPiece* piece = sounds->GetAudioPiece(audioID)) return piece;
    }
  }
  return nullptr;
}

AudioSource& BaseAudioManager::GetPlayer(const std::string& key) {
  return AddPlayer(key);
}

// An empty key means the default player. A key whose source has been destroyed gets a new one,
// which replaces the dead handle.
AudioSource& BaseAudioManager::AddPlayer(const std::string& key) {
  if (key.empty()) return AddPlayer(DefaultPlayerName);
  if (AudioSource* known = _players.Get(key).Get()) return *known;
  AudioSource& source = MakeAudioSource(key);
  _players.Set(key, &source);
  _mixBuffer.Add(key, {});
  // Must be read from the fresh source, before a fade or an override changes its volume.
  _defaultMaxVolume.Add(key, source.Volume);
  return source;
}

AudioSource& BaseAudioManager::AddLoopPlayer(const std::string& key) {
  AudioSource& source = AddPlayer(key);
  source.IsLooping = true;
  return source;
}

// The template is chosen by the part of the key before the first separator: "music_temp3" uses
// "music", and a key without a separator is used whole.
AudioSource& BaseAudioManager::MakeAudioSource(const std::string& key) {
  // Each source has its own object, so that destroying it doesn't affect others.
  if (const auto prefab = AudioSourcePrefabs.Get(key.substr(0, key.find(OptionalTagSeparator)))) {
    EngineObject& made = HelperEngine::MakeFromPrefab(*prefab, &Object(), true);
    made.Name = "Source: " + key + " (" + prefab->Name() + ")";
    if (auto* source = made.GetComponent<AudioSource>()) return *source;
    return made.AddComponent<AudioSource>();
  }
  return GetEngine().Create("Source: " + key, &Object()).AddComponent<AudioSource>();
}

// Changes `_players`, so callers must either loop over a copy or leave their loop right after this
// call.
void BaseAudioManager::CloseAudioSource(const std::string& key) {
  if (!_players.Contains(key)) return;
  if (AudioSource* source = _players.Get(key).Get()) source->Object().Destroy();
  _players.Remove(key);
  _mixBuffer.Remove(key);
  _defaultMaxVolume.Remove(key);
}

// A key equal to the tag takes precedence. Otherwise the first key containing the separator and
// the tag is closed, and only that one.
void BaseAudioManager::ClosePlayerWithUniqueTag(const std::string& tag) {
  BaseAudioManager* self = Instance();
  if (!self) return;
  if (self->_players.Contains(tag)) return self->CloseAudioSource(tag);
  for (const std::string& key : self->_players.Keys()) {
    if (Has(key, OptionalTagSeparator + tag)) return self->CloseAudioSource(key);
  }
}

void BaseAudioManager::StartMusicCrossFade(const std::shared_ptr<AudioClip>& nextClip,
                                           const std::string& key) {
  AudioSource* source = &GetPlayer(key);
  source->IsMuted = GetMuteSettingForType(key);
  const float volume = _defaultMaxVolume.Get(key, 1);
  // The same clip keeps playing from its position instead of starting again.
  if (nextClip && source->Clip == nextClip) {
    logger.Debug("Audio clip {0} was re-selected. Skipping crossfade.", nextClip->ResourceName);
    // If the source is fading out, its volume is restored.
    if (IsFading(*source)) FadeTo(*source, volume);
  } else if (nextClip) {
    if (source->Clip) {
      // The new source uses the key immediately, so that a further change starts from it. The old one fades
      // out under a temporary key.
      const std::string temporary = key + TemporaryMark + std::to_string(++_tempId);
      AudioSource& next = AddLoopPlayer(temporary);
      next.IsMuted = source->IsMuted;
      next.IsLooping = source->IsLooping;
      // The keys are swapped: with "music" playing, the new source was made as "music_temp1", then
      // takes over "music", and the old one continues as "music_temp1" until `EndFade` closes it.
      _players.Set(key, &next);
      _players.Set(temporary, source);
      source = &next;
    }
    source->Clip = nextClip;
    // Set before `Play`, so that the clip doesn't start loud, and before `FadeTo`, which takes the
    // current volume as its start.
    source->Volume = 0;
    source->Play();
    FadeTo(*source, volume);
  }
  const bool isMusic = Has(key, MusicPlayerName);
  for (const auto& [other, player] : OrderedMap(_players)) {
    // The key itself is faded out only if no clip follows. Other sources are included only if both
    // they and the key are music; for another type, just the key's own temporary sources are.
    const bool isMeant = other == key ? !nextClip : isMusic && Has(other, MusicPlayerName);
    if ((isMeant || Has(other, key + TemporaryMark)) && IsThere(other, player)) FadeOut(*player);
  }
}

void BaseAudioManager::StartDelayPlayOfClip(AudioSource& source, const std::string& sourceType,
                                            const std::shared_ptr<AudioClip>& clip, float delay) {
  struct Later {
    // A static function with parameters by value, because the routine outlives this call and needs
    // its own copies. The handle tells whether the source still exists after the wait; if not, the
    // sound is dropped.
    static Routine Play(Handle<BaseAudioManager> self, Handle<AudioSource> source, std::string sourceType,
                        std::shared_ptr<AudioClip> clip, float delay) {
      co_await Seconds(delay);
      if (source) self->StartDelayPlayOfClip(*source, sourceType, clip, 0);
    }
  };
  if (!clip) return;
  if (delay > 0) {
    StartRoutine(Later::Play(this, &source, sourceType, clip, delay));
  } else if (DoesSourcePlayOneShots(sourceType)) {
    source.PlayOneShot(clip);
  } else {
    source.Clip = clip;
    source.Play();
  }
}

void BaseAudioManager::StopMusic(const std::string& audioID) {
  BaseAudioManager* self = Instance();
  const auto* piece = self ? dynamic_cast<AudioPieceCrossFadedLoop*>(self->GetAudioPiece(audioID)) : nullptr;
  if (!piece) return;
  AudioSource& source = self->GetPlayer(piece->SourceType);
  // Fades only if the source still holds this piece's first clip, so that music started in the
  // meantime isn't stopped.
  if (source.Clip == piece->Series.front().Asset) self->FadeOut(source);
}

// Remains true during a fade-out, because the clip is only removed in `EndFade`.
bool BaseAudioManager::IsMusicOfTheMoment(const std::string& audioID) {
  BaseAudioManager* self = Instance();
  const AudioPiece* piece = self ? self->GetAudioPiece(audioID) : nullptr;
  return piece && self->GetPlayer(piece->SourceType).Clip == piece->Series.front().Asset;
}

void BaseAudioManager::StopAllMusic(const std::vector<std::string>& exceptions) {
  BaseAudioManager* self = Instance();
  if (!self) return;
  for (const auto& [key, player] : OrderedMap(self->_players)) {
    const bool isExcepted = std::find(exceptions.begin(), exceptions.end(), key) != exceptions.end();
    if (Has(key, MusicPlayerName) && !isExcepted && IsThere(key, player)) self->FadeOut(*player);
  }
}

bool BaseAudioManager::IsFading(const AudioSource& source) const {
  return std::any_of(_fades.begin(), _fades.end(), [&](const Fade& fade) { return fade.Source == &source; });
}

// Starts from the current volume, so reversing a fade causes no jump: a fade-in that has reached
// 0.4 goes from 0.4 to 0. Removing the earlier entry keeps one fade per source.
void BaseAudioManager::FadeTo(AudioSource& source, float volume) {
  std::erase_if(_fades, [&](const Fade& fade) { return fade.Source == &source; });
  _fades.push_back({&source, source.Volume, volume});
}

void BaseAudioManager::FadeOut(AudioSource& source) {
  const bool isLeaving = std::any_of(
      _fades.begin(), _fades.end(), [&](const Fade& fade) { return fade.Source == &source && fade.To <= 0; });
  // A source already on its way to 0 is left alone; otherwise repeated calls would restart its
  // fade each time and it would never end.
  if (source.Clip && !isLeaving) FadeTo(source, 0);
}

void BaseAudioManager::StepFades() {
  std::vector<Fade> ended;
  for (Fade& fade : _fades) {
    fade.Elapsed += GetEngine().Time().UnscaledDelta;
    if (!fade.Source && fade.To <= 0) logger.Warn("Fade out source was null during fade out");
    if (fade.Source) fade.Source->Volume = Lerp(fade.From, fade.To, fade.Elapsed / FadeSeconds);
    if (!fade.Source || fade.Elapsed >= FadeSeconds) ended.push_back(fade);
  }
  std::erase_if(_fades, [](const Fade& fade) { return !fade.Source || fade.Elapsed >= FadeSeconds; });
  for (const Fade& fade : ended) EndFade(fade);
}

void BaseAudioManager::StepDuck() {
  const float passed = GetEngine().Time().UnscaledDelta;
  const float before = _musicShare;
  _duckSeconds = std::max(0.0f, _duckSeconds - passed);
  // With frames of 0.05 s the factor falls from 1 to 0.6 and then to 0.4, where the limit stops
  // it. The way back takes 0.5 s.
  _musicShare = _duckSeconds > 0 ? std::max(DuckedShare, before - DuckSpeed * passed)
                                 : std::min(1.0f, before + ReturnSpeed * passed);
  if (_musicShare == before) return;
  for (const auto& [key, player] : _players) {
    // Sources that are fading control their own volume.
    if (!player || !Has(key, MusicPlayerName) || IsFading(*player)) continue;
    player->Volume = _defaultMaxVolume.Get(key, 1) * _musicShare;
  }
}

// Only fade-outs need an ending. Removing the clip marks the source as free, so the next crossfade
// can reuse it.
void BaseAudioManager::EndFade(const Fade& fade) {
  if (!fade.Source || fade.To > 0) return;
  fade.Source->Stop();
  fade.Source->Clip = nullptr;
  // Searched by source, because a crossfade may have moved it to another key since the fade began.
  // The copy is needed as `CloseAudioSource` removes entries.
  for (const auto& [key, player] : OrderedMap(_players)) {
    if (player != fade.Source) continue;
    fade.Source->Volume = _defaultMaxVolume.Get(key, 1);
    if (Has(key, TemporaryMark)) CloseAudioSource(key);
  }
}

// Handles either the music keys or all the others, so a change of one setting leaves the other
// group untouched.
void BaseAudioManager::AlignMute(bool isMusic) {
  for (const auto& [key, player] : _players) {
    if (!player) {
      logger.Warn("Trying to Access destroyed Audio Source with Key {0}", key);
    } else if (Has(key, MusicPlayerName) == isMusic) {
      player->IsMuted = GetMuteSettingForType(key);
    }
  }
}

void BaseAudioManager::EnsureSoundFxAlignWithSetting() {
  BaseAudioManager* self = Instance();
  if (!self) return;
  // Stored first, because `GetMuteSettingForType` reads the stored value and not the setting
  // itself.
  self->_soundFxOnSetting = self->GetSoundFxSetting();
  self->AlignMute(false);
}

void BaseAudioManager::EnsureMusicAlignsWithSetting() {
  BaseAudioManager* self = Instance();
  if (!self) return;
  self->_musicOnSetting = self->GetMusicSetting();
  self->AlignMute(true);
}

void BaseAudioManager::MuteAnyGameSoundForVideoAdDisplay() {
  BaseAudioManager* self = Instance();
  if (!self) return;
  // The flag also mutes sounds started later, since `PlayPiece` asks for the mute state.
  self->_temporaryGameMute = true;
  self->AlignMute(true);
  self->AlignMute(false);
}

void BaseAudioManager::UnMuteAnyGameSoundForVideoAdDisplay() {
  BaseAudioManager* self = Instance();
  if (!self) return;
  self->_temporaryGameMute = false;
  // Reads both settings again, so that changes made during the mute apply and disabled sounds stay
  // muted.
  EnsureMusicAlignsWithSetting();
  EnsureSoundFxAlignWithSetting();
}

// Accepts a bare type or a full key. Without a manager the answer is "not muted".
bool BaseAudioManager::GetMuteSettingForType(const std::string& type) {
  const BaseAudioManager* self = Instance();
  if (!self) return false;
  return self->_temporaryGameMute ||
         !(Has(type, MusicPlayerName) ? self->_musicOnSetting : self->_soundFxOnSetting);
}

void BaseAudioManager::Debug_ReloadAll() {
  if (BaseAudioManager* self = Instance(); self && self->Loader) self->Loader->ForceUnloadOfAllAssets();
}

void BaseAudioManager::FadeOutPlayers(const std::string& keyPart) {
  for (const auto& [key, player] : _players) {
    if (player && player->Clip && key.find(keyPart) != key.npos && !IsFading(*player)) FadeOut(*player);
  }
}
